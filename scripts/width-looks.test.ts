/*
 * Checks the rewriting of width and height queries: an upper bound drops by 0.02 pixels, and a
 * lone lower bound stays.
 */
import { expect, test } from 'vitest'
import { lowerQuery } from './width-looks.mjs'

test.each([
  ['(width < 650px)', '(max-width: 649.98px)'],
  ['(650px <= width < 960px)', '(min-width: 650px) and (max-width: 959.98px)'],
  ['(height < 450px) and (width >= 500px)', '(max-height: 449.98px) and (width >= 500px)'],
])('%s is asked as older browsers know it', (query, lowered) => {
  expect(lowerQuery(query)).toBe(lowered)
})
