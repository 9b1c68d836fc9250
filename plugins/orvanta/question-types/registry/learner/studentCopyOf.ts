/*
 * Returns a question marked as a student copy unchanged, and converts any other, keeping its card.
 */
import type { StudentQuestion } from '../../rules/StudentQuestion.ts'
import { toStudentQuestion } from '../../rules/toStudentQuestion.ts'

export function studentCopyOf(question: StudentQuestion): StudentQuestion {
  return question.isStudentCopy ? question : { ...toStudentQuestion(question, question.id), card: question.card }
}
