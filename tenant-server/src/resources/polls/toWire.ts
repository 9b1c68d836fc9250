import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { kindOf } from '#presenter/polls/service/pollKinds.ts'
import { PRESENTER_VERSION } from '../../../contract/polls.ts'
import type { Store } from '../../store/Store.ts'
import { findResponses, type PollAnswer, type PollRow, type ResponseRow } from './records.ts'

const { POLL } = CONSTANTS.QUESTION_SET_MODE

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

export function toResponse({ startTime }: PollRow, response: ResponseRow) {
  const { id, pollId, member, studentId, name, responseTime } = response
  const answer: PollAnswer = JSON.parse(response.answer)
  return {
    ...{ id, activityId: pollId, questionSetMode: POLL, startTime, responseTime },
    ...{ from: member, userIdentifier: member, userName: name, studentId: studentId ?? undefined },
    ...answer,
  }
}

/** Every word of a word seed is a student's latest. */
export function listResponses(db: Store, poll: PollRow, latestOnly = false, member?: string) {
  const all = findResponses(db, poll.id, member)
  const latest = new Map(all.map((response) => [response.member, response]))
  const keepsAll = !latestOnly || kindOf(poll) === 'word-seed'
  return all.filter((one) => keepsAll || latest.get(one.member) === one).map((one) => toResponse(poll, one))
}

/** Answers of the same student still belong together, but nothing tells who that is. */
export function withoutNames(responses: ReturnType<typeof toResponse>[]) {
  const members = [...new Set(responses.map(({ from }) => from))]
  return responses.map((response) => {
    const from = String(members.indexOf(response.from) + 1)
    return { ...response, from, userIdentifier: from, userName: '', studentId: undefined }
  })
}
