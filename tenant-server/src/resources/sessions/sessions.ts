import { z } from 'zod'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import { COLLABORATION_ROOT, MESSAGE_KEYS } from '../../../contract/paths.ts'
import type { ColleagueSession, SessionRoster } from '../../../contract/sessions.ts'
import { Guesses } from '../../auth/Guesses.ts'
import { findUser } from '../../auth/users.ts'
import { id, line, typedCode } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { findClass } from '../classes/records.ts'
import { prepareBoard } from '../lessons/boards.ts'
import { requireLesson } from '../lessons/rights.ts'
import { findClaimable, toSectionInfo } from './classLists.ts'
import { knowDevice, leaveClosedPlaces, leaveDevice, readDevice } from './devices.ts'
import { findEarlierSessions, partSession } from './earlierSessions.ts'
import { findByCode, isNewcomer, joinSession, SESSION_CODE, welcome } from './joinSession.ts'
import { presentLesson } from './presentLesson.ts'
import {
  addressOf,
  findMember,
  findMembers,
  findPlaces,
  findRunning,
  findRunningOfTeacher,
  isInUse,
  toConnectedUser,
} from './records.ts'
import { removeMember } from './removeMember.ts'
import { requireMember, requirePresented } from './rights.ts'
import { findSessionStatus } from './sessionStatus.ts'
import { prepareSession, startSession } from './startSession.ts'
import { stopSession } from './stopSession.ts'
import { toSessionRecord } from './syncSession.ts'
import { discardLesson, keepLesson, prepareLesson } from './temporaryLessons.ts'
import { findColleagues, hasLearners, isTaughtOn, noteConnected, noteTaught } from './whoTeaches.ts'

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
    answer: (call) => {
      const [newest] = findRunningOfTeacher(call.db, call.user.id, call.now)
      return newest ? toSessionRecord(call, newest) : {}
    },
  },
  /** The record has no session token yet: it opens the channels of a session that has started. */
  'POST /session/create': {
    access: 'staff',
    body: { sectionId: line.optional() },
    answer: (call) => {
      const prepared = prepareSession(call, call.user.id, call.body.sectionId)
      const { sessionToken: _, ...record } = toSessionRecord(call, prepared)
      return record
    },
  },
  /** Only a teacher who was asked ends a session that is in use: a page that opens spares it, and goes on with it. */
  'POST /session/start': {
    access: 'staff',
    body: { sessionCode: line, spare: z.enum(['any', 'inUse']).optional() },
    answer: (call) => {
      const { db, now, user, body } = call
      const [running] = body.spare ? findRunningOfTeacher(db, user.id, now) : []
      const isSpared = running && (body.spare === 'any' || isInUse(call, running))
      if (isSpared) return toSessionRecord(call, running)
      const started = startSession(call, user.id, body.sessionCode)
      noteConnected(call, started, call.session.browser)
      return toSessionRecord(call, started)
    },
  },
  /** One that has ended already counts as stopped. A teacher who only changes the class leaves it to a colleague. */
  'POST /session/stop': {
    access: 'staff',
    body: { sessionToken: line, isChange: z.boolean().optional() },
    answer: (call) => {
      const { db, now, user, body } = call
      if (!findRunning(db, body.sessionToken, now)) return
      const session = requirePresented(call, user, body.sessionToken)
      stopSession(call, session, { isTaughtOn: body.isChange && isTaughtOn(call, session) })
    },
  },
  /** Another teacher's session that learners of the user's class are in; an empty record while there is none. */
  'POST /session/findColleague': {
    access: 'staff',
    answer: (call): ColleagueSession | Record<string, never> => {
      const [own] = findRunningOfTeacher(call.db, call.user.id, call.now)
      const session = own && findColleagues(call, own).find((one) => hasLearners(call, one))
      if (!session) return {}
      const teacherName = formatUserFullname(findUser(call.db, session.teacherId)!)
      return { ...toSessionRecord(call, session), teacherName }
    },
  },
  /** Ends a colleague's session with the class of the user's own, and takes its learners over. */
  'POST /session/takeOver': {
    access: 'staff',
    body: { sessionToken: line },
    answer: (call) => {
      const [own] = findRunningOfTeacher(call.db, call.user.id, call.now)
      const session = own && findColleagues(call, own).find(({ token }) => token === call.body.sessionToken)
      if (!session) return
      noteTaught(call, own.token, call.session.browser)
      stopSession(call, session, { isTaughtOn: true })
    },
  },
  'POST /classroom/session/present': {
    access: 'staff',
    body: { lessonId: id.optional() },
    answer: (call) => toSessionRecord(call, presentLesson(call, call.body.lessonId)),
  },
  /** A page is about to present the item: to the class that is named, or to nobody for `null`, unless one is in use. */
  'POST /classroom/session/prepareLesson': {
    access: 'LESSON_ACCESS',
    body: { id, classId: line.nullish() },
    answer: (call) => {
      const { db, now, user, session, body } = call
      const [running] = findRunningOfTeacher(db, user.id, now)
      const isOther = running && body.classId !== undefined && body.classId !== running.classId
      const isReplaced = isOther && !isInUse(call, running)
      if (isReplaced) presentLesson(call, undefined)
      const lessonId = prepareLesson(call, body.id, isReplaced ? undefined : running)
      if (body.classId && running?.classId === body.classId) noteTaught(call, running.token, session.browser)
      partSession(call, lessonId)
      prepareBoard(call, lessonId)
      return { lessonId }
    },
  },
  /** Of the classes before: their polls lie in the lesson. */
  'POST /classroom/session/findEarlier': {
    access: 'LESSON_ACCESS',
    body: { lessonId: id },
    answer: (call) => findEarlierSessions(call, requireLesson(call, call.body.lessonId, 'read').objectId),
  },
  'POST /classroom/session/keepLesson': {
    access: 'LESSON_ACCESS',
    body: { lessonId: id, name: line.optional() },
    answer: (call) => keepLesson(call, call.body.lessonId, call.body.name?.trim() || undefined),
  },
  'POST /classroom/session/discardLesson': {
    access: 'LESSON_ACCESS',
    body: { lessonId: id },
    answer: (call) => discardLesson(call, call.body.lessonId),
  },
  'POST /classroom/session/fetchRoster': {
    access: 'public',
    body: { sessionCode: typedCode },
    answer: async (call): Promise<SessionRoster> => {
      await Guesses.at(call, SESSION_CODE).waitForTurn()
      // Before anybody joins: the answer to that may be lost, and the place would be with a device that doesn't know it.
      knowDevice(call)
      const session = findByCode(call, call.body.sessionCode)
      const { token, code, classId, className } = session
      // Who opens the list has left the name that the device had: its owner may be choosing it at another tablet.
      if (classId) leaveClosedPlaces(call, token)
      const roster = { sessionCode: code, className, students: findClaimable(call.db, classId) }
      return call.user && isNewcomer(call, session, call.user) ? { ...roster, isNewcomer: true } : roster
    },
  },
  'POST /classroom/session/join': {
    access: 'public',
    body: {
      userName: line,
      sessionCode: typedCode,
      mode: line.optional(),
      deviceName: line.optional(),
      deviceType: line.optional(),
      sourceSystemUserId: line.optional(),
      isNewcomer: z.boolean().optional(),
    },
    answer: async (call) => {
      await Guesses.at(call, SESSION_CODE).waitForTurn()
      return joinSession(call, call.user, call.body)
    },
  },
  'POST /session/rejoin': {
    access: 'public',
    body: { userToken: line },
    answer: (call) => welcome(call, requireMember(call, call.body.userToken)),
  },
  /** The next child at a shared tablet gets nothing of this one's. */
  'POST /classroom/session/leave': {
    access: 'public',
    body: { userToken: line },
    answer: ({ db, headers, body }) => leaveDevice(db, readDevice(headers), body.userToken),
  },
  'POST /classroom/session/getSection': {
    access: 'staff',
    body: { sessionToken: line },
    answer: (call) => toSectionInfo(call.db, requirePresented(call, call.user, call.body.sessionToken)),
  },
  'POST /session/getusers': {
    access: 'staff',
    body: { sessionToken: line, evenAway: z.boolean().optional() },
    answer: (call) => {
      const { token } = requirePresented(call, call.user, call.body.sessionToken)
      const members = call.body.evenAway ? findPlaces(call.db, token, call.now) : findMembers(call, token)
      return { users: members.map((member) => toConnectedUser(call, member)) }
    },
  },
  /** A teacher removes somebody. Pages from before an update may only pass on that somebody `hasLeft`. */
  'POST /session/disconnect': {
    access: 'staff',
    body: { userToken: line, hasLeft: z.boolean().optional() },
    answer: (call) => {
      const { db, now, bus, user, body } = call
      const member = findMember(db, body.userToken, now)
      if (!member) return { isConnected: false }
      requirePresented(call, user, member.sessionToken)
      if (body.hasLeft) return { isConnected: bus.isAttended(addressOf(member)) }
      removeMember(call, member)
      return { isConnected: false }
    },
  },
  'POST /classroom/session/getUserSessionStatus': {
    access: 'public',
    body: { userToken: line },
    answer: (call) => findSessionStatus(call, requireMember(call, call.body.userToken)),
  },
})
