import type { Question } from '../model/Question.ts'
import { changeIds } from './changeIds.ts'

/** A deep copy in which the question, its sub-questions and all their options have ids of their own. */
export function copyQuestion(question: Question, newId: () => string): Question {
  return changeIds(structuredClone(question), newId)
}
