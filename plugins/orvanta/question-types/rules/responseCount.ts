import type { QuestionOption, RefCode } from '#assessment/model/Question.ts'
import { RESPONSE_COUNTS } from '#foundation/constants/QUESTION_CODES.ts'

/** How many of these options a student may choose: one at least, and any number where more than six are correct. */
export function responseCountOf(options: readonly QuestionOption[]): RefCode {
  const correct = Math.max(1, options.filter((option) => option.correct).length)
  return { id: (RESPONSE_COUNTS.find(({ count }) => count === correct) ?? RESPONSE_COUNTS[0]).id }
}
