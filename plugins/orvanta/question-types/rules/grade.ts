import type { Question } from '#assessment/model/Question.ts'
import { type Answer, InvalidAnswer } from './Answer.ts'
import { rulesOf } from './kinds/rulesOf.ts'
import { bestScore, isScored, isScoredPerOption, maxPoints } from './maxPoints.ts'
import { optionsOf } from './options.ts'
import { signsOf } from './typedAnswers.ts'

export interface Grade {
  status: 'CORRECT' | 'PARTIALLY_CORRECT' | 'INCORRECT' | 'ANSWERED'
  /** `SCORABLE`: it waits for the teacher's points. */
  scoreStatus: 'SCORED' | 'SCORABLE' | 'NOT_SCORED'
  /** Not rounded yet: thirds of a point are to make a whole one in the total. */
  points: number
  maximum: number
  /** The verdict on each row or slot. */
  parts: { activityId: string; status: 'CORRECT' | 'INCORRECT' }[]
  /** The options whose feedback applies: those chosen, or the accepted answers that were typed. */
  optionIds: string[]
}

/**
 * Judges an answer by the teacher's question, where both may have written numbers in languages of their own. What can't be
 * an answer to it is refused with an `InvalidAnswer`.
 */
export function grade(question: Question, answer: Answer, signs = signsOf()): Grade {
  const rules = rulesOf(question.activityType?.id)
  if (!rules) throw new InvalidAnswer('A question of this type takes no answer.')
  const maximum = maxPoints(question)
  const judged = rules.judge?.(question, answer, signs)
  if (!judged) {
    const scoreStatus = isScored(question) ? 'SCORABLE' : 'NOT_SCORED'
    return { status: 'ANSWERED', scoreStatus, points: 0, maximum, parts: [], optionIds: [] }
  }
  const { parts, optionIds } = judged
  const share = parts.filter(({ isRight }) => isRight).length / parts.length
  const matching = optionsOf(question).filter(({ id }) => optionIds.includes(id))
  const points = isScoredPerOption(question) ? bestScore(matching) : maximum * share
  const isPartlyRight = (share > 0 && share < 1) || (points > 0 && points < maximum)
  return {
    status: isPartlyRight ? 'PARTIALLY_CORRECT' : share === 1 ? 'CORRECT' : 'INCORRECT',
    scoreStatus: isScored(question) ? 'SCORED' : 'NOT_SCORED',
    points,
    maximum,
    parts: rules.isCompound
      ? parts.map(({ activityId, isRight }) => ({ activityId, status: isRight ? 'CORRECT' : 'INCORRECT' }))
      : [],
    optionIds,
  }
}
