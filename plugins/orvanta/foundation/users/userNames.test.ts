/*
 * Checks that joinInitials puts U+200C between Arabic initials and nothing between others.
 */
import { expect, test } from 'vitest'
import { joinInitials } from './userNames.ts'

test.each([
  ['M', 'L', 'ML'],
  ['م', 'ا', 'م\u200cا'],
  ['さ', '佐', 'さ佐'],
])('the initials %s and %s', (first, last, expected) => {
  expect(joinInitials(first, last)).toBe(expected)
})
