/*
 * Checks the rules for dropping, numbering, selection and menus against one small lesson that the
 * tests share. Cards are looked up by id and given straight to the functions, and the returned
 * values are compared.
 */
import '../testing/render.ts'

import { expect, test } from 'vitest'
import { CARD_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { card } from '../testing/records.ts'
import { cardMenu, type MenuFacts } from './cardMenu.ts'
import { currentPosition, findSuccessor, numberRows } from './cardOrder.ts'
import { moveOf } from './dropRules.ts'

/**
 * Linked both ways: findSuccessor follows teacherCard from b1 to b, and currentPosition finds b1
 * in the tracks of b.
 */
const b1 = card('b1', { type: 'STUDENT', teacherCard: { id: 'b' } })
const cards = [
  card('s', { type: 'SEGMENT' }),
  card('a'),
  card('b', { tracks: [b1] }),
  card('p', { type: 'POLL' }),
  card('h', { visible: false, assessmentSection: { id: 'questions' } }),
  card('t', { type: 'SEGMENT' }),
  card('c'),
]
const named = (id: string): Card => [...cards, b1].find((one) => one.id === id)!

// A row holds the dragged card, the target, the event and the origin; a row of two expects no move
// at all.
test.each([
  ['c', 's', 'REORDER_CARD', 't'],
  ['t', 'p', 'REORDER_CARD', 'h'],
  ['a', '[c]', 'SWAP_TEACHER_TO_STUDENT', 's'],
  ['b1', '[a]', 'MOVE_STUDENT_CARD', 'b'],
  ['b1', 'b', 'SWAP_STUDENT_TO_TEACHER', 'b'],
  ['b', 'a'],
  ['a', 'a'],
  ['s', 'c'],
  ['a', '[a]'],
  ['b', '[a]'],
  ['h', '[a]'],
  ['p', '[a]'],
  ['t', '[a]'],
  ['c', '[a]'],
  ['a', 'b1'],
  ['b1', 'p'],
] as [string, string, (keyof typeof CARD_EVENT)?, string?][])(
  'dropping %s on %s, where [x] is the empty place of x and a colleague is on c: %s',
  (dragged, on, type, from) => {
    // Strips the brackets, so "[c]" becomes "c" and no longer equals the row's text, which marks
    // an empty place.
    const to = on.replace(/\W/g, '')
    const move = moveOf(
      cards,
      named(dragged),
      to === on ? named(to) : { teacherCard: named(to) },
      ({ id }) => id === 'c',
    )
    expect(move).toEqual(type && { type: CARD_EVENT[type], data: { card: named(dragged), from, to } })
  },
)

// Segment s takes 0 as the first row and a gets 1; with segments hidden, a itself takes 0.
test('only teacher cards count, from 0 where segments are hidden', () => {
  expect(numberRows(cards).map(({ number }) => number)).toEqual([0, 1, 2, -1, 3, -1, 4])
  expect(numberRows(cards, true).map(({ number }) => number)).toEqual([0, 1, -1, 2, 3])
})

// Lesson order decides, not the order of selection: p and a give 3, the index of p.
test("the last selected card gives the position, and a student card its teacher card's", () => {
  expect([[], ['b1'], ['p', 'a']].map((ids) => currentPosition(cards, ids.map(named)))).toEqual([-1, 2, 3])
})

// Without b, the rest begins with s, a and p, so a is the last teacher card up to the gap.
test.each([
  ['a', 'b'],
  ['b', 'a'],
  ['b1', 'b'],
  ['c', 'h'],
])('after %s has gone, %s is selected', (removed, id) => {
  expect(findSuccessor(cards, named(removed))?.id).toBe(id)
})

// In the expected text a dash is a separator, and brackets mark an entry that is shown but
// disabled.
test.each<[string, Partial<MenuFacts>, string]>([
  ['b1', {}, 'TOGGLE_AUTOSEND - REMOVE_ITEM'],
  ['s', {}, 'CHANGE_BACKGROUND RENAME (REMOVE_ITEM) - ADD_TEACHER_CARD ADD_SEGMENT (SET_COVER_CARD)'],
  [
    'a',
    { hasOthers: true, isBackgroundTaken: true },
    '(CHANGE_BACKGROUND) DUPLICATE TOGGLE_VISIBILITY (REMOVE_ITEM) ANCHOR_ALL UNANCHOR_ALL - EDIT_QUESTIONS - ADD_TEACHER_CARD ADD_SEGMENT ADD_CARD_TO_LESSON SET_COVER_CARD',
  ],
  [
    'a',
    { isLocalApp: true, isBackgroundTaken: true },
    'CHANGE_BACKGROUND_LOCAL DUPLICATE TOGGLE_VISIBILITY REMOVE_ITEM ANCHOR_ALL UNANCHOR_ALL - ADD_TEACHER_CARD ADD_SEGMENT SET_COVER_CARD',
  ],
])('the menu of %s with %o', (id, facts, expected) => {
  const options = cardMenu(named(id), { lesson: { id: 'l', cards, coverCard: { id: 's' } }, mayAssess: true, ...facts })
  // Separators have neither action nor enabled, hence the default dash and the optional call.
  const names = options.map(({ action = '-', enabled }) =>
    enabled?.(undefined as never) === false ? `(${action})` : action,
  )
  expect(names.join(' ')).toBe(expected)
})
