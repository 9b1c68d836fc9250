import { ON_ITS_WAY } from '../sessions/records.ts'
import type { SentAnswer } from './readSentAnswer.ts'
import type { Giving, PollRow } from './records.ts'

/**
 * A page hears of a poll's end only after it counts here, and what was written until then takes its time to come, too.
 * This is also enough for a slow network.
 */
const END_HEARD = 10_000

type Sent = Pick<SentAnswer, 'waited' | 'written' | 'isDraft' | 'isOffline'>

/** When the school comes back after a breakdown, the teacher's stop may arrive before the answers. */
export function wasInTime({ stopTime }: Pick<PollRow, 'stopTime'>, now: number, sent: Sent): boolean {
  const { waited = 0, written = waited } = sent
  const allowance = sent.written === undefined || sent.isOffline ? 0 : END_HEARD
  return stopTime !== null && now - written < stopTime + allowance && now < stopTime + ON_ITS_WAY
}

/** What was written in time, but submitted only once the end was long known, is worth as much as what never was. */
export function whenGiven(poll: Pick<PollRow, 'startTime' | 'stopTime'>, now: number, sent: Sent): Giving {
  const { waited = 0, written = waited } = sent
  const isDraft = sent.isDraft || (poll.stopTime !== null && now - waited >= poll.stopTime + END_HEARD)
  return { isDraft, givenTime: now - (isDraft ? written : waited) - poll.startTime }
}

/** Whether an answer from one device leaves in place what the same student has given last on another. */
export function isOvertaken(answer: Giving, last: Giving): boolean {
  return answer.isDraft === last.isDraft ? answer.givenTime < last.givenTime : answer.isDraft
}
