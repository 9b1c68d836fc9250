import type { Answer } from './Answer.ts'
import { rulesOf } from './kinds/rulesOf.ts'
import type { StudentQuestion } from './StudentQuestion.ts'

/** Whether the answer is complete, and no longer than the student's copy of the question allows. */
export function isSendable(question: StudentQuestion, answer: Answer): boolean {
  return rulesOf(question.activityType?.id)?.isSendable(question, answer) ?? false
}
