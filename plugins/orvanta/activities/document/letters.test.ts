/*
 * Checks that words get the capitals of the language they are spelled in, which may differ from
 * that of the page.
 */
import { expect, test } from 'vitest'
import { capitalsOf, spellingOf } from './letters.ts'

test.each([
  ['Turkish', 'tr', 'deniz mavi', 'DENİZ MAVİ'],
  ['Turkish words on an English page', 'en-US', 'deniz kapı', 'DENİZ KAPI'],
  ['an English lesson in Turkey', 'tr-TR', 'fish wind', 'FISH WIND'],
  ['a German lesson in Turkey', 'tr', 'Kind spielt', 'KIND SPIELT'],
  ['Turkish with a word from abroad', 'tr', 'protein balık', 'PROTEİN BALIK'],
  ['Turkish with pairs as English has them', 'tr', 'koordinat ithal', 'KOORDİNAT İTHAL'],
  ['English', 'en-GB', 'fish ship', 'FISH SHIP'],
  ['Greek, which leaves out accents', 'el', 'θάλασσα', 'ΘΑΛΑΣΣΑ'],
  ['German, whose ß stays one letter', 'de', 'straße', 'STRAßE'],
])('%s words get their own capitals', (_, language, list, capitals) => {
  const words = list.split(' ')
  // The spelling is settled once for the whole list: the ı in "balık" makes it Turkish, so
  // "protein" gets its dotted İ too.
  const spelling = spellingOf(words, language)
  expect(words.map((word) => capitalsOf(word, spelling).join('')).join(' ')).toBe(capitals)
})
