import { COLLABORATION_ROOT, MESSAGE_KEYS } from '../../../contract/paths.ts'
import type { User } from '../../auth/users.ts'
import { line } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import { type Call, resource } from '../../http/resource.ts'
import { findClass } from '../classes/records.ts'
import { joinSession, toJoinResult } from './joinSession.ts'
import {
  findMember,
  findMembers,
  findRunning,
  findRunningOfTeacher,
  type Member,
  setPresence,
  teaches,
  toSessionRecord,
} from './records.ts'
import { findLastCard } from './shownCards.ts'
import { disconnectMessage, prepareSession, startSession, stopSession } from './startSession.ts'

/** Live class sessions: a teacher starts one, and everybody joins it by its code. */
export const sessions = resource({
  'POST /session/getcollabserverurl': {
    access: 'signed-in',
    answer: ({ origin }) => ({ url: `${origin}${COLLABORATION_ROOT}` }),
  },
  'POST /session/getcode': {
    access: 'staff',
    body: { sectionId: line },
    answer: ({ db, user, body }) => {
      const section = findClass(db, user.id, body.sectionId)
      if (!section) throw refusal(403, MESSAGE_KEYS.accessDenied)
      return { sessionCode: section.classCode }
    },
  },
  /** An empty record tells that none is running. */
  'POST /session/getUserSessionToken': {
    access: 'staff',
    answer: ({ db, user, now }) => {
      const [newest] = findRunningOfTeacher(db, user.id, now)
      return newest ? toSessionRecord(newest) : {}
    },
  },
  /** The record has no session token yet: it opens the channels of a session that has started. */
  'POST /session/create': {
    access: 'staff',
    body: { sectionId: line.optional() },
    answer: (call) => {
      const { sessionToken: _, ...record } = toSessionRecord(prepareSession(call, call.user.id, call.body.sectionId))
      return record
    },
  },
  'POST /session/start': {
    access: 'staff',
    body: { sessionCode: line },
    answer: (call) => toSessionRecord(startSession(call, call.user.id, call.body.sessionCode)),
  },
  /** One that has ended already counts as stopped. */
  'POST /session/stop': {
    access: 'staff',
    body: { sessionToken: line },
    answer: (call) => {
      const session = findRunning(call.db, call.body.sessionToken, call.now)
      if (!session) return
      if (!teaches(call.db, call.user.id, session)) throw refusal(403, MESSAGE_KEYS.accessDenied)
      stopSession(call, session)
    },
  },
  'POST /session/rejoin': {
    access: 'public',
    body: { userToken: line },
    answer: (call) => {
      const member = checkMember(call, call.user, call.body.userToken)
      setPresence(call.db, member.userToken, 'here')
      return toJoinResult(call.db, member, call.now)
    },
  },
  'POST /classroom/session/join': {
    access: 'public',
    body: {
      userName: line,
      sessionCode: line,
      mode: line.optional(),
      deviceName: line.optional(),
      deviceType: line.optional(),
      sourceSystemUserId: line.optional(),
    },
    answer: (call) => joinSession(call, call.user, call.body),
  },
  'POST /session/getusers': {
    access: 'staff',
    body: { sessionToken: line },
    answer: (call) => {
      const { sessionToken } = call.body
      checkPresenter(call, call.user, sessionToken)
      return { users: findMembers(call.db, sessionToken, call.now).map(toConnectedUser) }
    },
  },
  /** Removes whoever is still there; one who has lost the connection may come back. */
  'POST /session/disconnect': {
    access: 'staff',
    body: { userToken: line },
    answer: (call) => {
      const { db, now, bus, user, body } = call
      const member = findMember(db, body.userToken, now)
      if (!member) return
      const { sessionToken, userToken } = member
      checkPresenter(call, user, sessionToken)
      const address = `${sessionToken}.user.${userToken}`
      const isHere = bus.isHeard(address)
      if (isHere) bus.publish(address, disconnectMessage(sessionToken, now))
      setPresence(db, userToken, isHere ? 'removed' : 'away')
      bus.review()
    },
  },
  /** What a page that joins later has missed. Neither an assessment nor a poll can run yet. */
  'POST /classroom/session/getUserSessionStatus': {
    access: 'public',
    body: { userToken: line },
    answer: (call) => {
      const member = checkMember(call, call.user, call.body.userToken)
      const lastCard = findLastCard(call.db, member, call.now)
      return { userAssessmentStateDTO: {}, compressedPollData: '', lastCard }
    },
  },
})

/** A user token proves a learner; a presenter also has to be signed in. */
function checkMember({ db, now }: Call, user: User | null, userToken: string): Member {
  const member = findMember(db, userToken, now)
  const isProven = member && (member.mode === 'learner' || member.accountId === user?.id)
  if (!isProven) throw refusal(403, 'error.sessionCode.notActive')
  return member
}

function checkPresenter({ db, now }: Call, user: User, sessionToken: string): void {
  const session = findRunning(db, sessionToken, now)
  if (!session || !teaches(db, user.id, session)) throw refusal(403, MESSAGE_KEYS.accessDenied)
}

function toConnectedUser({ userToken, userName, mode, deviceName, deviceType, accountId, studentId }: Member) {
  return { userToken, userName, mode, deviceName, deviceType, userId: accountId, sourceSystemUserId: studentId }
}
