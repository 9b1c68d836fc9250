// @vitest-environment jsdom
import { beforeAll, expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { dayjs } from '#foundation/utils/dates.ts'
import { root } from '#strings/root.ts'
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
