import type { Clock } from '../../../contract/assessmentEngine.ts'
import type { Sitting } from './records.ts'

export const MINUTE = 60_000
/** For so long after the end, answers that were on their way are still taken. */
const GRACE = 30_000

type Timed = Pick<Sitting, 'delivery' | 'turnedInAt'> & Partial<Pick<Sitting, 'student'>>

/** A live delivery has one clock, which a pause halts. In any other, each student's runs from their own start. */
function deadlineOf({ delivery, student }: Timed, now: number): number | null {
  const { kind, settings, deadline, pausedAt } = delivery
  if (!settings.allottedTime) return null
  if (kind !== 'LIVE') return (student?.startedAt ?? now) + settings.allottedTime * MINUTE
  return deadline! + (now - (pausedAt ?? now))
}

/** When it ends, or has ended. */
function endOf(timed: Timed, now: number): number {
  return Math.min(timed.delivery.endedAt ?? Infinity, timed.turnedInAt ?? Infinity, deadlineOf(timed, now) ?? Infinity)
}

export function readClock(timed: Timed, now: number): Clock {
  const deadline = deadlineOf(timed, now)
  const remainingTime = deadline === null ? null : Math.max(0, Math.ceil((deadline - now) / 1000))
  return { remainingTime, isOver: endOf(timed, now) <= now }
}

export function takesAnswers(timed: Timed, now: number): boolean {
  return now <= endOf(timed, now) + GRACE
}
