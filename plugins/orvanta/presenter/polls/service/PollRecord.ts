import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { foldCase } from '#foundation/locale/foldCase.ts'
import { formatNumber } from '#foundation/locale/formatNumber.ts'
import { UNKNOWN_SIGNS } from '#foundation/locale/numberSigns.ts'
import { readNumber, readStoredNumber } from '#foundation/locale/readNumber.ts'
import type { SilentUser } from '#tenant-server/contract/polls.ts'
import type { QuestionResponse, QuestionSession } from '../../session/sessionRecords.ts'

/** A poll as its teachers read it. */
export interface PollRecord extends QuestionSession {
  id: string
  stopTime?: number
  /** Who was there and gave no answer. */
  silentUsers?: SilentUser[]
  /** Its answers are for others to see. */
  isQuestionOnly?: boolean
  /** It has just ended, and answers may still be on their way. */
  isAwaited?: boolean
}

/** What tells one student from another. */
export function studentKeyOf({ from, userIdentifier }: QuestionResponse): string {
  return from || userIdentifier || ''
}

export function chosenOptionOf({ optionAnswers }: QuestionResponse): string | undefined {
  return optionAnswers?.[0]?.activityOptionId || optionAnswers?.[0]?.id
}

/** What a student has answered, a number as the page's language writes it. */
export function answerTextOf({ activityType }: PollRecord, { answer = '' }: QuestionResponse): string {
  const number = activityType?.id === QUESTION_TYPES.NUMBER.id ? numberOf(answer) : undefined
  return number === undefined ? answer.trim() : formatNumber(number)
}

/** Numbers were once kept as they were typed. */
export function numberOf(answer = ''): number | undefined {
  return readStoredNumber(answer) ?? readNumber(answer, UNKNOWN_SIGNS)
}

/** Answers are the same when they differ only in case and in the blanks around them. */
export function foldAnswer(text = ''): string {
  return foldCase(text.trim())
}

/** Each student's last answer, in the order in which the students first answered. */
export function latestResponses(responses: readonly QuestionResponse[] = []): QuestionResponse[] {
  const named = responses.filter(studentKeyOf)
  return [...new Map(named.map((response) => [studentKeyOf(response), response])).values()]
}

/**
 * A stored poll with what the session knows of it now. Answers are never taken back, so it keeps those that the session
 * lacks: after a reload that has only each student's latest. Either may lack a long drawing that the other has.
 */
export function withActivity(held: PollRecord | undefined, activity: QuestionSession & { id: string }): PollRecord {
  const drawn = new Map(activity.responses?.filter(({ jsonAnswer }) => jsonAnswer).map((one) => [one.id, one]))
  const known = held?.responses?.map((one) => (one.jsonAnswer ? one : (drawn.get(one.id) ?? one))) ?? []
  const ids = new Set(known.map(({ id }) => id))
  const added = activity.responses?.filter(({ id }) => !ids.has(id)) ?? []
  const timeOf = ({ startTime = 0, responseTime = 0 }: QuestionResponse) => startTime + responseTime
  const responses = added.length > 0 ? [...known, ...added].sort((one, other) => timeOf(one) - timeOf(other)) : known
  return { ...held, ...activity, card: held?.card ?? activity.card, responses }
}
