// @vitest-environment jsdom
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import { StudentGroupingService } from '#classes/class-page/services/StudentGroupingService.ts'
import { lang } from '#foundation/locale/lang.ts'
import { dayjs } from '#foundation/utils/dates.ts'
import { root } from '#strings/root.ts'
import { AssignmentService } from '../assignments/services/AssignmentService.ts'
import { PlannerEventForm } from './PlannerEventForm.tsx'

beforeAll(() => void Object.assign(lang, root))

const at = (day: string) => dayjs(`2027-02-${day}T09:00`)

/** The lesson of one day in a series on Mondays and Wednesdays that has begun on 1 February. */
function openLesson(day: string) {
  const form = new PlannerEventForm({ classList: [] })
  const [start, end] = [at(day).toDate(), at(day).add(1, 'hour').toDate()]
  const recurrenceRule = 'FREQ=WEEKLY;INTERVAL=1;BYDAY=MO,WE'
  form.mapFormData({
    calendarId: 'maths',
    title: 'Maths',
    start,
    end,
    recurrenceRule,
    seriesStart: at('01').toISOString(),
  })
  return form
}

test('a lesson that passes another ticked weekday on its way takes only its own tick along', () => {
  const form = openLesson('08')
  for (const day of ['09', '10', '11', '12']) form.moveStart(at(day).valueOf())
  expect(form.repetition.weekdays).toEqual(['FR', 'WE'])
})

test('a series can end before the lesson at which it was opened, but not before its first', () => {
  const form = openLesson('10')
  form.wasSubmitted = true
  const faultOf = (lastDay: string) => {
    form.repeat({ repeatEnd: 'until', until: dayjs(lastDay).valueOf() })
    return form.faults.until
  }
  expect(faultOf('2027-02-01')).toBeUndefined()
  expect(faultOf('2027-01-31')).toBe(lang.drive.details.actions.event.invalidLastDay)
})

test('a delivery keeps the due date that a colleague has given it since the calendar was read', async () => {
  const [startDate, dueDate] = [at('08').valueOf(), at('19').valueOf()]
  const students = [{ id: 'nia', firstName: 'Nia', lastName: 'Okoye' }]
  const stored = { id: 'essay', startDate, dueDate, scored: false, score: null, groupAssignment: false, responses: [] }
  vi.spyOn(StudentGroupingService, 'getStudentAndGrouping').mockResolvedValue({ students, groupings: [] } as never)
  vi.spyOn(AssignmentService, 'getTrackerDetails').mockResolvedValue(stored as never)
  const form = new PlannerEventForm({ classList: [{ id: '7b', title: '7b' }] })
  onTestFinished(() => form.assignForm?.destroy())
  form.detailsDOM = document.createElement('div')
  const [start, end] = [at('08').toDate(), at('12').toDate()]
  const assignment = { eventId: 'rivers', eventType: 'assignment', unitId: '7b' }
  form.mapFormData({ ...assignment, calendarId: 'essay', title: 'Rivers', start, end })
  await vi.waitFor(() => expect(form.assignForm?.state).toBe('loaded'))
  expect(form.getFormData()).toMatchObject({ start, end: new Date(dueDate) })
  expect(form.isDirty()).toBe(false)
})
