/*
 * Checks which place besideWheel gives the strip and which places isInCorner accepts, all on one
 * screen.
 */
import { expect, test } from 'vitest'
import { besideWheel, isInCorner } from './stripPlace.ts'

const area = { x: 0, y: 0, width: 1280, height: 800 }
const hub = { x: 1093, y: 630, width: 90, height: 90 }
/**
 * It overlaps a strip at x 980, whose centre of 1130 is right of the screen's 640, so the strip
 * changes to x 0.
 */
const panel = { x: 930, y: 20, width: 350, height: 700 }

test.each([
  ['stays in its corner', { x: 980, y: 0 }, hub, { x: 980, y: 0 }],
  ['makes room for a panel of the wheel', { x: 980, y: 0 }, panel, { x: 0, y: 0 }],
  ['stays where it was dragged', { x: 400, y: 300 }, panel, { x: 400, y: 300 }],
  ['is all on the screen when it has grown', { x: 400, y: 700 }, hub, { x: 400, y: 628 }],
])('the strip %s', (_, home, wheel, place) => {
  // At a height of 172 the lowest place is 800 - 172 = 628.
  expect(besideWheel({ ...home, width: 300, height: 172 }, wheel, area)).toEqual(place)
})

// Both edges must match exactly: 980 + 300 is the screen's right edge, but 20 pixels down is no
// corner.
test.each([
  [0, 0, true],
  [980, 0, true],
  [980, 20, false],
  [400, 0, false],
])('at %i, %i pages leave it room: %s', (x, y, isCorner) => {
  expect(isInCorner({ x, y, width: 300, height: 87 }, area)).toBe(isCorner)
})
