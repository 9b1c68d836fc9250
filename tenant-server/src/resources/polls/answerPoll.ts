/*
 * Takes one member's answer to a poll, checks it, stores it and passes it on to the session's
 * presenters. `answerPoll` goes from cheap checks of session, repeats and poll state to reading
 * the answer by kind, then to limits, and writes last, so a refused answer leaves no response
 * behind. Cards are read by `readDrawing`, other kinds by `READERS`; both end as JSON text, which
 * is also what repeats are compared by.
 */
import { cutTowers } from '#foundation/richText/cutTowers.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { getCardSize } from '#lesson/model/cardSizes.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { numberOf } from '#presenter/polls/service/PollRecord.ts'
import { kindOf, POLL_KINDS } from '#presenter/polls/service/pollKinds.ts'
import { LONGEST_POLL_ANSWER, POLL_REFUSALS, PRESENTER_VERSION } from '../../../contract/polls.ts'
import { SESSION_MESSAGE_TYPES } from '../../../contract/sessions.ts'
import { refusal } from '../../http/refusal.ts'
import { EVEN_OVER, type Member, ON_ITS_WAY, type SessionCall } from '../sessions/records.ts'
import { spendAsLearner } from '../sessions/spendAsLearner.ts'
import { tell } from '../sessions/syncSession.ts'
import { leaveOutGiven } from './givenPictures.ts'
import type { SentAnswer } from './readSentAnswer.ts'
import {
  countAnswers,
  findLatestResponse,
  findPoll,
  findResponse,
  insertResponse,
  type PollAnswer,
  type PollRow,
  readCardText,
} from './records.ts'
import { toStoredDrawing } from './shownCard.ts'
import { toResponse } from './toWire.ts'

/** Of one member in a poll. Each change of mind is an answer. */
const MOST = { answers: 200, words: 50 }
/** Every presenting page of the board's computer passes a handset's answer on, and none has an id for it. */
const ECHO_TIME = 1000

/** A learner, or the holder of a handset. */
export type Sender = Pick<Member, 'sessionToken' | 'userToken' | 'userName' | 'studentId'>

/** Stores an answer once, however often it is sent, and tells the presenters. Answers with its id. */
export function answerPoll(call: SessionCall, sender: Sender, sent: SentAnswer): string {
  const { db, now } = call
  const { sessionToken, userToken: member, userName: name, studentId } = sender
  const poll = findPoll({ db, now: EVEN_OVER }, sent.activityId)
  // An unknown poll fails here too, since its token is undefined.
  if (poll?.sessionToken !== sessionToken) throw refusal(403, POLL_REFUSALS.stopped)
  const stored = sent.id ? findResponse(db, sent.id) : undefined
  // Comes before the checks of the poll's state, so a repeat whose first answer was lost still
  // succeeds after the poll has stopped.
  if (stored?.member === member && stored.pollId === poll.id) return stored.id
  // The id is taken by another member or another poll.
  if (stored) throw refusal(409, POLL_REFUSALS.invalidAnswer)
  // Answers that were under way when the poll stopped are accepted for `ON_ITS_WAY` longer.
  if (poll.status === 'STOPPED' && now >= (poll.stopTime ?? 0) + ON_ITS_WAY) throw refusal(409, POLL_REFUSALS.stopped)
  if (poll.status === 'PAUSED' && !sent.isDraft) throw refusal(409, POLL_REFUSALS.paused)

  const { answer: kind, isSeveral } = POLL_KINDS[kindOf(poll)!]
  // Words and choices count only once they are submitted.
  if (sent.isDraft && kind !== 'card') throw refusal(409, POLL_REFUSALS.stopped)
  const last = findLatestResponse(db, poll.id, member)
  // A draft is stored only while the member has no answer, so a late one can't displace what was
  // submitted.
  if (sent.isDraft && last) return last.id
  const answer =
    kind === 'card' ? readDrawing(sent, readCardText(db, poll.id)) : JSON.stringify(READERS[kind](sent, poll))
  const responseTime = now - poll.startTime
  // Without an id, only equal content close in time marks a repeat. After an answer at 4200 ms,
  // the same one at 4900 ms returns the stored id, while at 5200 ms it is stored anew.
  if (!sent.id && last?.answer === answer && responseTime - last.responseTime < ECHO_TIME) return last.id
  const most = isSeveral ? MOST.words : MOST.answers
  if (countAnswers(db, poll.id, member) >= most) throw refusal(409, POLL_REFUSALS.tooMany)
  // Charged after the refusals and repeats above, so that those cost the member nothing.
  spendAsLearner(call, member, Buffer.byteLength(answer))
  const id = sent.id ?? generateHouseId()
  insertResponse(db, { id, pollId: poll.id, member, studentId, name, responseTime, answer })
  // A card can be large, so presenters get only its id, while other answers are sent whole.
  const told =
    kind === 'card'
      ? { id, activityId: poll.id, presenterVersion: PRESENTER_VERSION }
      : toResponse(poll, findResponse(db, id)!)
  tell(call, `${sessionToken}.presenter`, SESSION_MESSAGE_TYPES.QUESTION_RESPONSE, told)
  return id
}

/** As it is stored. It lies on the question's card: a board would load the huge backgrounds of a script's fifty guests at once. */
function readDrawing({ drawing }: SentAnswer, given: string): string {
  if (!drawing) throw refusal(400, POLL_REFUSALS.empty)
  const question: NewCard = JSON.parse(given)
  const card = toStoredDrawing(drawing, question)
  // The card's size is spread last and so wins over a size in the question's own styles.
  const { styles, _bgLocalPath } = question
  const looks = JSON.stringify({ styles: { ...styles, ...getCardSize(question) }, _bgLocalPath })
  // Joins two JSON objects as text: `{"a":1}` loses its last brace and `{"b":2}` its first, giving
  // `{"a":1,"b":2}`. The drawing's object must not be empty, or a comma would be left dangling.
  return `{"jsonAnswer":${leaveOutGiven(`${looks.slice(0, -1)},${card.slice(1)}`, given)}}`
}

const READERS = {
  text({ answer = '' }: SentAnswer): PollAnswer {
    if (!answer.trim()) throw refusal(400, POLL_REFUSALS.empty)
    if (answer.length > LONGEST_POLL_ANSWER) throw refusal(400, POLL_REFUSALS.tooLong)
    return { answer: cutTowers(answer) }
  },
  number(sent: SentAnswer): PollAnswer {
    // Goes through `text`, so the refusals of empty and overlong answers hold for numbers as well.
    const number = numberOf(READERS.text(sent).answer)
    if (number === undefined) throw refusal(400, POLL_REFUSALS.notANumber)
    // Stores the number as read, not as typed, so different spellings of one number become equal
    // answers.
    return { answer: String(number) }
  },
  option({ optionAnswers = [] }: SentAnswer, { activityOptions }: PollRow): PollAnswer {
    // Exactly one option may be chosen. It can be named by either field, with `activityOptionId`
    // going first, and is stored under both.
    const [chosen, ...more] = optionAnswers
    const option = activityOptions.find((one) => one.id === (chosen?.activityOptionId || chosen?.id))
    if (!option || more.length > 0) throw refusal(400, POLL_REFUSALS.invalidAnswer)
    return { optionAnswers: [{ id: option.id, activityOptionId: option.id }] }
  },
}
