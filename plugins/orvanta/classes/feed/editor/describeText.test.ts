// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { describeText, findTypedAddresses } from './describeText.ts'

test('the limit counts the markup, and a text of blanks is no change', () => {
  // The markup takes 7 characters, so abc makes exactly 10 and leaves 0, which is still allowed;
  // abcd makes 11.
  expect(describeText('<p>abc</p>', '', 10)).toMatchObject({ exceedLimit: false, isDirty: true, rawContent: 'abc' })
  expect(describeText('<p>abcd</p>', '', 10).exceedLimit).toBe(true)
  expect(describeText('<p> </p>', '<p>abc</p>').isDirty).toBe(false)
})

// The tag after example.com is no blank, so only the first address matches, with its blank.
test('the link pattern needs a blank after the address', () => {
  expect(describeText('<p>See example.org/a/b or example.com</p>', '').links).toEqual(['example.org/a/b '])
})

// A closed paragraph followed by another tag ends an address like a blank does. At the very end of
// the text it may still grow, so it isn't given yet.
test.each([
  ['<p>See example.org/fractions now</p>', ['https://example.org/fractions']],
  ['<p>See example.org, please</p>', ['https://example.org']],
  ['<p>example.org</p><p></p>', ['https://example.org']],
  ['<p>http://example.org/?a=1&amp;b=2&nbsp;</p>', ['http://example.org/?a=1&b=2']],
  ['<p>still typing example.or</p>', []],
  ['<p>not yet example.org</p>', []],
  ['<p>Mail maya@example.org about sheet.pdf today</p>', []],
])('the addresses typed in %s', (html, addresses) => {
  expect(findTypedAddresses(html)).toEqual(addresses)
})
