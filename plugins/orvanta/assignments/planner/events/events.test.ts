/*
 * Checks the planner's logic without rendering: writing and reading repetition rules, expanding
 * series, laying out a week, judging an event's times and formatting records. Most cases are built
 * around one Monday in March 2027, with `local` turning text into timestamps and `record` making
 * minimal events. The language strings are filled in once before all tests, and the test that
 * switches the date locale puts it back.
 */
import { beforeAll, describe, expect, onTestFinished, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { dayjs, setDateLocale } from '#foundation/utils/dates.ts'
import { root } from '#strings/root.ts'
import type { PlannerEventRecord } from '#tenant-server/contract/planner.ts'
import { layOutWeek } from '../calendar/layOutWeek.ts'
import { findTimeFaults, soonestStart } from '../form/eventTimes.ts'
import { listOccurrences } from './listOccurrences.ts'
import { PlannerEventFormatter } from './PlannerEventFormatter.ts'
import { followStart, getRecurrenceString, noRepetition, type Repetition, readRecurrence } from './repetition.ts'

/**
 * Berlin is one hour ahead of UTC until 28 March 2027 and two hours after, so a day ends at
 * 22:59:59Z on the 19th but at 21:59:59Z on the 29th.
 */
const ZONE = 'Europe/Berlin'
const local = (text: string) => dayjs(text).valueOf()
/**
 * Its weekday and its day of the month, the 15th, are what the rules below fall back on.
 */
const MONDAY = local('2027-03-15T09:00')
/**
 * Starts from the defaults for that Monday, so a case names only what differs.
 */
const repeating = (more: Partial<Repetition>): Repetition => ({ ...noRepetition(MONDAY), ...more })

beforeAll(() => {
  Object.assign(lang, root)
})

describe('a rule', () => {
  test.each<[Partial<Repetition>, string]>([
    [{ frequency: 'DAILY' }, 'FREQ=DAILY;INTERVAL=1'],
    [
      { frequency: 'WEEKLY', interval: 2, weekdays: ['MO', 'WE'], repeatEnd: 'count', count: 5 },
      'FREQ=WEEKLY;INTERVAL=2;BYDAY=MO,WE;COUNT=5',
    ],
    [{ frequency: 'MONTHLY' }, 'FREQ=MONTHLY;INTERVAL=1;BYMONTHDAY=15'],
    [
      { frequency: 'DAILY', repeatEnd: 'until', until: local('2027-03-19') },
      'FREQ=DAILY;INTERVAL=1;UNTIL=20270319T225959Z',
    ],
  ])('of %j is written and read back, also in German', async (fields, rule) => {
    // Registered before the switch, so English returns even if an expectation fails. The tooltip
    // checked further down depends on it.
    onTestFinished(() => setDateLocale('en'))
    await setDateLocale('de')
    expect(getRecurrenceString(repeating(fields), ZONE)).toBe(`RRULE:${rule}`)
    // Reading takes the rule without its `RRULE:` prefix, the form in which the formatter hands it
    // on.
    expect(readRecurrence(rule, MONDAY, ZONE)).toEqual(repeating(fields))
  })

  test('leaves out the fields that are hidden or switched off', () => {
    // None of these belongs to a daily rule without an end: weekdays go with weekly ones, the day
    // of the month with monthly ones, and the count with an end by count.
    const leftovers = { weekdays: ['TU'], count: 4, monthDay: 3 } as const
    expect(getRecurrenceString(repeating({ ...leftovers, frequency: 'DAILY' }), ZONE)).toBe(
      'RRULE:FREQ=DAILY;INTERVAL=1',
    )
    // Without a frequency the result is empty text, not a bare prefix.
    expect(getRecurrenceString(repeating(leftovers), ZONE)).toBe('')
  })

  test("names the event's new day where it named the old one", () => {
    const tuesday = local('2027-03-16T09:00')
    // Monday was the old day and becomes Tuesday, Friday stays, and the 15th becomes the 16th.
    expect(followStart(repeating({ weekdays: ['MO', 'FR'] }), MONDAY, tuesday)).toMatchObject({
      weekdays: ['TU', 'FR'],
      monthDay: 16,
    })
    // Tuesday is named already, so the weekdays stay as they are. The 1st was not the old day of
    // the month, so it stays too.
    expect(followStart(repeating({ weekdays: ['MO', 'TU'], monthDay: 1 }), MONDAY, tuesday)).toMatchObject({
      weekdays: ['MO', 'TU'],
      monthDay: 1,
    })
  })
})

/**
 * The title doubles as the id, which keeps the expectations readable.
 */
const record = (title: string, startDate: string, endDate: string, more: Partial<PlannerEventRecord> = {}) => ({
  id: title,
  title,
  startDate,
  endDate,
  ...more,
})

// The first series starts at 23:30 in Berlin, so its last start still falls before the end of the
// 19th. In the second, February and April have no 31st and do not use up the count of three. In
// the third, twelve months from February is February again, which never has a 31st.
test.each([
  [
    'takes in its last day',
    '2027-03-15T22:30:00Z',
    'FREQ=DAILY;UNTIL=20270319T225959Z',
    ['03-15', '03-16', '03-17', '03-18', '03-19'],
  ],
  [
    'skips a month without its day',
    '2027-01-31T08:00:00Z',
    'FREQ=MONTHLY;BYMONTHDAY=31;COUNT=3',
    ['01-31', '03-31', '05-31'],
  ],
  ['for a day that never comes is empty', '2027-02-03T08:00:00Z', 'FREQ=MONTHLY;INTERVAL=12;BYMONTHDAY=31', []],
  ['of whole days ends on its last', '2027-03-27', 'FREQ=DAILY;UNTIL=20270329T215959Z', ['03-27', '03-28', '03-29']],
])('a series %s', (_, start, rule, days) => {
  // Start and end are the same because only the days matter here. A start of ten characters is a
  // bare date and makes a whole-day event.
  const series = record('A', start, start, {
    recurrenceRule: `RRULE:${rule}`,
    timeZone: ZONE,
    isAllDay: start.length === 10,
  })
  const occurrences = listOccurrences(series, Date.UTC(2027, 0, 1), Date.UTC(2028, 0, 1))
  // Cuts month and day out of the ISO text, `03-15` from `2027-03-15`.
  expect(occurrences.map(({ startDate }) => startDate.slice(5, 10))).toEqual(days)
})

test('a long event stands on each of its days, a delivery on its first and last, and whole days come first', () => {
  const at = (text: string) => dayjs(`2027-03-${text}`).toISOString()
  // On Monday the trip has neither start nor end, so it sorts before the essay at 10:00. On
  // Tuesday it sorts by its end at 12:00, after the lab at 09:00. The essay is missing on the two
  // days between its start and its due day. The event on the 22nd begins just as the week ends and
  // is left out.
  const week = layOutWeek(
    [
      record('Essay', at('15T10:00'), at('18T08:00'), { eventType: 'assignment' }),
      record('Trip', at('13T09:00'), at('16T12:00')),
      record('Lab', at('16T09:00'), at('16T10:00')),
      record('Sports day', '2027-03-16', '2027-03-16', { isAllDay: true }),
      record('Next week', '2027-03-22', '2027-03-22', { isAllDay: true }),
    ],
    local('2027-03-15'),
  )
  const titles = week.map(({ entries }) => entries.map(({ event }) => event.title).join(', '))
  expect(titles).toEqual(['Trip, Essay', 'Sports day, Lab, Trip', '', 'Essay', '', '', ''])
})

// Timed events may not start before six and must end after they start, while whole-day events are
// free of both rules.
test.each([
  ['09:00', '23:45', false, {}],
  ['05:59', '09:00', false, { start: 'invalidDateRange' }],
  ['09:00', '09:00', false, { end: 'invalidEndDate' }],
  [null, null, false, { start: 'startDateRequired', end: 'endDateRequired' }],
  ['03:00', '03:00', true, {}],
])('from %s to %s, all day %s, has the faults %j', (from, to, isAllDay, faults) => {
  // The defaults replace only undefined, so a missing time reaches the check as null.
  const [start = null, end = null] = [from, to].map((time) => (time ? local(`2027-03-15T${time}`) : null))
  expect(findTimeFaults({ start, end, isAllDay, allDayDateValue: MONDAY })).toEqual(faults)
})

test('homework that is due at night where its teacher travels can be changed', () => {
  const [start, end] = [local('2027-03-15T06:00'), local('2027-03-16T02:00')]
  const times = { start, end, isAllDay: false, allDayDateValue: null }
  // The second argument holds times that are accepted although they break the night rule. With
  // only the start in it, the end at 02:00 is a fault again.
  expect(findTimeFaults(times, [start, end])).toEqual({})
  expect(findTimeFaults(times, [start])).toEqual({ end: 'invalidDateRange' })
})

test('what repeats lasts a month at most', () => {
  // Three and a half months are fine for a single event, and the same times become a fault once it
  // repeats.
  const times = { start: MONDAY, end: local('2027-06-30T09:00'), isAllDay: false, allDayDateValue: null }
  expect(findTimeFaults(times)).toEqual({})
  expect(findTimeFaults({ ...times, repeats: true })).toEqual({ end: 'tooLongToRepeat' })
})

test('what is planned at night starts at six', () => {
  // Four minutes past midnight moves to six on the same day, while nine o'clock stays as it is.
  expect(soonestStart(local('2027-03-15T00:04'))).toBe(local('2027-03-15T06:00'))
  expect(soonestStart(MONDAY)).toBe(MONDAY)
})

describe('the formatter', () => {
  test('gives a record its place as id, and fills what it lacks', () => {
    const bare = record('Lab', '2027-03-15T09:00', '2027-03-15T10:00', { unitTitle: '5B' })
    // Holds `hasAssessment` as false on purpose: the event below still has it as true, because the
    // field's presence counts.
    const full = { ...bare, recurrenceRule: 'RRULE:FREQ=DAILY', recurrenceId: '12', hasAssessment: false }
    expect(PlannerEventFormatter.formatEventListData([bare, full]).data).toMatchObject([
      {
        id: 0,
        calendarId: 'Lab',
        toolTip: '9:00 AM - 10:00 AM,  Lab: 5B',
        type: 'lesson',
        eventType: null,
        recurrenceId: null,
        hasAssessment: false,
      },
      { id: 1, recurrenceRule: 'FREQ=DAILY', recurrenceId: 12, hasAssessment: true },
    ])
    expect(PlannerEventFormatter.formatEventListData()).toEqual({ data: [] })
  })

  test('plucks the fields that are set, and rounds to the hour', () => {
    const { pluckProperties, roundHour } = PlannerEventFormatter
    const event = { title: '', isPublic: false, isAllDay: true, eventId: undefined, other: 1 }
    // Passing undefined selects the default names, which drops `other`. The strict comparison
    // would also notice an `eventId` left behind as undefined.
    expect(pluckProperties(event, undefined, true)).toStrictEqual({ title: null, isPublic: null, isAllDay: true })
    expect([29, 30].map((minute) => roundHour(new Date(2027, 2, 15, 10, minute)).getHours())).toEqual([10, 11])
  })
})
