import { expect, test } from 'vitest'
import { joinText, joinWhole, Patience } from './joinText.ts'

test.each([
  ['their words stay, though they begin like ours', 'We go by bus', 'We go', 'We go by tram by bus', 'We go by tram'],
  ['what they have put into ours stays', 'We go by bus', 'We go', 'We go by red bus', 'We go red '],
  ['where both have changed a word, theirs stays', 'a red bus', 'a blue bus', 'a green bus', 'a green bus'],
  ['a word of ours that they have written elsewhere stays', 'Ada Cem', 'Ada Ben', 'Cem Ada Ben', 'Cem Ada Ben'],
])('of a change that is taken back, %s', (_, written, wanted, present, joined) => {
  expect(joinText(written, wanted, present, new Patience())).toBe(joined)
})

test('a text of nothing but signs keeps nobody waiting', { timeout: 5000 }, () => {
  const signs = '<'.repeat(100_000)
  expect(joinText(`a > b ${signs}`, `a > c ${signs}`, `a > b ${signs} d`, new Patience())).toBe(`a > c ${signs} d`)
})

const repeat = (count: number, words: string) => `<p>${words.repeat(count)}</p>`

// Comparing all with all would take far longer.
test('a page of text is joined, and one of few words, often repeated, keeps nobody waiting', { timeout: 3000 }, () => {
  const write = (first: string, last: string) => `<p>${first} ${'so it is '.repeat(300)}${last}</p>`
  expect(joinText(write('a', 'b'), write('a', 'x'), write('y', 'b'), new Patience())).toBe(write('y', 'x'))
  expect(joinText(repeat(9000, 'a b '), repeat(6000, 'b b a '), repeat(6000, 'a a b '), new Patience())).toBeUndefined()
})

test('a chapter in one paragraph is joined word by word, and none so long that taking it apart keeps others waiting', () => {
  const join = (count: number) => {
    const write = (first: string, last: string) => `<p>${first} ${'so it is '.repeat(count)}${last}</p>`
    return joinWhole(write('a', 'b'), write('a', 'x'), write('y', 'b'), new Patience('school')) === write('y', 'x')
  }
  expect([join(5000), join(20_000)]).toEqual([true, false])
})
