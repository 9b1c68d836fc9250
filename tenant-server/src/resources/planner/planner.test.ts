/*
 * Drives the planner through its HTTP routes on a test server and checks what a calendar would
 * show afterwards. `openPlanner` gives a test its own server, a signed-in teacher and a valid
 * event that the test varies. Results are mostly read through `shown`, which expands series with
 * the page's own `listOccurrences`, so storage and display are checked together. The last test
 * calls `isSoundRule` directly.
 */
import { expect, test } from 'vitest'
import { listOccurrences } from '#assignments/planner/events/listOccurrences.ts'
import type { PlannerEventRecord, SentEvent } from '../../../contract/planner.ts'
import { type Ask, startTestServer } from '../../testServer.ts'
import { classIdOf, DENIED, dataOf, idOf } from '../classes/testClasses.ts'
import { isSoundRule } from './rules.ts'

/**
 * Summer time begins in Berlin on 28 March 2027, inside this span, so 09:00 there is 08:00Z before
 * that day and 07:00Z after it.
 */
const SPRING = { from: '2027-03-01T00:00:00Z', to: '2027-05-01T00:00:00Z' }
/**
 * From Monday 15 March it gives 15, 17, 29 and 31 March and 12 April; COUNT=5 ends it before 14
 * April.
 */
const FORTNIGHTLY = 'RRULE:FREQ=WEEKLY;INTERVAL=2;BYDAY=MO,WE;COUNT=5'

/**
 * The Swedish format is `2027-03-15 09:00:00`, of which the slice keeps `03-15 09:00`. Such texts
 * also sort by time.
 */
const inBerlin = (time: string) => new Date(time).toLocaleString('sv', { timeZone: 'Europe/Berlin' }).slice(5, 16)
const hourFrom = (startDate: string) => ({
  startDate,
  endDate: new Date(Date.parse(startDate) + 3_600_000).toISOString(),
})

async function openPlanner() {
  const server = await startTestServer()
  const { db } = server
  // Events that the server starts with would upset the exact lists and counts below.
  db.run('DELETE FROM planner_event')
  const teacher = await server.signIn('teacher')
  const event: SentEvent = {
    title: 'Lab',
    unitId: classIdOf(db, 'MATH5'),
    ...hourFrom('2027-03-15T08:00:00Z'),
    isAllDay: false,
    isPublic: true,
    timeZone: 'Europe/Berlin',
  }
  // Asks as the teacher for the spring unless told otherwise; tests pass another `ask` to see what
  // a student or a stranger gets.
  const find = (ask: Ask = teacher, span = SPRING) =>
    dataOf<PlannerEventRecord[]>(ask, 'POST /planner/findEvents', span)
  return {
    server,
    db,
    teacher,
    event,
    find,
    save: (more: Partial<SentEvent>) =>
      dataOf<PlannerEventRecord>(teacher, 'POST /planner/saveEvent', { ...event, ...more }),
    /** What the calendar makes of the answer. */
    shown: async () =>
      (await find())
        .flatMap((record) => listOccurrences(record, Date.parse(SPRING.from), Date.parse(SPRING.to)))
        .map(({ startDate, isAllDay, title }) => `${isAllDay ? startDate.slice(5) : inBerlin(startDate)} ${title}`)
        .sort(),
    // The object's id, which `toWire` also sends as `eventId`, and not the id of the drive entry.
    itemOf: (name: string) => db.value<string>('SELECT object_id FROM drive_entry WHERE name = ?', name)!,
  }
}

test('a series keeps its hour across summer time, and its changed and deleted occurrences through a renaming', async () => {
  const { save, shown, find, teacher } = await openPlanner()
  const { id: calendarId } = await save({ recurrenceRule: FORTNIGHTLY })
  expect(await shown()).toEqual(['03-15', '03-17', '03-29', '03-31', '04-12'].map((day) => `${day} 09:00 Lab`))

  const series = { calendarId, recurrenceRule: FORTNIGHTLY }
  // Moves the second occurrence from 09:00 to 11:00 in Berlin. `occurrenceStart` names the time it
  // had in the series, which is how the server knows which one is meant.
  const moving = { ...series, ...hourFrom('2027-03-17T10:00:00Z'), occurrenceStart: '2027-03-17T08:00:00Z' }
  const moved = await save({ ...moving, isEditOccurrence: true })
  // The new event points to its series and keeps the original start, not the 11:00 it moved to.
  expect(moved).toMatchObject({ recurrenceHeadId: calendarId, recurrenceId: Date.parse('2027-03-17T08:00:00Z') })
  // 07:00Z, because 31 March lies in summer time. With 08:00Z the exception would match no
  // occurrence, and the day would stay.
  await save({ ...series, occurrenceStart: '2027-03-31T07:00:00Z', isDeleteOccurrence: true })
  // Saves the whole series, seen from its third occurrence. Start and `occurrenceStart` are equal,
  // so nothing moves and only the title changes.
  await save({
    ...series,
    title: 'Optics',
    ...hourFrom('2027-03-29T07:00:00Z'),
    occurrenceStart: '2027-03-29T07:00:00Z',
  })
  // 17 March keeps its old title because it is an event of its own by now; 31 March stays away.
  expect(await shown()).toEqual(['03-15 09:00 Optics', '03-17 11:00 Lab', '03-29 09:00 Optics', '04-12 09:00 Optics'])

  await teacher('POST /planner/deleteEvent', { calendarId: moved.id })
  // Deleting the moved event doesn't bring 17 March back into the series, since its exception
  // stays: 15 and 29 March and 12 April are left.
  expect(await shown()).toHaveLength(3)
  // Gives the series a changed occurrence again, so that the next deletion has something to take
  // along.
  await save({ ...series, occurrenceStart: '2027-03-15T08:00:00Z', isEditOccurrence: true })
  await teacher('POST /planner/deleteEvent', { calendarId })
  expect(await find()).toEqual([])
})

// Each case edits the whole series from its occurrence on 29 March, after that of 17 March was
// deleted. The exception has to move with the series or the deleted day would reappear. By a week,
// for instance, the start goes to 22 March and the exception to 24 March, which is missing from
// the list. From Mondays to Tuesdays, the start moves by a day, but the exception stays on its
// Wednesday, which the rule still names.
test.each<[string, Partial<SentEvent>, string[]]>([
  ['by an hour', hourFrom('2027-03-29T08:00:00Z'), ['03-15 10:00', '03-29 10:00', '03-31 10:00', '04-12 10:00']],
  [
    'from Mondays to Tuesdays',
    { ...hourFrom('2027-03-30T07:00:00Z'), recurrenceRule: FORTNIGHTLY.replace('MO', 'TU') },
    ['03-16 09:00', '03-30 09:00', '03-31 09:00', '04-13 09:00'],
  ],
  ['by a week', hourFrom('2027-04-05T07:00:00Z'), ['03-22 09:00', '04-05 09:00', '04-07 09:00', '04-19 09:00']],
  [
    'to whole days',
    { isAllDay: true, startDate: '2027-03-29', endDate: '2027-03-29' },
    ['03-15', '03-29', '03-31', '04-12'],
  ],
  ['to a single event', { ...hourFrom('2027-03-29T07:00:00Z'), recurrenceRule: undefined }, ['03-29 09:00']],
])('a series that is changed %s from a later occurrence keeps its deleted one away', async (_, change, expected) => {
  const { teacher, event, save, shown } = await openPlanner()
  const series = { calendarId: (await save({ recurrenceRule: FORTNIGHTLY })).id, recurrenceRule: FORTNIGHTLY }
  await save({ ...series, occurrenceStart: '2027-03-17T08:00:00Z', isDeleteOccurrence: true })
  // `seriesStart` is the start that the page had loaded. The server compares its day with the
  // stored one to notice that the series has moved in the meantime. `change` comes last, so that
  // it can override the rule and the times.
  const sent = { ...event, ...series, occurrenceStart: '2027-03-29T07:00:00Z', seriesStart: event.startDate, ...change }
  await save(sent)
  // Its answer was lost: what has moved doesn't move once more.
  await teacher('POST /planner/saveEvent', sent)
  // The status of the second request is left open: it is refused when the first one has shifted
  // the series by days, and otherwise writes the same result again.
  expect(await shown()).toEqual(expected.map((time) => `${time} Lab`))
})

test('a changed occurrence goes along to another class, and out of the students’ sight', async () => {
  const { save, find, server, db, event } = await openPlanner()
  const series = { calendarId: (await save({ recurrenceRule: FORTNIGHTLY })).id, recurrenceRule: FORTNIGHTLY }
  // Makes a separate event of the first occurrence, so the class holds two records.
  await save({ ...series, occurrenceStart: event.startDate, isEditOccurrence: true })
  const unitId = classIdOf(db, 'SCNC5')
  await save({ ...series, unitId, isPublic: false })
  // Both the series and its separate occurrence are now in the other class.
  expect(await find()).toMatchObject([{ unitId }, { unitId }])
  expect(await find(await server.signIn('student1'))).toEqual([])
})

test('an occurrence is taken out of its series only once, and not at all when the new event is refused', async () => {
  const { save, teacher, event, shown } = await openPlanner()
  const { id: calendarId } = await save({ recurrenceRule: FORTNIGHTLY })
  const editing = { ...event, calendarId, occurrenceStart: event.startDate, isEditOccurrence: true }
  // The exception is written before the item is checked. Unless the refusal undid it, the next
  // request would get 409 instead of 200.
  expect(await teacher('POST /planner/saveEvent', { ...editing, eventId: 'unknown' })).toMatchObject(DENIED)
  expect((await teacher('POST /planner/saveEvent', editing)).status).toBe(200)
  expect((await teacher('POST /planner/saveEvent', editing)).status).toBe(409)
  // Four from the series and the one that was taken out.
  expect(await shown()).toHaveLength(5)
})

test('what one teacher changes outlives its deletion by another, and is made once', async () => {
  const { save, shown, teacher, event } = await openPlanner()
  const [single, series] = [await save({}), await save({ recurrenceRule: FORTNIGHTLY })]
  // `single` comes twice: deleting what is already gone is answered with 200 too.
  for (const { id: calendarId } of [single, series, single])
    expect((await teacher('POST /planner/deleteEvent', { calendarId })).status).toBe(200)

  // `lastUpdatedOn: 0` belongs to the deleted event and must not count against the new one. The
  // shared `draftId` leads both saves to one record, so the second title replaces the first.
  const renamed = { calendarId: single.id, lastUpdatedOn: 0, draftId: 'one', title: 'Optics' }
  for (const title of ['Optics', 'Optics and lenses']) await save({ ...renamed, title })
  const occurrence = { calendarId: series.id, occurrenceStart: event.startDate, recurrenceRule: FORTNIGHTLY }
  // The series is gone, so this is stored as a single event without a rule.
  await save({ ...occurrence, isEditOccurrence: true, draftId: 'two', title: 'Only today' })
  // A deletion has nothing to make anew: with no series to take the occurrence from, it is
  // refused.
  expect((await teacher('POST /planner/saveEvent', { ...event, ...occurrence, isDeleteOccurrence: true })).status).toBe(
    409,
  )
  expect(await shown()).toEqual(['03-15 09:00 Only today', '03-15 09:00 Optics and lenses'])
})

test('students read what is shared with their class, and nobody but its teachers writes', async () => {
  const { server, save, find, event, itemOf, db } = await openPlanner()
  const { id: calendarId } = await save({ eventId: itemOf('Nature and numbers') })
  await save({ title: 'Marking', isPublic: false })
  const [student, stranger] = [await server.signIn('student1'), await server.signIn('teacher2')]
  // The private event is missing. The item's title and type come along, although the student may
  // not open the item itself, as the request for its details shows.
  expect(await find(student)).toMatchObject([
    { title: 'Lab', eventTitle: 'Nature and numbers', eventType: 'assessment' },
  ])
  expect(await find(stranger)).toEqual([])
  expect(await student('POST /drive/getItemDetail', { id: itemOf('Nature and numbers') })).toMatchObject(DENIED)
  for (const ask of [student, stranger]) {
    expect((await ask('POST /planner/saveEvent', event)).status).toBe(403)
    // Naming another class doesn't help, not even one that `teacher2` teaches: rights are checked
    // first against the class that the event is stored in.
    expect(
      (await ask('POST /planner/saveEvent', { ...event, calendarId, unitId: classIdOf(db, 'SCNC5') })).status,
    ).toBe(403)
    expect((await ask('POST /planner/deleteEvent', { calendarId })).status).toBe(403)
  }
})

test('an item must be one that its teacher reads; a co-teacher keeps it, and the event outlives it', async () => {
  const { server, save, find, teacher, event, itemOf, db } = await openPlanner()
  const colleague = await server.signIn('teacher2')
  const shared = { ...event, unitId: classIdOf(db, 'SCNC5'), eventId: itemOf('Science') }
  // The colleague teaches the class but can't read the item, so she can't be the one to attach it.
  expect(await colleague('POST /planner/saveEvent', shared)).toMatchObject(DENIED)
  const { id: calendarId, ...saved } = await save(shared)
  // The field has to be absent, not false.
  expect(saved).not.toHaveProperty('hasAssessment')
  // The same item id is already stored with the event, so it isn't checked against the colleague's
  // rights.
  expect((await colleague('POST /planner/saveEvent', { ...shared, calendarId, title: 'Clouds' })).status).toBe(200)
  expect((await teacher('POST /drive/delete', [{ id: shared.eventId }])).status).toBe(200)
  const [kept] = await find()
  // The event survives with the colleague's title and has merely lost its item.
  expect([kept?.title, kept?.eventId]).toEqual(['Clouds', undefined])
})

test('a delivery comes from its tracker, and to a student only from its start', async () => {
  const { server, find, db } = await openPlanner()
  const id = db.value<string>("SELECT id FROM assignment_tracker WHERE title = 'Fractions in the kitchen'")!
  // The delivery starts long before the spring and is due within it, which is enough to be listed.
  // Month 8 is September, as `Date.UTC` counts from 0.
  const [start, due] = [Date.UTC(2026, 8, 1, 8, 5), Date.parse('2027-03-20T08:00:00Z')]
  db.run('UPDATE assignment_tracker SET start_date = ?, due_date = ? WHERE id = ?', start, due, id)
  db.run("UPDATE assignment_response SET status = 'CREATED' WHERE tracker_id = ?", id)
  const student = await server.signIn('student1')
  expect(await find()).toMatchObject([{ id, eventType: 'assignment', endDate: '2027-03-20T08:00:00.000Z' }])
  // Its start is still ahead on the server's clock; the teacher sees it already.
  expect(await find(student)).toEqual([])
  server.wait(5 * 60_000)
  // The alias gives the row the field name of the planner record, so it can be matched as it is.
  const sql = 'SELECT id AS responseId FROM assignment_response WHERE tracker_id = ? AND account_id = ?'
  expect(await find(student)).toMatchObject([db.one<object>(sql, id, idOf(db, 'student1'))!])
})

// One fault each, laid over an event that is otherwise valid. The end `09:00+01:00` is the same
// moment as the start `08:00Z`, which shows only once both are brought to one form.
test.each<[string, Partial<SentEvent>]>([
  ['a title of blanks and hidden signs', { title: ' \u202e' }],
  ['an end that is its start', { endDate: '2027-03-15T09:00:00+01:00' }],
  ['a daily event of 25 years', { endDate: '2052-03-15T09:00:00Z', recurrenceRule: 'RRULE:FREQ=DAILY' }],
  ['an unknown zone', { timeZone: 'Mars/Olympus' }],
  ['a start in the year 27', { startDate: '0027-03-15T08:00:00Z' }],
  ['a whole day with an hour', { isAllDay: true }],
  ['a rule by the second', { recurrenceRule: 'RRULE:FREQ=SECONDLY' }],
])('refuses %s', async (_, fault) => {
  const { teacher, event } = await openPlanner()
  expect((await teacher('POST /planner/saveEvent', { ...event, ...fault })).status).toBe(400)
})

// A repeated FREQ is caught by counting names, BYSETPOS by not being a known part, and month 13 by
// `Date.parse`, since its digits do fit the pattern. BYDAY goes with weekly rules only.
test.each([
  ['FREQ=DAILY;INTERVAL=999;UNTIL=20270319T225959Z', true],
  ['FREQ=MONTHLY;BYMONTHDAY=31;COUNT=1', true],
  ['FREQ=DAILY;INTERVAL=0', false],
  ['FREQ=DAILY;COUNT=1000', false],
  ['FREQ=DAILY;INTERVAL=7;BYDAY=TU', false],
  ['FREQ=WEEKLY;BYDAY=2MO', false],
  ['FREQ=MONTHLY;BYMONTHDAY=32', false],
  ['FREQ=MONTHLY;BYSETPOS=9', false],
  ['FREQ=DAILY;FREQ=WEEKLY', false],
  ['FREQ=DAILY;UNTIL=20271345T000000Z', false],
  ['FREQ=DAILY\nRRULE:FREQ=SECONDLY', false],
])('%j is sound: %s', (rule, isSound) => {
  expect(isSoundRule(`RRULE:${rule}`)).toBe(isSound)
})
