import { expect, test } from 'vitest'
import { movedOnto } from './windowRules.ts'

test.each([
  ['one that reaches over the right edge and the bottom moves in', { x: 900, y: 600 }, { x: 760, y: 500 }],
  ['one that reaches over the left edge and the top moves in', { x: -100, y: -5 }, { x: 0, y: 30 }],
  ['one on another display stays there', { x: 1400, y: 100 }, { x: 1400, y: 100 }],
])('of windows beside the screen %s', (_, place, expected) => {
  const size = { width: 520, height: 220 }
  const screen = { x: 0, y: 30, width: 1280, height: 690 }
  expect(movedOnto({ ...place, ...size }, screen)).toEqual({ ...expected, ...size })
})

test('a window comes along when its screen becomes smaller, and one that is parked beside it stays there', () => {
  const [large, small] = [1920, 1280].map((width) => ({ x: 0, y: 0, width, height: 800 }))
  const hub = { x: 1700, y: 600, width: 90, height: 90 }
  expect(movedOnto(hub, small!, large)).toEqual({ ...hub, x: 1190 })
  expect(movedOnto({ ...hub, x: 9000 }, small!, large)).toEqual({ ...hub, x: 9000 })
})
