/*
 * Draws the rectangles into a grid of text, so that each case compares a visible outline instead
 * of a list of numbers. Rectangles that overlap would look the same as ones that don't.
 */
import { describe, expect, test } from 'vitest'
import type { Shape } from '../../types.ts'
import { shapeRectangles } from './shapeRectangles.ts'

/** The shape as rows of text, as a window of this size shows it. */
function drawn(shape: Shape, size: number, scale?: number): string[] {
  const rows = Array.from({ length: size }, () => Array<string>(size).fill('.'))
  for (const { x, y, width, height } of shapeRectangles(shape, scale)) {
    // A rectangle that reaches below the grid makes this throw, while one that is too wide is cut
    // off silently.
    for (let row = y; row < y + height; row++) rows[row]!.fill('#', x, x + width)
  }
  return rows.map((row) => row.join(''))
}

describe('shapeRectangles', () => {
  // Centre and radius of 3.5 cover 0 to 7, so the eighth row and column stay empty. Half these
  // values at scale 2 must give the same.
  const circle = ['..###...', '.#####..', '#######.', '#######.', '#######.', '.#####..', '..###...', '........']
  test.each<[string, Shape, string[], number?]>([
    ['a circle', [{ circle: [3.5, 3.5, 3.5] }], circle],
    ['a circle on a screen of double density', [{ circle: [1.75, 1.75, 1.75] }], circle, 2],
    [
      'a panel above a hub',
      [{ rect: { x: 0, y: 0, width: 8, height: 3 } }, { circle: [4, 6, 2] }],
      ['########', '########', '########', '........', '...##...', '..####..', '..####..', '...##...'],
    ],
    [
      'half a circle',
      [{ dome: [3.5, 3.5, 3.5] }],
      ['..###...', '.#####..', '#######.', '#######.', '........', '........', '........', '........'],
    ],
    [
      'corners no rounder than the rectangle allows',
      [{ rect: { x: 1, y: 1, width: 4, height: 4 }, radius: 99 }],
      ['........', '..##....', '.####...', '.####...', '..##....', '........', '........', '........'],
    ],
  ])('cuts %s', (_, shape, rows, scale) => {
    expect(drawn(shape, 8, scale)).toEqual(rows)
  })

  // Empty differs from `null`, for which `X11Window` lifts the cut altogether.
  test('an empty shape leaves nothing to see', () => {
    expect(shapeRectangles([])).toEqual([])
  })
})
