// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { HtmlSanitizer } from '../utils/HtmlSanitizer.ts'

// A line gets the mark only if it begins from the left and yet reads from the right. One name with
// one Arabic word stays unmarked in a lone paragraph, but is marked in a list whose words together
// read from the right.
test.each([
  ['ABC مثلث قائم الزاوية', '&rlm;ABC مثلث قائم الزاوية'],
  ['<p>BC أطول ضلع</p><p>What?</p>', '<p>&rlm;BC أطول ضلع</p><p>What?</p>'],
  ['<ul><li>نرفع اليد</li><li>Maya تكتب</li></ul>', '<ul><li>نرفع اليد</li><li>&rlm;Maya تكتب</li></ul>'],
  ['<p>Maya تكتب</p>', '<p>Maya تكتب</p>'],
  ['<ul><li>Maya تقرأ قصة<ul><li>كتب</li></ul></li></ul>', '<ul><li>&rlm;Maya تقرأ قصة<ul><li>كتب</li></ul></li></ul>'],
  // Each list by all of its words, with those of the lists in it.
  [
    '<ul><li>Our rules for the class<ul><li><p>Maya تكتب</p><ol><li>نرفع اليد</li><li>Ben يقرأ</li></ol></li></ul></li></ul>',
    '<ul><li>Our rules for the class<ul><li><p>&rlm;Maya تكتب</p><ol><li>نرفع اليد</li><li>&rlm;Ben يقرأ</li></ol></li></ul></li></ul>',
  ],
])('marks Arabic lines that begin with a Latin name: %s', (html, marked) => {
  // The mark can't be seen in a failed test's output, so it is compared as an entity.
  expect(HtmlSanitizer.sanitize(html).replaceAll('\u200f', '&rlm;')).toBe(marked)
})
