/*
 * Checks that the direction of a drag doesn't matter, and where the smallest accepted area lies.
 */
import { expect, test } from 'vitest'
import { draggedArea, isMeant } from './draggedArea.ts'

const [topLeft, bottomRight] = [
  { x: 100, y: 60 },
  { x: 340, y: 200 },
]

test('all directions of a drag give the same area', () => {
  const area = { left: 100, top: 60, width: 240, height: 140 }
  expect(draggedArea(topLeft, bottomRight)).toEqual(area)
  expect(draggedArea(bottomRight, topLeft)).toEqual(area)
  expect(draggedArea({ x: 340, y: 60 }, { x: 100, y: 200 })).toEqual(area)
})

// The product counts, not the sides: 2 by 2 gives 4 and is refused, 1 by 5 gives 5 and just
// passes.
test.each([
  ['a click', 0, 0, false],
  ['a line', 200, 0, false],
  ['2 by 2', 2, 2, false],
  ['1 by 5', 1, 5, true],
])('%s: is it an area?', (_, width, height, answer) => {
  expect(isMeant(draggedArea(topLeft, { x: topLeft.x + width, y: topLeft.y + height }))).toBe(answer)
})
