/*
 * Checks where a menu of 200 by 150 lands on a page of 1000 by 600, for openers at different
 * places.
 */
import { expect, test } from 'vitest'
import { placeMenu } from './placeMenu.ts'

const PAGE = { width: 1000, height: 600 }
const MENU = { width: 200, height: 150 }
const anchorAt = (left: number, top: number) => ({ left, top, right: left + 60, bottom: top + 40 })

// In the shortened case 590 - 500 - 20 leaves 70, and 15 more give 85. One row on nothing is left,
// so the top is 520 - 150 - 10 = 360.
test.each([
  ['below its opener', 'left', anchorAt(100, 100), { top: 145, left: 100, height: 150 }],
  ['in line with the end', 'right', anchorAt(500, 100), { top: 145, left: 360, height: 150 }],
  ['inward at the right edge', 'left', anchorAt(900, 100), { left: 760 }],
  ['shortened near the bottom', 'left', anchorAt(100, 450), { top: 500, height: 85 }],
  ['above where nothing is left', 'left', anchorAt(100, 520), { top: 360, height: 150 }],
] as const)('%s', (_, align, anchor, expected) => {
  expect(placeMenu(align)(anchor, MENU, PAGE)).toMatchObject(expected)
})
