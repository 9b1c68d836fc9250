import { expect, test } from 'vitest'
import { joinText, Patience } from './joinText.ts'

const repeat = (count: number, words: string) => `<p>${words.repeat(count)}</p>`

// Comparing all with all would take far longer.
test('a page of text is joined, and one of few words, often repeated, keeps nobody waiting', { timeout: 3000 }, () => {
  const write = (first: string, last: string) => `<p>${first} ${'so it is '.repeat(300)}${last}</p>`
  expect(joinText(write('a', 'b'), write('a', 'x'), write('y', 'b'), new Patience())).toBe(write('y', 'x'))
  expect(joinText(repeat(9000, 'a b '), repeat(6000, 'b b a '), repeat(6000, 'a a b '), new Patience())).toBeUndefined()
})
