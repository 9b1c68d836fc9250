import type { Weekday } from './planner.ts'

export const RRULE_STRING = 'RRULE:'
export const FREQUENCIES = ['DAILY', 'WEEKLY', 'MONTHLY'] as const

/** How a series repeats. It is stored as iCalendar writes it: "RRULE:FREQ=WEEKLY;INTERVAL=2;BYDAY=MO,WE;COUNT=5". */
export interface Recurrence {
  frequency: (typeof FREQUENCIES)[number]
  interval: number
  weekdays?: readonly Weekday[]
  monthDay?: number
  count?: number
  /** The last moment at which one may begin, in ISO 8601. */
  until?: string
}

export function writeRecurrence(recurrence: Recurrence): string {
  const { frequency, interval, weekdays = [], monthDay, count, until } = recurrence
  const parts = {
    FREQ: frequency,
    INTERVAL: interval,
    BYDAY: weekdays.join(','),
    BYMONTHDAY: monthDay,
    COUNT: count,
    UNTIL: until?.replace(/[-:]|\.\d+/g, ''),
  }
  const written = Object.entries(parts).filter(([, value]) => value)
  return `${RRULE_STRING}${written.map((part) => part.join('=')).join(';')}`
}

/** Reads a rule that the school has stored, with or without its prefix. */
export function readRecurrence(rule: string): Recurrence {
  const parts: Record<string, string | undefined> = Object.fromEntries(partsOf(rule))
  const { FREQ, INTERVAL = 1, BYDAY, BYMONTHDAY, COUNT, UNTIL } = parts
  return {
    frequency: FREQ as Recurrence['frequency'],
    interval: Number(INTERVAL),
    weekdays: BYDAY?.split(',') as Weekday[] | undefined,
    monthDay: BYMONTHDAY ? Number(BYMONTHDAY) : undefined,
    count: COUNT ? Number(COUNT) : undefined,
    until: UNTIL?.replace(/^(\d{4})(\d\d)(\d\dT\d\d)(\d\d)/, '$1-$2-$3:$4:'),
  }
}

export const partsOf = (rule: string): string[][] =>
  rule
    .slice(rule.indexOf(':') + 1)
    .split(';')
    .map((part) => part.split('='))
