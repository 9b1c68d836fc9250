import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { POLL_REFUSALS } from '../../../contract/polls.ts'
import { SESSION_REFUSALS } from '../../../contract/sessions.ts'
import type { User } from '../../auth/users.ts'
import { refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import { teachesClass } from '../classes/rights.ts'
import type { Entry, Reader } from '../drive/core/Entry.ts'
import { isPollPostedTo } from '../feed/rights.ts'
import type { FileReader } from '../files/grounds.ts'
import { mayReadLesson } from '../lessons/rights.ts'
import { findDeviceMembers } from '../sessions/devices.ts'
import { findRunning, isLearner, type Member } from '../sessions/records.ts'
import { requireMember } from '../sessions/rights.ts'
import { findOpenPoll, findPoll, type PollRow } from './records.ts'

/** The teacher who asked may, and so may those of the class. */
export function mayReadPoll(db: Store, user: User | null, { teacherId, classId }: PollRow): boolean {
  return user !== null && (user.id === teacherId || teachesClass(db, user.id, classId))
}

/** Once it is over, the readers of its post see the answers, but not whose they are. */
export function maySeeResults(reader: Reader, poll: PollRow): boolean {
  return poll.status === 'STOPPED' && isPollPostedTo(reader, poll.id)
}

/** Whoever may present its lesson has the question on a card of it, but none of the answers of others' classes. */
export function mayReuseQuestion(reader: Reader, { lessonId }: PollRow): boolean {
  return Boolean(reader.user?.permissions.includes('LESSON_ACCESS') && mayReadLesson(reader, lessonId ?? undefined))
}

/** A poll for one of its teachers. Nobody else learns whether it exists. */
export function requirePoll(call: { db: Store; now: number; user: User }, pollId: string | undefined): PollRow {
  const poll = findPoll(call, pollId ?? '')
  if (!poll || !mayReadPoll(call.db, call.user, poll)) throw refusal(403, MESSAGE_KEYS.accessDenied)
  return poll
}

/** A poll with the learner whom it asks: the one that the page names, as a tab beside it may have another. */
export function requireAsked(
  reader: FileReader,
  pollId: string,
  userToken?: string,
): { poll: PollRow; learner: Member } {
  const learners = userToken ? [requireMember(reader, userToken)] : requireLearners(reader)
  const poll = findPoll(reader, pollId)
  const learner = learners.find((one) => isLearner(one) && one.sessionToken === poll?.sessionToken)
  if (!poll || !learner) throw refusal(403, MESSAGE_KEYS.accessDenied)
  return { poll, learner }
}

/** The same for the poll that runs now. */
export function requireAskedNow(reader: FileReader): { poll: PollRow; learner: Member } {
  for (const learner of requireLearners(reader)) {
    const poll = findOpenPoll(reader, findRunning(reader.db, learner.sessionToken, reader.now)?.trackerId)
    if (poll) return { poll, learner }
  }
  throw refusal(409, POLL_REFUSALS.stopped)
}

function requireLearners(reader: FileReader): Member[] {
  const learners = findDeviceMembers(reader)
  if (learners.length === 0) throw refusal(403, SESSION_REFUSALS.notActive)
  return learners
}

/** The drive's grant for those who look at a poll's results, with the activities on its card. */
export function askedInPoll(reader: Reader, { objectId }: Entry) {
  const { db, user } = reader
  const polls = db.values<string>('SELECT poll_id FROM poll_activity WHERE activity_id = ?', objectId)
  return (
    polls.some((id) => {
      const poll = findPoll(reader, id)!
      return mayReadPoll(db, user, poll) || maySeeResults(reader, poll)
    }) && {}
  )
}

/** A poll's pictures are its teachers'. Learners get those of the running poll's card, and their own. */
export function mayOpenPollFile(reader: FileReader, fileId: string): boolean {
  const { db, user } = reader
  const uses = db.all<{ pollId: string; sender: string | null }>(
    'SELECT poll_id AS pollId, member AS sender FROM poll_file WHERE file_id = ?',
    fileId,
  )
  return uses.some(({ pollId, sender }) => {
    const poll = findPoll(reader, pollId)!
    if (mayReadPoll(db, user, poll) || maySeeResults(reader, poll)) return true
    return findDeviceMembers(reader).some(({ sessionToken, userToken }) => {
      if (sessionToken !== poll.sessionToken) return false
      return sender ? sender === userToken : poll.status !== 'STOPPED'
    })
  })
}
