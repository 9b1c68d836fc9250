import { MOST_REPEATS, WEEKDAYS } from '../../../contract/planner.ts'
import { FREQUENCIES, partsOf, RRULE_STRING, readRecurrence } from '../../../contract/recurrence.ts'

const upTo = (most: number) => (text: string) => /^[1-9]\d{0,2}$/.test(text) && Number(text) <= most

/** What the form can write. Other parts, and days that never come, can hold a page for seconds. */
const PARTS = new Map<string, (value: string, frequency?: string) => boolean>([
  ['FREQ', (value) => FREQUENCIES.some((one) => one === value)],
  ['INTERVAL', upTo(MOST_REPEATS)],
  ['COUNT', upTo(MOST_REPEATS)],
  ['BYDAY', (value, frequency) => frequency === 'WEEKLY' && areWeekdays(value.split(','))],
  ['BYMONTHDAY', (value, frequency) => frequency === 'MONTHLY' && upTo(31)(value)],
  ['UNTIL', isMoment],
])

/** Whether a text is a recurrence rule that pages may be given. */
export function isSoundRule(rule: string): boolean {
  const pairs = partsOf(rule)
  const parts = Object.fromEntries(pairs)
  return (
    rule.startsWith(`${RRULE_STRING}FREQ=`) &&
    Object.keys(parts).length === pairs.length &&
    !(parts.COUNT && parts.UNTIL) &&
    pairs.every(([name = '', value = '', ...rest]) => rest.length === 0 && PARTS.get(name)?.(value, parts.FREQ))
  )
}

/** Whether the rule names the weekday, or the day of the month, of a time on the wall clock. */
export function namesDay(rule: string, wall: number): boolean {
  const { weekdays = [], monthDay } = readRecurrence(rule)
  const date = new Date(wall)
  return weekdays.includes(WEEKDAYS[date.getUTCDay()]!) || monthDay === date.getUTCDate()
}

function areWeekdays(days: string[]): boolean {
  return WEEKDAYS.filter((day) => days.includes(day)).length === days.length
}

function isMoment(text: string): boolean {
  const form = /^([2-9]\d{3})(\d\d)(\d\d)T(\d\d)(\d\d)(\d\d)Z$/
  return form.test(text) && !Number.isNaN(Date.parse(text.replace(form, '$1-$2-$3T$4:$5:$6Z')))
}
