// @vitest-environment happy-dom
import { afterEach, expect, test } from 'vitest'
import { stringFormat } from './StringFormatter.ts'

// `keepDirection` reads `document.dir`, so a direction left at "rtl" would reach the tests that
// follow.
afterEach(() => {
  document.dir = ''
})

test('a name at its beginning doesn’t turn an Arabic sentence round', () => {
  const texts = () => [
    stringFormat('{0}: {1, plural, one {طالب واحد} other {الطلاب: #}}', 'Maths 5B', 3),
    stringFormat('{0} متصل الآن.', 'الرياضيات'),
    stringFormat('{0}: {1}', 'Maths 5B', 3),
  ]
  const plain = ['Maths 5B: الطلاب: 3', 'الرياضيات متصل الآن.', 'Maths 5B: 3']
  expect(texts()).toEqual(plain)
  document.dir = 'rtl'
  // Only the first gets the mark: its template's first letter is Arabic, but the filled text
  // starts with "M". The second still starts in Arabic, and the third template has no letters of
  // its own.
  expect(texts()).toEqual([`\u200f${plain[0]}`, ...plain.slice(1)])
})

test('a name turns none of the words after it round', () => {
  expect(stringFormat('Remove {0}?', '\u202eBo')).toBe('Remove Bo?')
})
