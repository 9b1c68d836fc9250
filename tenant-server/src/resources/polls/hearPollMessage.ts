import { z } from 'zod'
import { isPacked } from '#foundation/collab/isPacked.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import { LONGEST_LEARNER_NAME, SESSION_MESSAGE_TYPES as TYPES } from '../../../contract/sessions.ts'
import type { Body, BusCall } from '../../bus/channels.ts'
import { unpackText } from '../../codec/unpackText.ts'
import { id, line } from '../../http/fields.ts'
import { parseBody } from '../../http/readBody.ts'
import { Refusal } from '../../http/refusal.ts'
import { findMember } from '../sessions/records.ts'
import { answerPoll } from './answerPoll.ts'
import { readSentAnswer } from './readSentAnswer.ts'
import { findPoll } from './records.ts'
import { noteSilence, stopPoll } from './runningPoll.ts'

/** Drawings come by a request of their own. */
export const LARGEST_MESSAGE = 256 * 1024

const SILENT_USERS = z.array(z.object({ userToken: id, userName: line })).max(500)

type Call = BusCall<'session'>
type Data = Record<string, unknown>

/** What presenters send to the school about a poll: the answers of handsets, who gave none, and the stop. */
export function hearPollMessage(call: Call, body: Body): void {
  const data = readData(body)
  if (!data) return
  if (body.type === TYPES.QUESTION_RESPONSE) {
    hearHandset(call, data)
    return
  }
  const poll = findPoll(call, String(data.id))
  if (poll?.sessionToken !== call.params.session) return
  if (body.type === TYPES.POLL_UNRESPONDED_USERS) noteSilence(call, poll, SILENT_USERS.safeParse(data.users).data ?? [])
  // A stop that comes late must not end the next poll.
  if (body.type === TYPES.POLL_STOP && poll.status !== 'STOPPED')
    stopPoll(call, { token: poll.sessionToken, trackerId: poll.trackerId })
}

/** Only a program that presents questions of its own is answered by learners directly. Those are of assessments. */
export function answersPresenter(data: Data | undefined): boolean {
  const holdsPoll = data?.response || data?.presenterVersion
  return !holdsPoll && data?.questionSetMode === CONSTANTS.QUESTION_SET_MODE.ASSESSMENT
}

/** A handset has only its device id, and the name that the presenter knows for it. Nobody hears of a refusal. */
function hearHandset(call: Call, data: Data): void {
  const { db, now, params } = call
  const userToken = id.safeParse(data.from).data
  if (!userToken || findMember(db, userToken, now)) return
  const name = typeof data.userName === 'string' && data.userName.trim().slice(0, LONGEST_LEARNER_NAME)
  const holder = { sessionToken: params.session, userToken, userName: name || userToken, studentId: null }
  try {
    answerPoll(call, holder, readSentAnswer(data))
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
  }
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
