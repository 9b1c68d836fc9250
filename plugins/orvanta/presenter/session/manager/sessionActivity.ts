import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import type { ConnectedUser } from '#tenant-server/contract/sessions.ts'
import type { QuestionResponse, QuestionSession } from '../sessionRecords.ts'

const { STARTED, PAUSED, RESUMED } = CONSTANTS.POLL_STATUS

export function isRunning({ status }: QuestionSession): boolean {
  return status === STARTED || status === PAUSED || status === RESUMED
}

export function isAssessment({ assessmentId, assessmentToken }: QuestionSession): boolean {
  return Boolean(assessmentId || assessmentToken)
}

/** The activity with those of the connected students who haven't answered, or haven't finished an assessment. */
export function withUnresponded(activity: QuestionSession, students: readonly ConnectedUser[]): QuestionSession {
  const responders = new Set(activity.responses?.map(({ userIdentifier }) => userIdentifier))
  const idField = isAssessment(activity) ? 'sourceSystemUserId' : 'userToken'
  const waiting = students.filter((student) => !responders.has(student[idField] ?? student.userToken))
  return { ...activity, unrespondedUsers: Object.fromEntries(waiting.map((student) => [student.userToken, student])) }
}

/** A student's earlier answers stay. One that was loaded and is also announced counts once. */
export function withResponses(activity: QuestionSession, responses: readonly QuestionResponse[]): QuestionSession {
  const named = responses.map((response) => ({
    ...response,
    userIdentifier: response.userIdentifier ?? response.from ?? response.userName,
  }))
  const all = [...(activity.responses ?? []), ...named].map((response) => [response.id || response, response] as const)
  const timeOf = ({ startTime = 0, responseTime = 0 }: QuestionResponse) => startTime + responseTime
  return { ...activity, responses: [...new Map(all).values()].sort((one, other) => timeOf(one) - timeOf(other)) }
}

/** The options of a multiple-choice poll are called by the letters of the page's language. */
export function withLetters(poll: QuestionSession, letters: readonly string[]): QuestionSession {
  if (poll.activityType?.id !== QUESTION_TYPES.MULTIPLE_CHOICE.id) return poll
  const activityOptions = poll.activityOptions?.map((option, index) => ({
    ...option,
    optionText: letters[index] ?? option.optionText,
  }))
  return { ...poll, activityOptions }
}
