/*
 * Tests the sorting, searching, selecting and reloading of a Leaderboard, and the bounds of the
 * periods. No server is asked: open replaces getBadgeListData with a fixed answer and waits for
 * the first load. Rows are compared as a string of their ids, so "bdac" stands for four rows in
 * that order.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { dayjs } from '#foundation/utils/dates.ts'
import { BadgeTrackerService, type LeaderboardRow, VIEWS } from './BadgeTrackerService.ts'
import { idOf, Leaderboard } from './Leaderboard.ts'
import { listPeriods } from './periods.ts'

/**
 * vi.mock is moved above the imports, so the function that it uses has to be hoisted with it.
 */
const showRefusal = vi.hoisted(() => vi.fn())
vi.mock('#foundation/notices/showRefusal.ts', () => ({ showRefusal }))
// Holds just the one text that the board reads when a later load fails.
vi.mock('#foundation/locale/lang.ts', () => ({ lang: { class: { tree: { loadError: 'Failed' } } } }))

afterEach(() => void vi.restoreAllMocks())

const student = (id: string, totalPoints: number) => ({
  personDTO: { id, firstName: '', lastName: id },
  totalBadges: 1,
  totalPoints,
})
const badge = (id: string, points: number, totalPoints: number) => ({
  id,
  name: id,
  badgeImageData: '',
  timesAwarded: 1,
  points,
  totalPoints,
})
/**
 * The students a and c both have 1 point, which shows whether a sort keeps equal rows in order.
 */
const CLASS = [student('a', 1), student('b', 5), student('c', 1), student('d', 3)]

async function open(rows: LeaderboardRow[], isStudent = false) {
  const ask = vi.spyOn(BadgeTrackerService, 'getBadgeListData').mockResolvedValue(rows)
  const board = new Leaderboard({ id: 'class' }, { isStudent })
  await board.refresh()
  return { ask, board, shown: () => board.rows.map(idOf).join('') }
}

test('the first click on a heading sorts descending, the second ascending, and ties keep their order', async () => {
  const { board, shown, ask } = await open(CLASS)
  // The direction starts as ascending and is flipped by the click, so 5, 3, 1, 1 gives b, d, a, c.
  // The second click gives a, c, d, b, with a before c both times.
  board.sort('totalPoints')
  expect([shown(), board.selectedId]).toEqual(['bdac', 'b'])
  board.sort('totalPoints')
  expect(shown()).toBe('acdb')
  await board.changePeriod('lastWeek')
  // The first load was asked in lower case because no heading had been clicked yet.
  expect(ask.mock.calls.map(([{ field, direction }]) => `${field} ${direction}`)).toEqual([
    'name asc',
    'totalPoints ASC',
  ])
})

test.each([
  ['a teacher', false, 'yx'],
  ['a student', true, 'xy'],
])('badges are sorted by the points that %s sees', async (_, isStudent, order) => {
  // A teacher sees points, 1 against 4, so y leads; a student sees totalPoints, 9 against 4, so x
  // leads.
  const { board, shown } = await open([badge('x', 1, 9), badge('y', 4, 4)], isStudent)
  board.sort('totalPoints')
  expect(shown()).toBe(order)
})

test('a search is sorted by itself, outlasts another period and ends with another view', async () => {
  const { board, shown, ask } = await open(CLASS)
  // The search takes its rows in the order of the list, a then d. The first click on the name then
  // sorts them descending, to d and a, while listData stays as it was.
  board.search(['d', 'a'])
  board.sort('name')
  expect(shown()).toBe('da')
  expect(board.listData).toEqual(CLASS)
  // Of the searched ids only d is in the new answer, and its row is the new one with 8 points.
  ask.mockResolvedValue([student('b', 0), student('d', 8)])
  await board.changePeriod('today')
  expect(board.rows).toEqual([student('d', 8)])
  ask.mockResolvedValue([badge('d', 1, 1), badge('e', 1, 1)])
  await board.changeView(VIEWS.BADGE_VIEW)
  expect(shown()).toBe('de')
})

test('a refresh can keep the selection, and a failed request changes nothing', async () => {
  const { board, ask, shown } = await open(CLASS)
  board.select(CLASS[2])
  await board.refresh(false)
  // Rows are already there, so the failure is reported through showRefusal, and view, selection
  // and rows stay.
  ask.mockRejectedValue(new Error('No answer'))
  await board.changeView(VIEWS.BADGE_VIEW)
  expect([board.view, board.selectedId, shown()]).toEqual([VIEWS.STUDENT_VIEW, 'c', 'abcd'])
  expect(showRefusal).toHaveBeenCalledOnce()
})

test.each([
  ['start', '09-01 00:00:00', '03-14 23:59:59'],
  ['today', '03-14 00:00:00', '03-14 23:59:59'],
  ['yesterday', '03-13 00:00:00', '03-13 23:59:59'],
  ['thisWeek', '03-08 00:00:00', '03-14 23:59:59'],
  ['lastWeek', '03-01 00:00:00', '03-07 23:59:59'],
  ['thisMonth', '03-01 00:00:00', '03-31 23:59:59'],
  ['lastMonth', '02-01 00:00:00', '02-28 23:59:59'],
] as const)('on a Sunday, %s runs from %s to %s', (name, start, end) => {
  // Months count from 0, so this is 14 March 2027 at 15:00. That Sunday is the last day of a week
  // that began on Monday the 8th.
  const { startDate, endDate } = listPeriods(new Date(2027, 2, 14, 15).getTime(), '09/01/2026')[name]
  expect([startDate, endDate].map((time) => dayjs(time).format('MM-DD HH:mm:ss'))).toEqual([start, end])
})
