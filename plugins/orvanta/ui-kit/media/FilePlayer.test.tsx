// @vitest-environment jsdom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test, vi } from 'vitest'
import { FilePlayer, type Stops, StopsContext } from './FilePlayer.tsx'

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
// jsdom doesn't implement these two, and the player calls both when it is taken out.
Object.assign(HTMLMediaElement.prototype, { load: vi.fn(), pause: vi.fn() })

const root = createRoot(document.body)
const find = () => document.querySelector('video')!

async function show(id: string | undefined, stops?: Stops) {
  // Takes the old player out first, which stores its stop. Otherwise React would keep the same
  // video element for the next id.
  await act(async () => root.render(<i />))
  await act(async () =>
    root.render(
      <StopsContext value={stops}>
        <FilePlayer kind="video" id={id} src="a.webm" onFail={vi.fn()} />
      </StopsContext>,
    ),
  )
}

test('a film that comes back stands where it was stopped, as loud as before, until the next class', async () => {
  const lesson: Stops = new Map()
  await show('film', lesson)
  Object.assign(find(), { currentTime: 12, volume: 0.3 })
  await show('other', lesson)
  // Stops are kept by id and file: 'other a.webm' has none, so a new element keeps the browser's
  // defaults.
  expect(find()).toMatchObject({ currentTime: 0, volume: 1 })
  await show('film', lesson)
  expect(find()).toMatchObject({ currentTime: 12, volume: 0.3 })
  await show('film', new Map())
  expect(find()).toMatchObject({ currentTime: 0, volume: 1 })
})

test('a player loads its file only while it is on the page, where it is heard', async () => {
  const player = renderToStaticMarkup(<FilePlayer kind="video" src="a.webm" onFail={vi.fn()} />)
  // The file is set by a ref, which server rendering never runs.
  expect(player).not.toContain('a.webm')
  await show('film')
  const film = find()
  expect(film.getAttribute('src')).toBe('a.webm')
  // Replaces the player, so film is now the element that was taken out, and must have lost its
  // file.
  await show('film')
  expect(film.hasAttribute('src')).toBe(false)
})
