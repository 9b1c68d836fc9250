// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { canDelete, canMove, nextName, type Place } from './notebookNodes.ts'

const section = (index: number, siblingCount: number): Place => ({ objectType: 'NOTE_SECTION', index, siblingCount })
/**
 * Alone in its section, the page has no sibling to pass, so whether it can move rests with the
 * section.
 */
const onlyPageOf = (holder: Place): Place => ({ objectType: 'NOTE', index: 0, siblingCount: 1, section: holder })

// The three answers stand for up, down and delete. In the last row the section's index 1 allows a
// step to 0 but none to 2.
test.each([
  ['the notebook', { objectType: 'NOTEBOOK', index: 0, siblingCount: 1 }, [false, false, false]],
  ['the only section', section(0, 1), [false, false, false]],
  ['the first of two sections', section(0, 2), [false, true, true]],
  ['the only page', onlyPageOf(section(0, 1)), [false, false, true]],
  ['a page before another section', onlyPageOf(section(0, 2)), [false, true, true]],
  ['a page after another section', onlyPageOf(section(1, 2)), [true, false, true]],
])('up, down and delete for %s', (_, place, allowed) => {
  expect([canMove(place, -1), canMove(place, 1), canDelete(place)]).toEqual(allowed)
})

// One sibling makes the count start at 2; that name is taken, so 3 follows.
test('a new name is not one that is taken', () => {
  expect(nextName('Page {0}', [{ name: 'Page 2' }])).toBe('Page 3')
})
