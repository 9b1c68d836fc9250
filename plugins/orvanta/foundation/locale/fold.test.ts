/*
 * Checks that `fold` makes different spellings of a word meet without merging different words, and
 * that long rows of marks stay short in `fold` and `foldCase`.
 */
import { expect, test } from 'vitest'
import { fold } from './fold.ts'
import { foldCase } from './foldCase.ts'

test.each([
  ['Turkish, with either i', 'Isı ve sıcaklık', ['ısı', 'ISI', 'SICAKLIK', 'isi'], []],
  ['Polish without strokes', 'Łukasz Ćwik', ['lukasz', 'cwik', 'ŁUKASZ'], []],
  ['German and Danish on other keyboards', 'Straße nach Ærø', ['STRASSE', 'aero'], []],
  ['Greek capitals', 'Οι αριθμοί μας', ['ΑΡΙΘΜΟΙ', 'ΜΑΣ'], []],
  ['a word with a hidden hyphen', 'Hör\u00adtext', ['hörtext'], []],
  ['an apostrophe of either kind', 'L’école', ["l'ecole"], []],
  ['Arabic with and without vowels', 'مَدْرَسَةُ هُدَى', ['مدرسه', 'هدي'], []],
  ['Thai vowels are no accents', 'ปีใหม่', ['ปี'], ['ปู']],
  ['nor are the marks of kana', 'はな', ['はな'], ['ばな', 'ぱな']],
  ['kana of half width', 'ガラス', ['ｶﾞﾗｽ'], ['ｶﾗｽ']],
])('a search finds %s', (_, text, found, others) => {
  // Text and search are both folded, so either side may hold the special letters: "Isı" and "ISI"
  // both become "isi".
  const finds = (words: string) => fold(text).includes(fold(words))
  expect([found.filter(finds), others.filter(finds)]).toEqual([found, []])
})

test.each([fold, foldCase])('a letter with endless accents holds nobody up', (read) => {
  // Two kinds of mark, as `normalize` has to sort those of different classes behind one letter.
  expect(read(`A${'\u0e48'.repeat(100_000)}${'\u0e38'.repeat(100_000)}`).length).toBeLessThan(12)
})

test.each([
  ['marks of half width, which become accents', '\uff9e\u0301'],
  ['accents between signs that a search leaves out', '\u0e48\u0640\u0e38\u0640'],
])('nor does one with endless %s', (_, marks) => {
  expect(fold(`A${marks.repeat(100_000)}`).length).toBeLessThan(12)
})
