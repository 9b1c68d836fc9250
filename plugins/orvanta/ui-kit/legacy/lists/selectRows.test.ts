/*
 * Runs selectRows over four rows, a to d, with one modifier key or none.
 */
import { expect, test } from 'vitest'
import { selectRows } from './selectRows.ts'

const PLAIN = { shiftKey: false, ctrlKey: false, metaKey: false }

// Columns: title, selection before, clicked id, keys, selection after. Order matters: from d to b
// the clicked b moves to the end.
test.each([
  ['a click selects one row', ['a', 'b'], 'c', PLAIN, ['c']],
  ['with a key it adds one', ['a'], 'c', { ...PLAIN, ctrlKey: true }, ['a', 'c']],
  ['or takes one away', ['a', 'c'], 'c', { ...PLAIN, metaKey: true }, ['a']],
  ['but never the last one', ['c'], 'c', { ...PLAIN, ctrlKey: true }, ['c']],
  ['the shift key selects all between', ['d'], 'b', { ...PLAIN, shiftKey: true }, ['c', 'd', 'b']],
])('%s', (_, selected, id, keys, expected) => {
  expect(selectRows(selected, id, ['a', 'b', 'c', 'd'], keys)).toEqual(expected)
})
