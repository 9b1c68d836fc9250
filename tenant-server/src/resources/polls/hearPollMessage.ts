import { z } from 'zod'
import { isPacked } from '#foundation/collab/isPacked.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { POLL_REFUSALS, type ResponseReceipt } from '../../../contract/polls.ts'
import { LONGEST_LEARNER_NAME, SESSION_MESSAGE_TYPES as TYPES } from '../../../contract/sessions.ts'
import type { Body, BusCall } from '../../bus/channels.ts'
import { unpackText } from '../../codec/unpackText.ts'
import { id, line } from '../../http/fields.ts'
import { parseBody } from '../../http/readBody.ts'
import { Refusal } from '../../http/refusal.ts'
import { isOutOfRoom } from '../../store/isOutOfRoom.ts'
import { isPresenter, membersOf } from '../sessions/channels.ts'
import { addressOf, findMember, isLearner, type Member } from '../sessions/records.ts'
import { tell } from '../sessions/syncSession.ts'
import { answerPoll } from './answerPoll.ts'
import { readSentAnswer } from './readSentAnswer.ts'
import { findPoll } from './records.ts'
import { noteSilence, stopPoll } from './runningPoll.ts'

/** Drawings come by a request of their own. */
export const LARGEST_MESSAGE = 256 * 1024

const SILENT_USERS = z.array(z.object({ userToken: id, userName: line })).max(500)

type Call = BusCall<'session'>
type Data = Record<string, unknown>

/** What members send to the school about a poll: learners their answers, presenters those of handsets, and the stop. */
export function hearPollMessage(call: Call, body: Body): void {
  const data = readData(body)
  if (!data) return
  if (body.type === TYPES.QUESTION_RESPONSE) hearAnswer(call, data)
  else if (isPresenter(call)) hearPresenter(call, body.type, data)
}

/** Only a program that presents questions of its own is answered by learners directly. Those are of assessments. */
export function answersPresenter(data: Data | undefined): boolean {
  const holdsPoll = data?.response || data?.presenterVersion
  return !holdsPoll && data?.questionSetMode === CONSTANTS.QUESTION_SET_MODE.ASSESSMENT
}

function hearPresenter(call: Call, type: unknown, data: Data): void {
  const poll = findPoll(call, String(data.id))
  if (poll?.sessionToken !== call.params.session) return
  if (type === TYPES.POLL_UNRESPONDED_USERS) noteSilence(call, poll, SILENT_USERS.safeParse(data.users).data ?? [])
  // A stop that comes late must not end the next poll.
  if (type === TYPES.POLL_STOP && poll.status !== 'STOPPED')
    stopPoll(call, { token: poll.sessionToken, trackerId: poll.trackerId })
}

function hearAnswer(call: Call, data: Data): void {
  const learners = membersOf(call).filter(isLearner)
  const named = learners.find(({ userToken }) => userToken === data.from)
  const learner = named ?? (isPresenter(call) ? undefined : learners[0])
  const sender = learner ?? readHandset(call, data)
  const confirm = (member: Member, receipt: ResponseReceipt) =>
    tell(call, addressOf(member), TYPES.POLL_RESPONSE_SAVED, receipt)
  try {
    const storedId = sender && answerPoll(call, sender, readSentAnswer(data))
    if (learner && storedId) confirm(learner, { id: storedId })
  } catch (error) {
    const refusal = findRefusal(error)
    if (learner && refusal) confirm(learner, { id: String(data.id), refusal })
    if (!(error instanceof Refusal)) throw error
  }
}

function findRefusal(error: unknown): string | undefined {
  if (error instanceof Refusal) return error.keys[0] ?? POLL_REFUSALS.invalidAnswer
  return isOutOfRoom(error) ? MESSAGE_KEYS.noRoom : undefined
}

/** A handset has only its device id, and the name that the presenter knows for it. */
function readHandset({ db, now, params }: Call, { from, userName }: Data) {
  const deviceId = id.safeParse(from).data
  if (!deviceId || findMember(db, deviceId, now)) return undefined
  const name = typeof userName === 'string' && userName.trim().slice(0, LONGEST_LEARNER_NAME)
  return { sessionToken: params.session, userToken: deviceId, userName: name || deviceId, studentId: null }
}

/** Nothing for a message that is broken or far too large. */
export function readData(body: Body, limit = LARGEST_MESSAGE): Data | undefined {
  try {
    const data = isPacked(body) ? parseBody(unpackText(body.data, limit)) : body.data
    return isPlainObject(data) ? data : undefined
  } catch {
    return undefined
  }
}
