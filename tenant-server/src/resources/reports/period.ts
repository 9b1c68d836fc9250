import { z } from 'zod'

/** From its first millisecond until just before `until`. */
export interface Period {
  from: number
  until: number
}

const LATEST = Date.UTC(5000, 0)

/** Milliseconds since 1970. */
export const time = z.number().int().min(0).max(LATEST)

/** "2027-03-2123:00:00", in UTC. */
export const dateText = z
  .string()
  .regex(/^\d{4}-\d\d-\d{4}:\d\d:\d\d$/)
  .transform((text) => Date.parse(`${text.slice(0, 10)}T${text.slice(10)}Z`))
  .pipe(time)

/** A range includes its start and the whole second of its end. */
export function toPeriod(start: number, end: number): Period {
  return { from: start, until: end - (end % 1000) + 1000 }
}

/** The part of it that has come. */
export function soFar({ from, until }: Period, now: number): Period {
  return { from, until: Math.min(until, now + 1) }
}
