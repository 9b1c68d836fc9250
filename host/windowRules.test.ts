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
