import type { Question, QuestionOption } from '#assessment/model/Question.ts'
import { partOf } from '#question-types/rules/Answer.ts'
import { isCompound } from '#question-types/rules/isCompound.ts'
import { keyOptions } from '#question-types/rules/keyOptions.ts'
import { optionsOf } from '#question-types/rules/options.ts'
import { hasContent } from '#question-types/rules/plainText.ts'
import { rowsOf } from '#question-types/rules/rows.ts'
import type {
  DeliverySettings,
  GradedResponse,
  KeyOption,
  PartFeedBack,
  Verdict,
} from '../../../contract/assessmentEngine.ts'
import type { Attempt } from './records.ts'

const ATTEMPTS_WITH_RESUBMIT = 3

type Judged = Pick<Attempt, 'grade' | 'isLate' | 'handScore'>

/** What a student may know and do after these attempts at one question. */
export function standingOf(settings: DeliverySettings, attempts: readonly Judged[]) {
  const last = attempts.at(-1)
  const verdict = last ? verdictOn(last) : 'ANSWERED'
  const isFlagged = (one: Verdict) => (one === 'CORRECT' ? settings.showFeedback : settings.showIncorrectFeedback)
  const allowed = settings.allowResubmitResponse ? ATTEMPTS_WITH_RESUBMIT : 1
  // Retries that ended without a word would tell that the answer was right.
  const retries = verdict === 'CORRECT' && settings.showFeedback ? 0 : Math.max(0, allowed - attempts.length)
  const isRevealed = settings.showAnswerOnIncorrectResponse && retries === 0
  const tell = (one: Verdict): Verdict => (isRevealed || isFlagged(one) ? one : 'ANSWERED')
  return { retries, tell, status: tell(verdict), showsKey: isRevealed && isFaulty(verdict) }
}

/** The student's last answer, with no more of its grade than the settings tell. */
export function toFeedBack(question: Question, settings: DeliverySettings, attempts: Attempt[]): GradedResponse {
  const { retries, tell, status, showsKey } = standingOf(settings, attempts)
  const { id: attemptId, answer: given, grade } = attempts.at(-1)!
  const { answers: _, ...own } = given
  const isTold = status !== 'ANSWERED'
  // The teacher can switch off what is written.
  const hasComments = question.showFeedback !== false
  const commented = (holder: Question) =>
    optionsOf(holder).filter(({ id, feedback }) => hasComments && grade.optionIds.includes(id) && hasContent(feedback))

  const toPart = (row: Question): PartFeedBack => {
    const judged = grade.parts.find(({ activityId }) => activityId === row.id)
    // Who got all points from the teacher has no wrong part.
    const told = isTold && judged ? tell(status === 'CORRECT' ? status : judged.status) : 'ANSWERED'
    const ofRow = hasComments ? (told === 'CORRECT' ? row.correctFeedback : row.incorrectFeedback) : undefined
    return {
      ...partOf(given, row.id),
      activityId: row.id,
      activityResponseStatus: told,
      ...(told !== 'ANSWERED' && { inCorrectFeedback: commented(row)[0]?.feedback ?? ofRow }),
      ...(showsKey && { correctOptions: keyOptions(question, row).map(toKeyOption) }),
    }
  }
  const common = {
    ...own,
    attemptId,
    activityResponseStatus: status,
    numberOfRetriesRemaining: retries,
    showCorrectAnswer: showsKey,
    ...(hasComments && status === 'CORRECT' && { correctFeedback: question.correctFeedback }),
    ...(hasComments && isFaulty(status) && { inCorrectFeedback: question.incorrectFeedback }),
  }
  if (isCompound(question.activityType?.id)) return { ...common, answerFeedBacks: rowsOf(question).map(toPart) }
  const optionFeedbacks = commented(question).map(({ id, feedback = '' }) => ({ activityOptionId: id, feedback }))
  return {
    ...common,
    ...(isTold && { optionFeedbacks }),
    ...(showsKey && { correctOptions: keyOptions(question).map(toKeyOption) }),
  }
}

/** The teacher's points stand above the school's own judgement. */
export function verdictOn({ grade, isLate, handScore }: Judged): Verdict {
  // Whether a late answer counts is the teacher's to say.
  if (handScore === null) return isLate ? 'ANSWERED' : grade.status
  return judgePoints(handScore, grade.maximum)
}

/** What points given by hand say of an answer. */
export function judgePoints(points: number, maximum: number): Verdict {
  if (points === 0) return 'INCORRECT'
  return points < maximum ? 'PARTIALLY_CORRECT' : 'CORRECT'
}

const isFaulty = (verdict: Verdict) => verdict === 'INCORRECT' || verdict === 'PARTIALLY_CORRECT'

function toKeyOption({ id, optionText, tolerance, metadata }: QuestionOption): KeyOption {
  return { id, optionText, tolerance, metadata: { resourceUrl: metadata?.resourceUrl } }
}
