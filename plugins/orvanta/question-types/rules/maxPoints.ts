/*
 * Works out the highest score a question allows, from its type's rules and its scoring code.
 * Unscored questions and unknown types give 0 before any score is read.
 */
import type { Question, QuestionOption } from '#assessment/model/Question.ts'
import { SCORING_OPTIONS } from '#foundation/constants/QUESTION_CODES.ts'
import { rulesOf } from './kinds/rulesOf.ts'
import { optionsOf } from './options.ts'

/** The most that an answer to the question can earn. */
export function maxPoints(question: Question): number {
  if (!isScored(question)) return 0
  // The highest, not the sum: correct options worth 2 and 3 give 3.
  if (isScoredPerOption(question)) return bestScore(optionsOf(question).filter(({ correct }) => correct))
  // A missing score counts as 1, but a stored 0 stays 0.
  return Number.isFinite(question.score) ? question.score! : 1
}

export function isScored({ activityType, scoringOptionCode }: Question): boolean {
  const rules = rulesOf(activityType?.id)
  return rules !== undefined && rules.points !== 'none' && scoringOptionCode?.id !== SCORING_OPTIONS.UNSCORED.id
}

export function isScoredPerOption({ activityType, scoringOptionCode }: Question): boolean {
  const isPerOption = scoringOptionCode?.id === SCORING_OPTIONS.SCORED_PER_OPTION.id
  return isPerOption && rulesOf(activityType?.id)?.points === 'perOption'
}

export function bestScore(options: readonly QuestionOption[]): number {
  // The leading 0 covers an empty list, where Math.max alone gives -Infinity.
  return Math.max(0, ...options.map(({ correctOptionScore }) => correctOptionScore || 0))
}
