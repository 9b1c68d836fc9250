/*
 * Compares what a form holds with what is saved, one property a row. Records match by id alone,
 * lists in whatever order, and emptied values match missing ones.
 */
import { expect, test } from 'vitest'
import { isSameProperty } from './isSameProperty.ts'

const [first, second] = [{ id: '1' }, { id: '2' }]

// Only the name 'tags' turns a text into a list: 'pizza,halves' and 'halves,pizza' sort alike,
// while a description is compared as it stands.
test.each([
  ['a subject that was chosen again', 'subject', { id: '1', title: 'Biology' }, { id: '1', name: 'Biology' }, true],
  ['another subject', 'subject', first, second, false],
  ['a subject that was taken out', 'subject', null, first, false],
  ['grades in another order', 'gradeLevels', [second, first], [first, second], true],
  ['one grade less', 'gradeLevels', [first], [first, second], false],
  ['an emptied list', 'regions', [], undefined, true],
  ['a tag that was written again', 'tags', 'pizza,halves', 'halves,pizza', true],
  ['another tag', 'tags', 'pizza', 'halves', false],
  ['emptied tags', 'tags', '', undefined, true],
  ['a text that names the same in another order', 'description', 'a,b', 'b,a', false],
])('%s', (_, name, held, saved, expected) => {
  expect(isSameProperty(name, held, saved)).toBe(expected)
})
