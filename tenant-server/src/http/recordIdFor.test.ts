import { expect, test } from 'vitest'
import { startWithAssignment } from '../resources/assignments/testAssignments.ts'
import { classIdOf, dataOf, idOf } from '../resources/classes/testClasses.ts'
import { demoBankIds } from '../resources/itemBanks/testBanks.ts'
import type { Ask } from '../testServer.ts'
import type { RoutePath } from './resource.ts'

type School = Awaited<ReturnType<typeof startWithAssignment>>

interface Making {
  request: RoutePath
  body: object
  table: string
  /** The teacher by default. */
  sender?: Ask
  /** What a second record needs of its own. */
  next?: object
}

const planEvent = ({ db }: School) => ({
  ...{ title: 'Lab', unitId: classIdOf(db, 'MATH5'), isAllDay: false, timeZone: 'Europe/Berlin' },
  ...{ startDate: '2027-03-15T08:00:00Z', endDate: '2027-03-15T09:00:00Z' },
})

const DAILY = { recurrenceRule: 'RRULE:FREQ=DAILY;COUNT=5' }

const MAKINGS: Record<string, (school: School) => Making | Promise<Making>> = {
  'a post': ({ db }) => ({
    request: 'POST /feed/createPost',
    body: { recipients: [{ id: classIdOf(db, 'MATH5') }], content: '<p>Hello</p>' },
    table: 'post',
  }),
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
    const change = { calendarId, title: 'Museum', isEditOccurrence: true, occurrenceStart: '2027-03-16T08:00:00Z' }
    const next = { occurrenceStart: '2027-03-17T08:00:00Z' }
    return { request: 'POST /planner/saveEvent', body: { ...body, ...change }, next, table: 'planner_event' }
  },
  'a delivery': ({ wish }) => ({
    request: 'POST /assignment/assignToClass',
    body: wish,
    table: 'assignment_tracker',
  }),
  'questions drawn at random': ({ db }) => {
    const { own, shared } = demoBankIds(db)
    return {
      request: 'POST /activity/importRandomByCriteria',
      body: { sourceId: shared, sourceType: 'ACTIVITYBANK', count: 1, activityBankId: own },
      table: 'question',
    }
  },
  'a copy in a response': async ({ amara, add, deliver, open }) => {
    await add('Fractions')
    const { id, assignmentTracker } = await open(amara, await deliver())
    return {
      request: 'POST /assignment/student/resource/download',
      body: { id: assignmentTracker.resources[0]!.id, studentAssignmentTrackerId: id },
      table: 'drive_entry',
      sender: amara,
    }
  },
}

test.each(Object.entries(MAKINGS))('%s is made once, however often the same request comes', async (_, prepare) => {
  const school = await startWithAssignment()
  const { request, body, table, sender = school.teacher, next } = await prepare(school)
  const count = () => school.db.all(`SELECT 1 FROM ${table}`).length
  const before = count()
  const send = (draftId: string, more?: object) => dataOf(sender, request, { ...body, draftId, ...more })
  const [first, meanwhile] = await Promise.all([send('a'), send('a')])
  expect([meanwhile, await send('a')]).toEqual([first, first])
  expect(count()).toBe(before + 1)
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
  expect(db.all("SELECT title FROM planner_event WHERE title LIKE 'La%'")).toEqual([{ title: 'Lab 2' }])
})

test('a draft id is its user’s own, and what was deleted is made again', async () => {
  const { db, amara, ben, add, deliver, open } = await startWithAssignment()
  const post = { recipients: [{ id: idOf(db, 'teacher') }], content: '<p>Hello</p>', draftId: 'a' }
  const ids = [amara, ben].map(async (ask) => (await dataOf<{ id: string }>(ask, 'POST /feed/createPost', post)).id)
  expect(new Set(await Promise.all(ids)).size).toBe(2)

  await add('Fractions')
  const { id: studentAssignmentTrackerId, assignmentTracker } = await open(amara, await deliver())
  const wish = { id: assignmentTracker.resources[0]!.id, studentAssignmentTrackerId, draftId: 'a' }
  const copy = () => dataOf<{ id: string }>(amara, 'POST /assignment/student/resource/download', wish)
  const { id } = await copy()
  await dataOf(amara, 'POST /assignment/removeResource', { id })
  expect((await copy()).id).not.toBe(id)
})
