/*
 * Checks the hub's first place with and without a taskbar, and on a display whose left edge isn't
 * at 0.
 */
import { expect, test } from 'vitest'
import { firstPlace } from './firstPlace.ts'

// Above the taskbar y is 1032 - 125 = 907; without one the limit 1080 - 170 = 910 holds.
test.each([
  ['above a taskbar', 1032, 0, { x: 1733, y: 907 }],
  ['on a screen without one', 1080, 0, { x: 1733, y: 910 }],
  ['on a first display that lies right of the second', 1080, 1280, { x: 3013, y: 910 }],
])('the wheel first stands near the bottom right, %s', (_, height, x, place) => {
  const bounds = { x, y: 0, width: 1920, height: 1080 }
  expect(firstPlace({ bounds, workArea: { ...bounds, height } })).toEqual(place)
})
