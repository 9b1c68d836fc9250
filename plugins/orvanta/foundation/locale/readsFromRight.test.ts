/*
 * Checks which way mixed texts read: two Arabic words can outweigh a Latin beginning, a single one
 * can't.
 */
import { expect, test } from 'vitest'
import { readsFromRight } from './readsFromRight.ts'

test.each([
  ['قواعد الصف مع Maya', true],
  ['ABC مثلث قائم الزاوية في A', true],
  ['x + y = 5 أوجد قيمة x', true],
  ['The word كتاب means book', false],
  ['book كتاب', false],
  ['3 + 4', undefined],
])('%s', (text, expected) => {
  expect(readsFromRight(text)).toBe(expected)
})
