/*
 * Runs tables through the check of their game and compares the problems found, then sends the same
 * tables through the played form to see that both ways agree. Further cases cover stored settings
 * that are at odds with the table or of the wrong kind.
 */
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { convertFromBuilder } from './builderForm.ts'
import { findProblems, isValidPlayerData } from './isValidPlayerData.ts'
import type { ActivityBlob, BuilderBlob } from './LearningActivity.ts'

// The checks take their sentences from `lang` when they run, so it has to be filled before the
// first test.
Object.assign(lang, root)

const table = (...rows: string[][]) => rows.map((row) => row.map((text) => ({ text })))
const pairs = (count: number) => table(...Array.from({ length: count }, (_, row) => [`a${row}`, `b${row}`]))

// Rows keep their place when an empty one is passed over, hence "Row 2". The Thai text has 600
// characters but 200 letters with their marks, so only the 201 Latin letters are too long.
// 'constructor' is a key that every plain object inherits, and must not count as a type.
test.each<[string, string, BuilderBlob, string[]]>([
  ['a picture fills a cell', 'FLASH_CARD', { content: [[{ image: 'cat' }, { text: 'chat' }]] }, []],
  ['an empty row is passed over', 'FLASH_CARD', { content: table(['', ''], ['a', ' ']) }, ['Row 2: fill in column 2.']],
  ['no rows', 'FLASH_CARD', {}, ['Fill in at least one row.']],
  ['one pair', 'MATCHING', { content: pairs(1) }, ['Fill in at least 2 rows.']],
  ['a long text', 'FLASH_CARD', { content: table(['a'.repeat(201), 'ที่'.repeat(200)]) }, ['Row 1: shorten']],
  ['too many played', 'MATCHING', { content: pairs(31), numberOfItemsToUse: 0 }, ['At most 30']],
  ['many stored, few played', 'MATCHING', { content: pairs(31), numberOfItemsToUse: 8 }, []],
  ['too few played', 'MATCHING', { content: pairs(3), numberOfItemsToUse: 1 }, ['Raise the number']],
  ['a type without a check', 'CONVEYOR_BELT', {}, []],
  ['an unknown type', 'constructor', {}, []],
])('%s', (_, type, blob, messages) => {
  // The whole list is compared, so one problem too many fails as well.
  expect(findProblems(type, blob).map(({ message }) => message)).toEqual(
    messages.map((start) => expect.stringContaining(start)),
  )
  expect(isValidPlayerData(convertFromBuilder({ type, blob }))).toBe(messages.length === 0)
})

test('a text that no game could lay out isn’t hidden by what is stored beside it', () => {
  const document = convertFromBuilder({ type: 'FLASH_CARD', blob: { content: table(['a'.repeat(201), 'b']) } })
  // The short text must not cover the long one: `convertToBuilder` writes an item's own text over
  // the extra fields.
  const extendedContent = [{ ordinal: 0, items: [{ text: 'a' }] }]
  expect(isValidPlayerData({ ...document, blob: { ...document.blob, extendedContent } })).toBe(false)
})

test.each([{ writtenIn: 'no language' }, { extendedContent: 'no list' }])(
  'settings like %j can’t be played',
  (settings) => {
    vi.spyOn(console, 'warn').mockReturnValue()
    const document = convertFromBuilder({ type: 'CROSSWORD', blob: { content: table(['a', 'cat'], ['b', 'car']) } })
    // The document is valid at first, so the settings alone make it fail. A string has no `find`,
    // for instance, and the error is caught and counts as not playable.
    expect(isValidPlayerData(document)).toBe(true)
    expect(isValidPlayerData({ ...document, blob: settings as ActivityBlob })).toBe(false)
  },
)
