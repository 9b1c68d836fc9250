/*
 * Checks the colours made from ids, with and without hyphens, short, or without a usable digit.
 */
import { expect, test } from 'vitest'
import { generateColorFromId } from './generateColorFromId.ts'

// '00ff00ff0' splits into 00f, f00 and ff0; without leading zeros these give f, f0 and ff, so 15,
// 240 and 255.
test.each([
  ['a1b2c3d4e5f6a7b8c9d0e1f2a3b4c5d6', 0.4, 'rgba(161,106,242,0.4)'],
  ['a1b2c3d4-e5f6-a7b8-c9d0-e1f2a3b4c5d6', 0.4, 'rgba(161,106,242,0.4)'],
  ['abc', 0.4, 'rgba(10,11,12,0.4)'],
  ['00ff00ff0', 0.4, 'rgba(15,240,255,0.4)'],
  ['000', undefined, 'rgba(0,0,0,0.8)'],
  ['xyz', 0.4, 'rgba(192,192,192,0.4)'],
  [undefined, undefined, 'rgba(192,192,192,0.8)'],
])('%s', (id, alpha, color) => {
  expect(generateColorFromId(id, alpha)).toBe(color)
})
