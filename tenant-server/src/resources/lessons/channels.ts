/*
 * Takes in what the editors of a lesson send, checks it and passes it on to those who hear that
 * lesson. A body is read in order, then receive checks its shape and take checks the sender's
 * right to the lesson. From there a join is welcomed, presence goes into the room's state and is
 * published, and any other message becomes a change to the lesson unless its uid was applied
 * before. What is thrown on the way is answered as an error with the same uid.
 */
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import { CollabStateHelper } from '#lesson/editing/CollabStateHelper.ts'
import { UnsafePath } from '#lesson/model/applyChanges.ts'
import { findCardById } from '#lesson/model/findCardById.ts'
import { LESSON_REFUSAL, LONGEST_OF_STUDENT } from '#lesson/model/messages/findRefusal.ts'
import {
  isPresenceType,
  LESSON_MESSAGE_TYPE,
  LESSON_SERVER,
  type LessonMessage,
  type PresenceMessage,
} from '#lesson/model/messages/LessonMessage.ts'
import type { SentFromBoard } from '../../../contract/lessons.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { renewSession } from '../../auth/sessions.ts'
import { type Body, type BusCall, channels } from '../../bus/channels.ts'
import { relayedBody } from '../../bus/relayedBody.ts'
import { TOO_MUCH_SENT } from '../../http/DailyAllowance.ts'
import { Refusal, refusal } from '../../http/refusal.ts'
import { isOutOfRoom } from '../../store/isOutOfRoom.ts'
import { takesLastWordsIn } from '../assignments/rights.ts'
import type { Entry } from '../drive/core/Entry.ts'
import { changeFromBoard, dropEndedBoards } from './boards.ts'
import { changeLesson, type Editor, type Origin } from './changeLesson.ts'
import { enterRoom, findRoom, freeOfIdle, leaveRoom, lessonAddress, welcome } from './presence.ts'
import { readInOrder } from './readInOrder.ts'
import { readLesson } from './records.ts'
import { findLessonEntry, mayEditLesson } from './rights.ts'
import { hasShape } from './shapes.ts'
import { findAppliedMessage } from './written.ts'

/** Where the editors of one lesson hear of each other's changes. They send them to the server, which passes them on. */
export const lessonChannels = channels({
  [LESSON_SERVER]: {
    send: ({ who }, body) => !!who.user && isPlainObject(body),
    receive: (call, body) => readInOrder(call, body, (data) => receive(call, body, data)),
  },
  'lesson.:lesson': {
    hear: (call) => !!findEditedEntry(call, call.params.lesson),
    arrive: (call) => enterRoom(call, call.params.lesson),
    depart(call) {
      leaveRoom(call, call.params.lesson)
      if (call.who.user) dropEndedBoards(call, call.who.user.id)
    },
  },
})

function receive(call: BusCall, body: Body, data: Body): void {
  const { type, _uid, signature } = body
  try {
    // The uid must be a string of at most 100 characters, since applied changes are looked up by
    // it. Data that is absent could not be read and is reported as too large; data of the wrong
    // shape, as not saved.
    if (typeof _uid !== 'string' || _uid.length > 100 || !hasShape(type, data))
      throw refusal(400, data ? LESSON_REFUSAL.NOT_SAVED : LESSON_REFUSAL.TOO_LARGE)
    const seen = Number.isInteger(body.seen) ? body.seen : undefined
    take(call, { type, data }, readOrigin(call, body), { seen, from: readBoard(body) })
  } catch (error) {
    const key = isOutOfRoom(error) ? MESSAGE_KEYS.noRoom : undefined
    const errorMsg = key ?? describeRefusal(error instanceof Refusal ? error.keys[0] : undefined)
    // Data that can't be read names no lesson; the page knows its own message by the uid.
    const addresses = data?.lessonId
      ? [lessonAddress(data.lessonId)]
      : call.heard.filter((one) => one.startsWith('lesson.'))
    for (const address of addresses) call.answer(address, { type, _uid, signature, isError: true, errorMsg })
    if (!(error instanceof Refusal || error instanceof UnsafePath)) throw error
  }
}

function describeRefusal(key: string | undefined): string {
  // One text alone may be too long to be cleaned. Its writer's page keeps what is refused as too large.
  if (key === 'error.request.too.large') return LESSON_REFUSAL.TOO_LARGE
  // Passes on the daily allowance's key and keys that begin with 'lesson.'. Any other, such as
  // 'error.invalid.request', or none at all, turns into NOT_SAVED.
  return key === TOO_MUCH_SENT || key?.startsWith('lesson.') ? key : LESSON_REFUSAL.NOT_SAVED
}

function take(
  call: BusCall,
  message: { type: string; data: Body },
  origin: Origin,
  { seen, from }: { seen?: number; from?: SentFromBoard },
): void {
  const { db, now, bus, who, sessionIdle } = call
  const { lessonId } = message.data
  const entry = findEditedEntry(call, lessonId)
  // The right is looked up for each message, as it may have ended since the page began to hear the
  // lesson. A refusal here comes before renewSession, so it doesn't prolong the session.
  if (!entry || !who.user || !who.sessionId) throw refusal(403, LESSON_REFUSAL.ACCESS_DENIED)
  const editor: Editor = { db, now, bus, user: who.user, session: { id: who.sessionId }, newId: generateHouseId }
  renewSession(db, who.sessionId, now, sessionIdle)

  if (message.type === LESSON_MESSAGE_TYPE.LESSON_JOIN) welcome(call, lessonId)
  else if (isPresenceType(message.type)) takePresence(call, lessonId, message as PresenceMessage, origin)
  else {
    // A page may send a message again when it missed the answer. A uid already applied isn't
    // applied twice: the answer brings the stored revision, marked as repeated. A revision of 0
    // would count as applied too.
    const revision = findAppliedMessage(editor, lessonId, origin._uid)
    if (revision === undefined) {
      if (who.user.type === 'STUDENT' && JSON.stringify(message.data).length > LONGEST_OF_STUDENT)
        throw refusal(409, LESSON_REFUSAL.TOO_LARGE)
      if (from) changeFromBoard(editor, entry, message as LessonMessage, from, origin, seen)
      else changeLesson(editor, entry, [message as LessonMessage], origin, seen)
    } else call.answer(lessonAddress(lessonId), { ...origin, ...message, uncompressed: true, revision, repeated: true })
  }
}

function readBoard({ board, played }: Body): SentFromBoard | undefined {
  // A name of 1 to 100 letters, digits, underscores, dots or hyphens counts as a board. With any
  // other, such as 'a b' with its space, the message isn't refused but taken as an ordinary
  // change.
  return typeof board === 'string' && /^[\w.-]{1,100}$/.test(board) ? { board, played: played === true } : undefined
}

/** The server has the last word on who was first. */
function takePresence(call: BusCall, lessonId: string, { type, data }: PresenceMessage, origin: Origin): void {
  const { db, bus, who } = call
  const room = findRoom(bus, lessonId)
  // Whoever selects a card that has been deleted meanwhile is told that it is gone. Letting go of
  // it, with selected false, must still work.
  const isGone = 'id' in data && data.selected !== false && !findCardById(readLesson(db, lessonId), data.id)
  const own = room?.connections.get(who)
  if (!room || !own || isGone) throw refusal(409, LESSON_REFUSAL.GONE)
  freeOfIdle(call, lessonId)
  // A token for a class session is its owner's secret.
  const message = { type, data: { ...data, userToken: undefined } } as PresenceMessage
  // Checked against the state of the whole room, then applied both to the sender's own state and
  // to the room's. The two must change together, and no await may come between check and change,
  // or two pages could both be first.
  const key = CollabStateHelper.findRefusal(room.state, message, who.sessionId!)
  if (key) throw refusal(409, key)
  room.connections.set(who, CollabStateHelper.apply(own, message, who.sessionId!))
  room.state = CollabStateHelper.apply(room.state, message, who.sessionId!)
  bus.publish(lessonAddress(lessonId), { ...origin, ...message, uncompressed: true })
}

/**
 * Hearing a lesson and sending to it both ask here, so the two rights stay the same. An entry of
 * another object counts as none.
 */
function findEditedEntry({ db, now, who }: BusCall, lessonId: string): Entry | undefined {
  const entry = findLessonEntry(db, lessonId)
  if (entry?.objectId !== lessonId) return undefined
  const reader = { db, now, user: who.user ?? null }
  return mayEditLesson(reader, entry) || takesLastWordsIn(reader, entry) ? entry : undefined
}

/** Who sent it, as the server knows. Nothing else of an envelope is passed on: pages believe what the server adds. */
function readOrigin({ who, now }: BusCall, { _uid, signature, version, sourceSystem }: Body): Origin {
  const envelope = {
    _uid,
    signature,
    version,
    sourceSystem,
    from: { id: who.user?.id },
    collaborationToken: who.sessionId,
  }
  return relayedBody(envelope, who, now)
}
