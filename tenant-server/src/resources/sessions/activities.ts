import type { UserSessionStatus } from '../../../contract/sessions.ts'
import {
  describeDelivery,
  findDeliveryStatus,
  followSessionPause,
  hasBegunTest,
  isBeingTested,
  stopSessionDelivery,
} from '../assessmentEngine/runningDelivery.ts'
import { describePoll, findPollStatus, hasAnsweredPoll, pausePoll, stopPoll } from '../polls/runningPoll.ts'
import { type Member, noteUse, type SessionCall, type SessionRow } from './records.ts'
import { dropCards } from './shownCards.ts'

/** Something that runs in a session and takes the learners' screens. Only one runs at a time. */
export interface ActivityKind {
  /** What a member has to know of the running one; nothing while none runs. */
  statusOf(call: SessionCall, member: Member): Partial<UserSessionStatus> | undefined
  /** What the running one adds to the session's record. */
  describe?(call: SessionCall, session: SessionRow): object | undefined
  /** Notes that presenters have paused or resumed the session. */
  pause?(call: SessionCall, session: SessionRow, isPaused: boolean): void
  /** Whether the member still works at the running one, which also goes on without its teacher. */
  keeps?(call: SessionCall, member: Member): boolean
  /** Whether the member has answered the running one, or begun it. */
  hasWorkOf?(call: SessionCall, member: Member): boolean
  /** Stops the running one, if there is one, and tells the session. */
  stop(call: SessionCall, session: SessionRow): void
}

/** Polls stand before assessments. */
export const ACTIVITY_KINDS: ActivityKind[] = [
  {
    statusOf: findPollStatus,
    describe: describePoll,
    pause: pausePoll,
    hasWorkOf: hasAnsweredPoll,
    stop: stopPoll,
  },
  {
    statusOf: findDeliveryStatus,
    describe: describeDelivery,
    pause: followSessionPause,
    keeps: isBeingTested,
    hasWorkOf: hasBegunTest,
    stop: stopSessionDelivery,
  },
]

/** Makes room for an activity that starts: no other goes on, and no earlier card comes back after it. */
export function beginActivity(call: SessionCall, session: SessionRow): void {
  stopActivities(call, session)
  dropCards(call.db, session.token)
  noteUse(call.db, session.token)
}

export function stopActivities(call: SessionCall, session: SessionRow): void {
  for (const kind of ACTIVITY_KINDS) kind.stop(call, session)
}

export function pauseActivities(call: SessionCall, session: SessionRow, isPaused: boolean): void {
  for (const kind of ACTIVITY_KINDS) kind.pause?.(call, session, isPaused)
}
