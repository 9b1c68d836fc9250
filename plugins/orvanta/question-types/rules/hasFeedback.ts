import type { Question } from '#assessment/model/Question.ts'
import { optionsOf } from './options.ts'
import { hasContent } from './plainText.ts'
import { rowsOf } from './rows.ts'

/** Whether anything is written to be told after an answer. */
export function hasFeedback(question: Question): boolean {
  const { correctFeedback, incorrectFeedback } = question
  const own = [correctFeedback, incorrectFeedback, ...optionsOf(question).map(({ feedback }) => feedback)]
  return own.some(hasContent) || rowsOf(question).some(hasFeedback)
}
