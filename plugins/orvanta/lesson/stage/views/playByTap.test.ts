import { expect, test, vi } from 'vitest'
import { playByTap } from './playByTap.ts'

test.each([
  ['a finger on the picture of a film that stands', 'touch', 600, true, true, 'play'],
  ['a finger on the picture of a film that plays', 'touch', 600, false, false, 'pause'],
  ['a finger on the controls', 'touch', 700, true, true, undefined],
  ['a finger on a button that has started the film', 'touch', 300, true, false, undefined],
  ['a mouse, which the browser hears itself', 'mouse', 300, true, true, undefined],
])('%s', (_, pointerType, clientY, before, after, done) => {
  // At half its drawn size, 600 is on the picture, as 200 * 400 exceeds 72 * 800. At 700 it is 100
  // * 400, on the controls.
  const film = {
    // Drawn twice as large.
    parentElement: { getBoundingClientRect: () => ({ bottom: 800, height: 800 }) },
    clientHeight: 400,
    matches: () => false,
    paused: before,
    play: vi.fn(async () => undefined),
    pause: vi.fn(),
  }
  const event = { currentTarget: film, pointerType, clientY } as never
  playByTap.onPointerDown(event)
  // Between press and click the browser may have changed the film itself.
  film.paused = after
  playByTap.onClick(event)
  expect([film.play.mock.calls.length, film.pause.mock.calls.length]).toEqual([
    Number(done === 'play'),
    Number(done === 'pause'),
  ])
})
