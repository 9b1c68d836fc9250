import type { Question } from '#assessment/model/Question.ts'
import { rulesOf } from './kinds/rulesOf.ts'

/** The question as it is stored: without what its form offered and nobody used. */
export function trimQuestion(question: Question): Question {
  return rulesOf(question.activityType?.id)?.trim?.(question) ?? question
}
