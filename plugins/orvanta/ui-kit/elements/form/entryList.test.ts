/*
 * Checks how lists of entries are trimmed at their end, with each list written as a short string.
 */
import { expect, test } from 'vitest'
import { withOneEmptyEntry, withoutEmptyEnd } from './entryList.ts'

/**
 * Each character makes one entry and '_' an empty one: 'A_' gives the texts 'A' and ''.
 */
const entries = (texts: string) => [...texts].map((text) => ({ text: text === '_' ? '' : text }))
/**
 * The way back; an entry with no `text` at all also shows as '_'.
 */
const shown = (list: object[]) => list.map((entry) => ('text' in entry && entry.text) || '_').join('')

test.each([
  ['AB', 'AB_'],
  ['A___', 'A_'],
  ['A_B__', 'A_B_'],
  ['___', '_'],
  ['_', '_'],
  ['', ''],
])('"%s" is shown as "%s"', (given, expected) => {
  expect(shown(withOneEmptyEntry(entries(given)))).toBe(expected)
})

test('reports no empty entries at the end', () => {
  expect(shown(withoutEmptyEnd(entries('A_B__')))).toBe('A_B')
})
