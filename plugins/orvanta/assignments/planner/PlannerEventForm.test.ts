// @vitest-environment jsdom
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import { StaffSectionService } from '#classes/class-page/services/StaffSectionService.ts'
import { StudentGroupingService } from '#classes/class-page/services/StudentGroupingService.ts'
import { lang } from '#foundation/locale/lang.ts'
import { dayjs } from '#foundation/utils/dates.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { root } from '#strings/root.ts'
import { ASSIGNMENT_REFUSALS } from '#tenant-server/contract/assignments.ts'
import { AssignmentService } from '../assignments/services/AssignmentService.ts'
import { ClassAssignService } from '../assignments/services/ClassAssignService.ts'
import { EditOccurrencePrompt } from './form/EditOccurrencePrompt.ts'
import { PlannerEventForm } from './PlannerEventForm.tsx'

// The forms and the expectations read the same texts, so these have to be filled in before the
// first test.
beforeAll(() => void Object.assign(lang, root))

/**
 * Nine in the morning, local time. The 8th is a Monday, the 10th a Wednesday and the 12th a
 * Friday.
 */
const at = (day: string) => dayjs(`2027-02-${day}T09:00`)

/** The lesson of one day in a series on Mondays and Wednesdays that has begun on 1 February. */
function openLesson(day: string) {
  // A given list, even an empty one, counts as classes that have come, so the form needs no
  // service.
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
  // Each step starts again from the days that were chosen. If it went on from the step before,
  // Monday's tick would merge with Wednesday's on the 10th, and both would leave together on the
  // 11th.
  for (const day of ['09', '10', '11', '12']) form.moveStart(at(day).valueOf())
  expect(form.repetition.weekdays).toEqual(['FR', 'WE'])
})

test('a series can end before the lesson at which it was opened, but not before its first', () => {
  const form = openLesson('10')
  // Before a first attempt to save, the form reports no faults at all.
  form.wasSubmitted = true
  const faultOf = (lastDay: string) => {
    form.repeat({ repeatEnd: 'until', until: dayjs(lastDay).valueOf() })
    return form.faults.until
  }
  // The open lesson is nine days after the start of the series, so the first day is 10 minus 9,
  // the 1st. A last day equal to it is allowed, the day before is not.
  expect(faultOf('2027-02-01')).toBeUndefined()
  expect(faultOf('2027-01-31')).toBe(lang.drive.details.actions.event.invalidLastDay)
})

test('homework takes a day and an event as long as before, unless the teacher has chosen the end', () => {
  const [essay, lesson] = ['ASSIGNMENT', 'LESSON'].map((objectType) => ({ objectId: 'rivers', objectType }))
  const open = (more = {}) => {
    const form = new PlannerEventForm({ classList: [{ id: '7b', title: '7b' }] })
    // Without an end, the form gives the event one hour, here 9:00 to 10:00.
    form.mapFormData({ start: at('08').toDate(), ...more })
    const endWith = (item: object | undefined) => {
      form.attach(item as never)
      return dayjs(form.getFormData().end).format('D H:mm')
    }
    return { form, endWith }
  }
  const { form, endWith } = open()
  // The essay is due a day after the start. Taking it off, or attaching a lesson instead, brings
  // back the hour.
  expect([essay, undefined, lesson].map(endWith)).toEqual(['9 9:00', '8 10:00', '8 10:00'])
  // From here on the end is the teacher's own choice, so no change of item moves it.
  form.moveEnd(at('12').valueOf())
  expect([undefined, essay, undefined].map(endWith)).toEqual(['12 9:00', '12 9:00', '12 9:00'])
  // A stored event of 45 minutes goes back to its 45 minutes, not to the hour of a new one.
  const stored = open({ title: 'Maths', unitId: '7b', end: at('08').add(45, 'minutes').toDate() })
  expect([lesson, essay, undefined].map(stored.endWith)).toEqual(['8 9:45', '9 9:00', '8 9:45'])
})

/** A delivery to the whole class, which is due on the 19th; the calendar still has the 12th. */
async function openDelivery(ids: string[]) {
  // The tracker's due date differs from the end that the calendar passes below, so a test can tell
  // which of them the form has taken.
  const [startDate, dueDate] = [at('08').valueOf(), at('19').valueOf()]
  const stored = { id: 'essay', startDate, dueDate, scored: false, score: null, groupAssignment: false, responses: [] }
  const studentList = ids.map((id) => ({ id }))
  setRoster(ids)
  vi.spyOn(AssignmentService, 'getTrackerDetails').mockResolvedValue({ ...stored, studentList } as never)
  const form = new PlannerEventForm({ classList: [{ id: '7b', title: '7b' }] })
  onTestFinished(() => form.assignForm?.destroy())
  // The form isn't rendered yet, and without an element for the delivery's fields
  // loadEventTypeForm makes no AssignForm.
  form.detailsDOM = document.createElement('div')
  const [start, end] = [at('08').toDate(), at('12').toDate()]
  const assignment = { eventId: 'rivers', eventType: 'assignment', resourceTitle: 'Rivers', unitId: '7b' }
  form.mapFormData({ ...assignment, calendarId: 'essay', title: 'Rivers', start, end })
  // The tracker and the roster arrive asynchronously; what the tests check depends on both.
  await vi.waitFor(() => expect(form.assignForm?.state).toBe('loaded'))
  return form
}

function setRoster(ids: string[]): void {
  const students = ids.map((id) => ({ id, firstName: id, lastName: id }))
  // A later call replaces the answer of an earlier one, which is how a test lets a student leave
  // the class.
  vi.spyOn(StudentGroupingService, 'getStudentAndGrouping').mockResolvedValue({ students, groupings: [] } as never)
}

test('a delivery keeps the due date that a colleague has given it since the calendar was read', async () => {
  const form = await openDelivery(['nia'])
  expect(form.getFormData()).toMatchObject({ start: at('08').toDate(), end: at('19').toDate() })
  // The stored times were taken over together with a new snapshot, so they don't count as the
  // teacher's change.
  expect(form.isDirty()).toBe(false)
})

test('who has left the class since the form was opened holds a delivery back only once', async () => {
  const form = await openDelivery(['nia', 'tom'])
  // Only now, after the form has read both students, does one of them leave.
  setRoster(['nia'])
  const refusal = { status: 400, responseJSON: { errorMsgKeys: [ASSIGNMENT_REFUSALS.students] } }
  const sending = vi.spyOn(ClassAssignService, 'assignToClass').mockRejectedValue(refusal)
  // Both presses are refused, as the stub always rejects. The first refusal makes the form read
  // the roster again, so the second press sends only who is left.
  for (let press = 1; press <= 2; press++) await form._saveCalendarEvent()
  const sent = sending.mock.calls.map(([{ studentList = [] }]) => studentList.map(({ id }) => id))
  expect(sent).toEqual([['nia', 'tom'], ['nia']])
})

test('an event is saved, and gets an item, no sooner than its class is known', async () => {
  // The request stays open until the test resolves it, which gives time to look at the form while
  // it waits.
  const { promise: classes, resolve } = withResolvers<Awaited<ReturnType<typeof ClassAssignService.getMyClasses>>>()
  vi.spyOn(ClassAssignService, 'getMyClasses').mockReturnValue(classes)
  vi.spyOn(StaffSectionService, 'getLoggedInUserSections').mockResolvedValue([])
  const form = new PlannerEventForm({})
  const page = document.body.appendChild(document.createElement('div'))
  onTestFinished(() => form.destroy())
  await form.render(page)
  // Buttons without text, such as those with just an icon, are left out.
  const waiting = () =>
    Array.from(page.querySelectorAll('button:disabled'), ({ textContent }) => textContent).filter(Boolean)
  expect(waiting()).toEqual(['Attach from Drive', 'Save'])
  resolve({ data: [{ id: '7b', title: '7b' }] } as never)
  await vi.waitFor(() => expect(waiting()).toEqual([]))
  // With no class asked for, the first one of the list is taken.
  expect(form.getFormData().unitId).toBe('7b')
})

test('one day of a series is deleted before the classes have come, too', async () => {
  // Neither a list is given nor the form rendered, so its classes never come in this test.
  const form = new PlannerEventForm({})
  const [start, end] = [at('08').toDate(), at('08').add(1, 'hour').toDate()]
  const recurrenceRule = 'FREQ=WEEKLY;INTERVAL=1;BYDAY=MO'
  form.mapFormData({ calendarId: 'maths', title: 'Maths', unitId: '7b', start, end, recurrenceRule })
  vi.spyOn(EditOccurrencePrompt.prototype, 'ask').mockResolvedValue('occurrence')
  const handleSave = vi.fn()
  form.bind(form.EVENTS.CALENDAR_SAVE_BUTTON_CLICKED, handleSave)
  await form.deleteEvent()
  // The class id comes from the stored event, since no class could be selected.
  const data = { calendarId: 'maths', unitId: '7b', isDeleteOccurrence: true }
  expect(handleSave.mock.calls[0]?.[0]).toMatchObject({ data })
})

test('classes that couldn’t be loaded are asked for again, and what was typed meanwhile stays', async () => {
  // The rejection is used up by the first request; the second gets the classes.
  const asking = vi.spyOn(ClassAssignService, 'getMyClasses').mockRejectedValueOnce(new TypeError('Failed to fetch'))
  asking.mockResolvedValue({ data: [{ id: '7b', title: '7b' }] } as never)
  vi.spyOn(StaffSectionService, 'getLoggedInUserSections').mockResolvedValue([])
  const form = new PlannerEventForm({})
  const page = document.body.appendChild(document.createElement('div'))
  onTestFinished(() => form.destroy())
  await form.render(page)
  form.set('title', 'Rivers')
  // Looked up again on each call, because a render may have replaced the button.
  const find = (name: string) => Array.from(page.querySelectorAll('button')).find((one) => one.textContent === name)
  await vi.waitFor(() => expect(find('Try again')).toBeDefined())
  expect(find('Save')!.disabled).toBe(true)
  find('Try again')!.click()
  await vi.waitFor(() => expect(find('Save')!.disabled).toBe(false))
  expect(form.getFormData()).toMatchObject({ title: 'Rivers', unitId: '7b' })
})

test('a delivery is sent no sooner than its students are known', async () => {
  const form = await openDelivery(['nia'])
  const page = document.body.appendChild(document.createElement('div'))
  onTestFinished(() => form.destroy())
  await form.render(page)
  // A missing button gives undefined, which doesn't count as ready.
  const isReady = () => page.querySelector<HTMLButtonElement>('[type=submit]')?.disabled === false
  await vi.waitFor(() => expect(isReady()).toBe(true))
  const { promise: roster, resolve } = withResolvers()
  vi.spyOn(StudentGroupingService, 'getStudentAndGrouping').mockReturnValue(roster as never)
  // Loads the delivery's fields again, this time with a roster that is still on its way.
  form.loadEventTypeForm()
  await vi.waitFor(() => expect(isReady()).toBe(false))
  resolve({ students: [{ id: 'nia', firstName: 'Nia', lastName: 'Ode' }], groupings: [] })
  await vi.waitFor(() => expect(isReady()).toBe(true))
})
