/*
 * Checks how a click changes a selection under its rules, and how a new page of items is joined to
 * the old ones. One letter stands for one item, so that lists can be written and compared as short
 * texts.
 */
import { expect, test } from 'vitest'
import { processData } from './processData.ts'
import { selectionAfterClick } from './selection.ts'

const items = (ids: string) => [...ids].map((id) => ({ id }))
const idsOf = (list: { id?: string }[]) => list.map(({ id }) => id).join('')

test.each([
  ['a', 'b', {}, 'b'],
  ['a', 'a', {}, 'a'],
  ['a', 'a', { canUnselect: true }, ''],
  ['ab', 'c', { maxSelection: 3 }, 'abc'],
  ['abc', 'd', { maxSelection: 3 }, 'bcd'],
  ['ab', 'a', { maxSelection: 3, minSelection: 2, canUnselect: true }, 'ab'],
])('%s selected, click on %s with %o', (selected, clicked, rules, expected) => {
  // The row's rules come last and so replace these defaults of a single choice that can't be
  // undone.
  const all = { idProperty: 'id', maxSelection: 1, minSelection: 1, canUnselect: false, ...rules }
  expect(idsOf(selectionAfterClick(items(selected), { id: clicked }, all))).toBe(expected)
})

test('a page is joined without repeating an item; those without an id all stay', () => {
  const [first, second] = items('12')
  const joined = processData([first!, second!, {}], [{ id: '2', name: 'late' }, { id: '3' }, {}], 'id', true)
  expect(joined).toEqual([{ id: '1' }, { id: '2' }, {}, { id: '3' }, {}])
  // The object that came first is kept, so the later "2" with a name is dropped.
  expect(joined[1]).toBe(second)
  expect(processData(items('12'), items('3'))).toEqual(items('3'))
})
