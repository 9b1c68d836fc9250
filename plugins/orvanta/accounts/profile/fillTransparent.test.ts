/*
 * Runs fillTransparent over single pixels of red, green, blue and alpha. Each row gives a pixel
 * before and after, covering channels of 0, mixed colours and pixels that are already opaque.
 */
import { expect, test } from 'vitest'
import { fillTransparent } from './fillTransparent.ts'

test.each([
  ['nothing turns white', [0, 0, 0, 0], [255, 255, 255, 255]],
  ['half of pure red turns white', [255, 0, 0, 128], [255, 255, 255, 255]],
  ['half of a mixed colour keeps it', [10, 20, 30, 128], [10, 20, 30, 255]],
  ['opaque black stays', [0, 0, 0, 255], [0, 0, 0, 255]],
])('%s', (_, before, after) => {
  const pixels = new Uint8ClampedArray(before)
  fillTransparent(pixels)
  expect([...pixels]).toEqual(after)
})
