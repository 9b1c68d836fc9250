import { fromAbsolute, toCalendarDateTime } from '@internationalized/date'

export const DAY = 24 * 60 * 60_000

/** A day without a time, as all-day events have it. */
export const isDay = (text: string): boolean => !text.includes('T')

/** What the clocks of a zone show at a moment or day, as if that were UTC. There every day has 24 hours. */
export function toWallClock(text: string, timeZone: string): number {
  const time = Date.parse(text)
  return isDay(text) ? time : toCalendarDateTime(fromAbsolute(time, timeZone)).toDate('UTC').getTime()
}

/** The way back. */
export function fromWallClock(wall: number, timeZone: string, isAllDay = false): string {
  if (isAllDay) return new Date(wall).toISOString().slice(0, 10)
  return toCalendarDateTime(fromAbsolute(wall, 'UTC')).toDate(timeZone).toISOString()
}
