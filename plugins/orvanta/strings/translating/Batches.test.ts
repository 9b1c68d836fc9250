/*
 * Checks the round trip of translation batches and the rules for finished wordings. The tests
 * share one small set of English texts: Batches numbers it, a translator's lines come back through
 * merge, and findMissing tells what is still open. The last test leaves Batches aside and gives
 * findFaults wordings with one fault each.
 */
import { expect, test } from 'vitest'
import type { Text, Wording } from '../translate.ts'
import { Batches } from './Batches.ts'
import { findFaults } from './findFaults.ts'

/**
 * Seven paths make six numbers: "Try again" and "Try Again" differ only in capitals and share 1,
 * while core.side has a meaning of its own and gets 5 beside the 4 of core.back.
 */
const english = new Map<string, Text>([
  ['core.retry', 'Try again'],
  ['core.due', 'Due: '],
  ['core.page', 'Page {0}'],
  ['core.back', 'Back'],
  ['core.side', 'Back'],
  ['drive.retry', 'Try Again'],
  ['pack.title', 'Bundle'],
])
const notes = { hints: { 'core.due': 'Due: Monday' }, meanings: { 'of a card': ['core.side'] } }
const nothing: Wording = { texts: {}, keys: {} }
const lines = ['batch 1-6', '1 Noch einmal', '2 Fällig:', '3 Seite {0}', '4 Zurück', '5 Rückseite', '6 =']

test('lists twins once and a second meaning by itself, with what a translator must know', () => {
  const batches = new Batches(english, notes)
  // Number 3 is absent because its text is given, and 6 because pack.title is not among the
  // entries for this locale.
  expect(batches.print(batches.findMissing('ar', { texts: { 'Page {0}': 'صفحة {0}' }, keys: {} })).split('\n')).toEqual(
    [
      'batch 1-5',
      '# core',
      '1 Try again ‹retry +1›',
      '2 Due: ‹due; Due: Monday›',
      '4 Back ‹back›',
      '5 Back ‹side; of a card›',
    ],
  )
})

test('stores a batch sorted, with the blanks of the English and without what is unused', () => {
  const batches = new Batches(english, notes)
  const { wording } = batches.merge('de', { texts: { Gone: 'Fort' }, keys: { 'core.gone': 'Fort' } }, lines.join('\n'))
  expect(Object.entries(wording.texts)).toEqual([
    ['Back', 'Zurück'],
    ['Bundle', 'Bundle'],
    ['Due: ', 'Fällig: '],
    ['Page {0}', 'Seite {0}'],
    ['Try Again', 'Noch einmal'],
    ['Try again', 'Noch einmal'],
  ])
  // An entry with a meaning is stored by path, so it can't overwrite the "Zurück" that texts holds
  // for the same English.
  expect(wording.keys).toEqual({ 'core.side': 'Rückseite' })
  expect(batches.findMissing('de', wording).size).toBe(0)
})

test.each([
  ['a line too few', lines.slice(0, -1), '6 is left out'],
  ['a number twice', [...lines, '4 Retour'], 'stands twice'],
  ['no count', lines.slice(1), 'lies outside'],
  ['a lost placeholder', lines.with(3, '3 Seite'), 'must keep [{0}]'],
  ['an exception at no path', [...lines, 'core.nothing = Nichts'], 'names no text'],
])('refuses the whole batch for %s', (_, file, reason) => {
  const { wording, refusals } = new Batches(english, notes).merge('de', nothing, file.join('\n'))
  expect(refusals.join()).toContain(reason)
  // One refusal discards the good lines too: merge hands back the wording it was given.
  expect(wording).toEqual(nothing)
})

test('keeps its numbers when the English changes, and refuses only the line that is out of date', () => {
  // A repeated key keeps its first place in a Map and takes the last value, so core.due changes
  // without moving.
  const changed = new Map<string, Text>([['core.new', 'New'], ...english, ['core.due', 'Due on: ']])
  const batches = new Batches(changed, notes, new Batches(english, notes).ids)
  expect(batches.merge('de', nothing, lines.join('\n')).refusals).toEqual([expect.stringContaining('"2 Fällig:"')])

  const { wording } = batches.merge('de', nothing, lines.toSpliced(2, 1).join('\n'))
  expect(wording.texts.Back).toBe('Zurück')
  // The six given ids keep 1 to 6, so "New" becomes 7 and "Due on: " becomes 8.
  expect([...batches.findMissing('de', wording).keys()]).toEqual([7, 8])
})

test.each([
  ['de', { 'Choose a picture': 'Choose a picture' }, 'is not translated'],
  ['ru', { 'Choose a picture': 'Vyberite kartinku' }, 'is not translated'],
  ['de', { 'Timed (Min)': 'Mit Zeitlimit' }, 'in brackets'],
  ['de', { Rarely: 'Selten', 'Very Rarely': 'Selten' }, 'must differ'],
  ['hu', { 'Section 1': 'Szakasz 1' }, 'begin with its number'],
] as const)('finds the fault in %s: %o', (locale, texts, fault) => {
  // Shapes and distinct groups are looked up by path, so these two need their real paths; a path
  // without a translation adds no fault.
  const known = new Map<string, Text>([
    ['assessmentDeliverySettings.timed', 'Timed (Min)'],
    ['assessmentQuestionScale.options.likertFrequency', ['Rarely', 'Very Rarely']],
  ])
  expect(findFaults(locale, { texts, keys: {} }, known)).toEqual([expect.stringContaining(fault)])
})
