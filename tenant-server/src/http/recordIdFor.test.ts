/*
 * Sends requests that make records over and over, and counts the rows of the table they write to.
 * The same `draftId` must lead to the same record, another one to a new record, and another user's
 * to a different id.
 */
import { expect, test } from 'vitest'
import type { User } from '../auth/users.ts'
import { startWithAssignment } from '../resources/assignments/testAssignments.ts'
import { classIdOf, dataOf } from '../resources/classes/testClasses.ts'
import { recordIdFor } from './recordIdFor.ts'
import type { RoutePath } from './resource.ts'

type School = Awaited<ReturnType<typeof startWithAssignment>>

/**
 * One way of making a record: the request to send and the table in which exactly one more row must
 * then stand.
 */
interface Making {
  request: RoutePath
  body: object
  table: string
  /** What a second record needs of its own. */
  next?: object
}

const planEvent = ({ db }: School) => ({
  ...{ title: 'Lab', unitId: classIdOf(db, 'MATH5'), isAllDay: false, timeZone: 'Europe/Berlin' },
  ...{ startDate: '2027-03-15T08:00:00Z', endDate: '2027-03-15T09:00:00Z' },
})

const DAILY = { recurrenceRule: 'RRULE:FREQ=DAILY;COUNT=5' }

/**
 * Each entry gets a fresh school and may first store what its request builds on, since rows are
 * counted only after it is done.
 */
const MAKINGS: Record<string, (school: School) => Making | Promise<Making>> = {
  'an event': (school) => ({
    request: 'POST /planner/saveEvent',
    body: planEvent(school),
    table: 'planner_event',
  }),
  'a series': (school) => ({
    request: 'POST /planner/saveEvent',
    body: { ...planEvent(school), ...DAILY },
    table: 'planner_event',
  }),
  'an occurrence that is changed by itself': async (school) => {
    const body = { ...planEvent(school), ...DAILY }
    const { id: calendarId } = await dataOf<{ id: string }>(school.teacher, 'POST /planner/saveEvent', body)
    // The series runs daily from 15 March, so this changes its second day; `next` moves on to the
    // third, because a second record has to belong to another occurrence.
    const change = { calendarId, title: 'Museum', isEditOccurrence: true, occurrenceStart: '2027-03-16T08:00:00Z' }
    const next = { occurrenceStart: '2027-03-17T08:00:00Z' }
    return { request: 'POST /planner/saveEvent', body: { ...body, ...change }, next, table: 'planner_event' }
  },
  'a delivery': ({ wish }) => ({
    request: 'POST /assignment/assignToClass',
    body: wish,
    table: 'assignment_tracker',
  }),
}

test.each(Object.entries(MAKINGS))('%s is made once, however often the same request comes', async (_, prepare) => {
  const school = await startWithAssignment()
  const { request, body, table, next } = await prepare(school)
  const count = () => school.db.all(`SELECT 1 FROM ${table}`).length
  const before = count()
  const send = (draftId: string, more?: object) => dataOf(school.teacher, request, { ...body, draftId, ...more })
  // The two requests set out together, so neither can rely on the other's answer. The third, sent
  // below, comes after both are done.
  const [first, meanwhile] = await Promise.all([send('a'), send('a')])
  expect([meanwhile, await send('a')]).toEqual([first, first])
  expect(count()).toBe(before + 1)
  // For the other kinds the body is the same as before, so the new `draftId` alone must make the
  // second record.
  await send('b', next)
  expect(count()).toBe(before + 2)
})

test('an event that was changed before it is sent again is stored as it is now', async () => {
  const school = await startWithAssignment()
  const { db, teacher } = school
  const save = (more: object) =>
    dataOf(teacher, 'POST /planner/saveEvent', { ...planEvent(school), draftId: 'a', ...more })
  await save({ title: 'Lap' })
  await save({ title: 'Lab 2' })
  // The pattern fits "Lap" as well as "Lab 2", so a row left over from the first save would show
  // up here.
  expect(db.all("SELECT title FROM planner_event WHERE title LIKE 'La%'")).toEqual([{ title: 'Lab 2' }])
})

test('a draft id is its user’s own', () => {
  // `newId` isn't reached, as a `draftId` is given: the id depends on the user, the draft and the
  // place alone.
  const idFor = (id: string) => recordIdFor({ user: { id } as User, newId: () => '' }, 'a', 'class')
  expect(idFor('maya')).toBe(idFor('maya'))
  expect(idFor('maya')).not.toBe(idFor('tomas'))
})
