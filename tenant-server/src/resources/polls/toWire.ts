import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { kindOf, POLL_KINDS } from '#presenter/polls/service/pollKinds.ts'
import { PRESENTER_VERSION } from '../../../contract/polls.ts'
import { LongJson } from '../../http/LongJson.ts'
import type { Store } from '../../store/Store.ts'
import { findResponse, isDraft, listAnswered, type PollAnswer, type PollRow, type ResponseRow } from './records.ts'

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

export function toResponse(poll: PollRow, response: ResponseRow) {
  const answer: PollAnswer = JSON.parse(response.answer)
  return { ...describeResponse(poll, response), ...answer }
}

function describeResponse({ startTime }: PollRow, response: Omit<ResponseRow, 'answer'>) {
  const { id, pollId, member, studentId, name, responseTime } = response
  return {
    ...{ id, activityId: pollId, questionSetMode: POLL, startTime, responseTime },
    ...{ from: member, userIdentifier: member, userName: name, studentId: studentId ?? undefined },
  }
}

interface Choice {
  latestOnly?: boolean
  /** Answers of the same student still belong together, but nothing tells who that is. */
  nameless?: boolean
}

/** The responses to a poll. Among them may be drawings, which are long. */
export function listResponses(db: Store, poll: PollRow, { latestOnly, nameless }: Choice = {}): LongJson {
  const chosen = chooseResponses(db, poll, latestOnly)
  const members = new Map([...new Set(chosen.map(({ member }) => member))].map((member, index) => [member, index + 1]))
  return LongJson.list(function* () {
    for (const { id } of chosen) {
      const response = findResponse(db, id)
      if (!response) continue
      const member = String(members.get(response.member))
      yield writeResponse(poll, nameless ? { ...response, member, name: '', studentId: null } : response)
    }
  })
}

/** As JSON. The answer is stored as such. */
export function writeResponse(poll: PollRow, response: ResponseRow): string {
  return `${JSON.stringify(describeResponse(poll, response)).slice(0, -1)},${response.answer.slice(1)}`
}

/** What a learner has answered last, without a drawing. */
export function listOwnResponses(
  db: Store,
  poll: PollRow,
  member: string,
): (PollAnswer & { id: string; isDraft: boolean })[] {
  const isDrawn = POLL_KINDS[kindOf(poll)!].answer === 'card'
  return chooseResponses(db, poll, true, member).map(({ id }) => {
    const { answer, optionAnswers }: PollAnswer = isDrawn ? {} : JSON.parse(findResponse(db, id)!.answer)
    return { id, isDraft: isDraft(db, id), answer, optionAnswers }
  })
}

/** Every word of a word seed is a student's latest. */
function chooseResponses(db: Store, poll: PollRow, latestOnly = false, member?: string) {
  const all = listAnswered(db, poll.id, member)
  const latest = new Map(all.map((response) => [response.member, response]))
  const keepsAll = !latestOnly || kindOf(poll) === 'word-seed'
  return all.filter((one) => keepsAll || latest.get(one.member) === one)
}
