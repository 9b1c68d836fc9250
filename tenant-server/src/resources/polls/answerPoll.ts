import { cutTowers } from '#foundation/richText/cutTowers.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { getCardSize } from '#lesson/model/cardSizes.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { numberOf } from '#presenter/polls/service/PollRecord.ts'
import { kindOf, POLL_KINDS } from '#presenter/polls/service/pollKinds.ts'
import { LONGEST_POLL_ANSWER, POLL_REFUSALS, PRESENTER_VERSION } from '../../../contract/polls.ts'
import { SESSION_MESSAGE_TYPES } from '../../../contract/sessions.ts'
import { refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import { hasRoomFor } from '../sessions/hasRoomFor.ts'
import { MOST_GUESTS } from '../sessions/limitGuests.ts'
import { EVEN_OVER, isLateGuest, type Member, type SessionCall } from '../sessions/records.ts'
import { tell } from '../sessions/syncSession.ts'
import { leaveOutGiven } from './givenPictures.ts'
import type { SentAnswer } from './readSentAnswer.ts'
import {
  countAtDevice,
  countWords,
  emptyReplaced,
  findLatestResponse,
  findPoll,
  findResponders,
  findResponse,
  insertResponse,
  type PollAnswer,
  type PollRow,
  readCardText,
  weighAnswers,
} from './records.ts'
import { toStoredDrawing } from './shownCard.ts'
import { toResponse } from './toWire.ts'
import { isOvertaken, wasInTime, whenGiven } from './whenGiven.ts'

/** Bytes of answers and photos. Pages read long drawings one by one, so only the disk bounds them. */
const ROOM = { shared: 400_000_000, own: 6_000_000, whole: 1_000_000_000 }
/** Answers of one member, each change of mind being one. */
const MOST_ANSWERS = 200
/** A guest who joins again and again is somebody new each time. In a poll of so many answers everybody has only a few. */
const FLOODED = { from: 600, answers: 20 }
/** Answers that a board has room for: different words, or one of each student. */
const BOARD_ROOM = 600
/** Names at one device that a full board still takes. A hundred devices of a script would bring it thousands. */
const FEW_GUESTS = 5
/**
 * How many different words may come from one device. Whoever has given as many as are left leaves these to others, who have a
 * few in any case, or one of many names at a device. More than usual from one device make room on the board for the others.
 */
const WORDS = { atDevice: 105, usual: 20, few: 3 }
/** Every presenting page of the board's computer passes a handset's answer on, and none has an id for it. */
const ECHO_TIME = 1000

/** A learner, or the holder of a handset. */
export type Sender = Pick<Member, 'sessionToken' | 'userToken' | 'userName' | 'studentId'>

/** Stores an answer once, however often it is sent, and tells the presenters. Answers with its id. */
export function answerPoll(call: SessionCall, sender: Sender, sent: SentAnswer): string {
  const { db, now } = call
  const { sessionToken, userToken: member, userName: name, studentId } = sender
  const poll = findPoll({ db, now: EVEN_OVER }, sent.activityId)
  if (poll?.sessionToken !== sessionToken) throw refusal(403, POLL_REFUSALS.stopped)
  const stored = sent.id ? findResponse(db, sent.id) : undefined
  if (stored?.member === member && stored.pollId === poll.id) return stored.id
  if (stored) throw refusal(409, POLL_REFUSALS.invalidAnswer)
  if (poll.status === 'STOPPED' && !wasInTime(poll, now, sent)) throw refusal(409, POLL_REFUSALS.stopped)
  if (poll.status === 'PAUSED' && !sent.isDraft) throw refusal(409, POLL_REFUSALS.paused)

  const kind = POLL_KINDS[kindOf(poll)!].answer
  const answer =
    kind === 'card' ? readDrawing(sent, readCardText(db, poll.id)) : JSON.stringify(READERS[kind](sent, poll))
  const responseTime = now - poll.startTime
  const last = findLatestResponse(db, poll.id, member)
  if (!sent.id && last?.answer === answer && responseTime - last.responseTime < ECHO_TIME) return last.id
  const giving = whenGiven(poll, now, sent)
  const isOthers = last && last.id !== sent.basedOn && kindOf(poll) !== 'word-seed'
  if (isOthers && isOvertaken(giving, last))
    throw refusal(409, giving.isDraft && !sent.isDraft ? POLL_REFUSALS.stopped : POLL_REFUSALS.overtaken)
  refuseFlood(db, poll, member, Buffer.byteLength(answer))
  // One guest's many names would leave the others no place on the board.
  const isFull = !last && findResponders(db, poll.id).size >= BOARD_ROOM
  const mostAtDevice = isFull ? FEW_GUESTS : MOST_GUESTS
  if (!last && countAtDevice(db, poll.id, member) >= mostAtDevice) throw refusal(409, POLL_REFUSALS.tooMany)
  // Late guests have only what the others leave, and their answers make room for these.
  const isLate = isLateGuest(db, sender)
  if (isLate && isFull) throw refusal(409, POLL_REFUSALS.tooMany)
  const isSurplus = (kindOf(poll) === 'word-seed' && refuseHoard(db, poll.id, member, isLate)) || isLate
  const row = {
    id: sent.id ?? generateHouseId(),
    pollId: poll.id,
    member,
    studentId,
    name,
    responseTime,
    answer,
    isSurplus: Number(isSurplus),
    ...giving,
  }
  insertResponse(db, row)
  const told =
    kind === 'card'
      ? { id: row.id, activityId: poll.id, presenterVersion: PRESENTER_VERSION }
      : toResponse(poll, findResponse(db, row.id)!)
  tell(call, `${sessionToken}.presenter`, SESSION_MESSAGE_TYPES.QUESTION_RESPONSE, told)
  return row.id
}

/** Asked before an answer or a photo of so many bytes is stored. Drawings that were replaced make room for it. */
export function refuseFlood(db: Store, poll: PollRow, member: string, added: number): void {
  const weigh = () => {
    const { own, others } = weighAnswers(db, poll.id, member)
    return { own, others, hasRoom: hasRoomFor(own.size + added, others.size, ROOM) }
  }
  if (POLL_KINDS[kindOf(poll)!].answer === 'card' && !weigh().hasRoom) emptyReplaced(db, poll.id)
  const { own, others, hasRoom } = weigh()
  const most = own.count + others.count < FLOODED.from ? MOST_ANSWERS : FLOODED.answers
  if (own.count >= most || !hasRoom) throw refusal(409, POLL_REFUSALS.tooMany)
}

/** Tells whether a word that is taken is more than usual. */
function refuseHoard(db: Store, pollId: string, member: string, isLate: boolean): boolean {
  const { own, atDevice, all } = countWords(db, pollId, member)
  const most = Math.min(Math.max(isLate ? 0 : WORDS.few, BOARD_ROOM - all), Math.max(1, WORDS.atDevice - atDevice))
  if (own >= most) throw refusal(409, POLL_REFUSALS.tooMany)
  return atDevice >= WORDS.usual
}

/** As it is stored. It lies on the question's card: a board would load the huge backgrounds of a script's fifty guests at once. */
function readDrawing({ drawing }: SentAnswer, given: string): string {
  if (!drawing) throw refusal(400, POLL_REFUSALS.empty)
  const question: NewCard = JSON.parse(given)
  const card = toStoredDrawing(drawing, () => question)
  if (!card) throw refusal(400, POLL_REFUSALS.tooLong)
  const { styles, _bgLocalPath } = question
  const looks = JSON.stringify({ styles: { ...styles, ...getCardSize(question) }, _bgLocalPath })
  return `{"jsonAnswer":${leaveOutGiven(`${looks.slice(0, -1)},${card.slice(1)}`, given)}}`
}

const READERS = {
  text({ answer = '' }: SentAnswer): PollAnswer {
    if (!answer.trim()) throw refusal(400, POLL_REFUSALS.empty)
    if (answer.length > LONGEST_POLL_ANSWER) throw refusal(400, POLL_REFUSALS.tooLong)
    return { answer: cutTowers(answer) }
  },
  number(sent: SentAnswer): PollAnswer {
    const number = numberOf(READERS.text(sent).answer)
    if (number === undefined) throw refusal(400, POLL_REFUSALS.notANumber)
    return { answer: String(number) }
  },
  option({ optionAnswers = [] }: SentAnswer, { activityOptions }: PollRow): PollAnswer {
    const [chosen, ...more] = optionAnswers
    const option = activityOptions.find((one) => one.id === (chosen?.activityOptionId || chosen?.id))
    if (!option || more.length > 0) throw refusal(400, POLL_REFUSALS.invalidAnswer)
    return { optionAnswers: [{ id: option.id, activityOptionId: option.id }] }
  },
}
