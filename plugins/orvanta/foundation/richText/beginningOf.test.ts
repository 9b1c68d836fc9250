/*
 * Checks that HTML is cut after 1000 tags or 10,000 letters, never inside a tag.
 */
import { expect, test } from 'vitest'
import { beginningOf } from './beginningOf.ts'

test('a small picture of a text has its first page, and never half a tag', () => {
  // The picture's data stands within a tag, so its 50,000 letters do not count.
  const short = `<p>a<b>b</b><img src="data:image/png;base64,${'A'.repeat(50_000)}"></p>`
  expect(beginningOf(short)).toBe(short)
  expect(beginningOf('<p>a</p>'.repeat(5000))).toBe('<p>a</p>'.repeat(500))
  expect(beginningOf(`<p>${'a'.repeat(90_000)}</p>`)).toBe(`<p>${'a'.repeat(10_000)}`)
})
