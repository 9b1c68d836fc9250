import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import { kindOf, POLL_KINDS } from '#presenter/polls/service/pollKinds.ts'
import { PRESENTER_VERSION, type SilentUser } from '../../../contract/polls.ts'
import { NAMESAKE_LOGIN } from '../../auth/namesakes.ts'
import { LongJson } from '../../http/LongJson.ts'
import type { Store } from '../../store/Store.ts'
import { findLessonIdOfCard } from '../lessons/records.ts'
import { weighPictures } from './givenPictures.ts'
import {
  type Answered,
  findResponse,
  listAnswered,
  type PollAnswer,
  type PollRow,
  type ResponseRow,
  readCardText,
  type Silent,
} from './records.ts'

const { POLL } = CONSTANTS.QUESTION_SET_MODE

/** Bytes of drawings that come with their poll where the others can be read one by one: most have a tenth of the first. */
const SHORT = { each: 100_000, together: 5_000_000 }

/** What everybody in the session may know of a poll, beside its card. */
export function toQuestion(poll: PollRow) {
  const { id, activityType, activityOptions, instructions, lessonId, cardId, status, startTime, stopTime } = poll
  return {
    ...{ id, activityType, activityOptions, instructions, status, startTime },
    lessonId: lessonId ?? undefined,
    cardId: cardId ?? undefined,
    stopTime: stopTime ?? undefined,
    sessionToken: poll.sessionToken ?? undefined,
    questionSetMode: POLL,
    presenterVersion: PRESENTER_VERSION,
  }
}

/** An answer that has just come, under the name by which its session knows the student. A whole class answers at once. */
export function toResponse(poll: PollRow, response: ResponseRow) {
  const answer: PollAnswer = JSON.parse(response.answer)
  return { ...describeResponse(poll, response, new Map()), ...answer }
}

export function toSilentUsers(db: Store, poll: PollRow, users: readonly Silent[]): SilentUser[] {
  const names = findNames(db, poll)
  return users.map(({ userToken, userName, studentId = null }) => ({
    userToken,
    userName: names.get(studentId) || userName,
  }))
}

/** Of somebody whom nothing may tell. */
const UNKNOWN = { name: '', studentId: null }

type Names = ReadonlyMap<string | null, string>

/**
 * Of the class, and of students who took part from elsewhere or have left it. A student may be called otherwise than when
 * they answered, and another may have that name by now.
 */
function findNames(db: Store, { id, classId, sessionToken }: PollRow): Names {
  const students = db.all<{ id: string; firstName: string; lastName: string; namesakeLogin: string | null }>(
    `SELECT id, first_name AS firstName, last_name AS lastName, ${NAMESAKE_LOGIN} AS namesakeLogin
     FROM account WHERE id IN (
       SELECT account_id FROM class_student WHERE class_id = ?
       UNION SELECT student_id FROM class_session_member WHERE session_token = ?
       UNION SELECT student_id FROM poll_response WHERE poll_id = ?
       UNION SELECT value ->> 'studentId' FROM poll, json_each(unresponded) WHERE poll.id = ?)`,
    ...[classId, sessionToken, id, id],
  )
  return new Map(students.map((student) => [student.id, formatUserFullname(student)]))
}

function describeResponse({ startTime }: PollRow, response: Omit<ResponseRow, 'answer'>, names: Names) {
  const { id, pollId, member, studentId, name, responseTime } = response
  return {
    ...{ id, activityId: pollId, questionSetMode: POLL, startTime, responseTime },
    ...{ from: member, userIdentifier: member, userName: names.get(studentId) || name },
    studentId: studentId ?? undefined,
  }
}

interface Choice {
  latestOnly?: boolean
  /** For those who may not know whose they are, nor read what the teacher has deleted. */
  nameless?: boolean
  /** Leaves out long drawings, and those that a later one has replaced. */
  shortOnly?: boolean
}

/** The responses to a poll. Among them may be drawings, which are long. */
export function listResponses(db: Store, poll: PollRow, { latestOnly, nameless, shortOnly }: Choice = {}): LongJson {
  const withheld = nameless ? findWithheld(db, poll) : undefined
  const chosen = chooseResponses(db, poll, latestOnly).filter(({ id }) => !withheld?.has(id))
  const leftOut = shortOnly && POLL_KINDS[kindOf(poll)!].answer === 'card' ? findLong(db, poll, chosen) : undefined
  const write = responseWriter(db, poll, nameless)
  return LongJson.list(function* () {
    for (const answered of chosen) {
      const response = leftOut?.has(answered) ? { ...answered, answer: '{}' } : findResponse(db, answered.id)
      if (response) yield write(response)
    }
  })
}

/**
 * What the teacher has deleted from the card that shows the answers, such as a bad word about somebody. It stays away
 * when that card is gone, and what the student had said before doesn't come back in its place.
 */
export function findWithheld(db: Store, poll: PollRow): Set<string> {
  const [sql, id] = findLessonIdOfCard(db, poll.cardId ?? '')
    ? [
        `SELECT value AS id FROM component, json_each(content, '$.blob.bubbleMetadata.responseIds')
         WHERE card_id = ? AND content ->> '$.blob.bubbleMetadata.deleted'`,
        poll.cardId,
      ]
    : ['SELECT id FROM poll_response JOIN poll_withheld ON response_id = id WHERE poll_id = ?', poll.id]
  const deleted = new Set(db.values<string>(sql, id))
  if (deleted.size === 0) return deleted
  const silenced = new Set(chooseResponses(db, poll, true).flatMap(({ id, member }) => (deleted.has(id) ? member : [])))
  const replaced = POLL_KINDS[kindOf(poll)!].isSeveral
    ? []
    : listAnswered(db, poll.id).filter((one) => silenced.has(one.member))
  return new Set([...deleted, ...replaced.map(({ id }) => id)])
}

/** An answer that is only announced comes without a long drawing, too. */
export function withoutLong(poll: PollRow, response: ResponseRow): ResponseRow {
  const isLong = POLL_KINDS[kindOf(poll)!].answer === 'card' && Buffer.byteLength(response.answer) > SHORT.each
  return isLong ? { ...response, answer: '{}' } : response
}

function findLong(db: Store, poll: PollRow, responses: readonly Answered[]): Set<Answered> {
  const given = weighPictures(readCardText(db, poll.id))
  const latest = new Map(responses.map((response) => [response.member, response]))
  const long = new Set(responses)
  let room = SHORT.together
  for (const one of latest.values()) {
    const size = one.size + given
    if (size > Math.min(SHORT.each, room)) continue
    room -= size
    long.delete(one)
  }
  return long
}

/**
 * Makes JSON of a poll's responses. Without names each student is called by their first response: theirs still belong
 * together, but nothing tells who that is.
 */
export function responseWriter(db: Store, poll: PollRow, nameless = false): (response: ResponseRow) => string {
  const names = findNames(db, poll)
  if (!nameless) return (response) => writeResponse(poll, response, names)
  const first = new Map(
    listAnswered(db, poll.id)
      .map(({ member, id }) => [member, id] as const)
      .reverse(),
  )
  return (response) => writeResponse(poll, { ...response, member: first.get(response.member)!, ...UNKNOWN }, names)
}

/** The answer is stored as JSON. */
function writeResponse(poll: PollRow, response: ResponseRow, names: Names): string {
  return addAnswer(describeResponse(poll, response, names), response)
}

function addAnswer(described: object, { answer }: ResponseRow): string {
  const text = JSON.stringify(described)
  return answer === '{}' ? text : `${text.slice(0, -1)},${answer.slice(1)}`
}

/** What a learner has answered last. A page that is loaded again goes on with it, also with a drawing. */
export function listOwnResponses(db: Store, poll: PollRow, member: string): LongJson {
  return LongJson.list(function* () {
    for (const { id } of chooseResponses(db, poll, true, member)) {
      const response = findResponse(db, id)
      if (response) yield addAnswer({ id }, response)
    }
  })
}

/** Every word of a word seed is a student's latest. */
function chooseResponses(db: Store, poll: PollRow, latestOnly = false, member?: string) {
  const all = listAnswered(db, poll.id, member)
  const latest = new Map(all.map((response) => [response.member, response]))
  const keepsAll = !latestOnly || POLL_KINDS[kindOf(poll)!].isSeveral
  return all.filter((one) => keepsAll || latest.get(one.member) === one)
}
