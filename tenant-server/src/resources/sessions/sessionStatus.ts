import type { UserSessionStatus } from '../../../contract/sessions.ts'
import { ACTIVITY_KINDS } from './activities.ts'
import { findRunning, type Member, type SessionCall } from './records.ts'
import { findLastCard } from './shownCards.ts'

/** What a member's page has to show now. A kept card would hide an activity in which they take part. */
export function findSessionStatus(call: SessionCall, member: Member): UserSessionStatus {
  const { db, now } = call
  const paused = findRunning(db, member.sessionToken, now)?.state === 'PAUSE'
  const idle: UserSessionStatus = { paused, userAssessmentStateDTO: {}, compressedPollData: '' }
  for (const kind of ACTIVITY_KINDS) {
    const running = kind.statusOf(call, member)
    const isThrough = () => kind.keeps?.(call, member) === false
    if (running) return { ...idle, ...running, ...(isThrough() && { lastCard: findLastCard(db, member, now) }) }
  }
  return { ...idle, lastCard: findLastCard(db, member, now) }
}
