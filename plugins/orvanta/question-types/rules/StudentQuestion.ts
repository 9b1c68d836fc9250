import type { Question, QuestionOption } from '#assessment/model/Question.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'

/** A question as a student may see it. The labels of a drag-and-drop question are its own `activityOptions`. */
export interface StudentQuestion extends Question {
  isStudentCopy?: boolean
  /** The longest answer: characters of a short answer, words of an essay. */
  maxChars?: number
  numberOfCorrectOptions?: number
  /** A response of a match list can be used again. */
  keepsResponses?: boolean
  /** The card that a poll was asked on. */
  card?: NewCard | null
}

/** What can be chosen, without anything that tells whether it should be. */
export function toChoices(options: readonly QuestionOption[]): QuestionOption[] {
  return options.map(({ id, optionText = '', metadata }, index) => ({
    id,
    optionText,
    displaySeqNumber: index + 1,
    ...(metadata?.resourceUrl && { metadata: { resourceUrl: metadata.resourceUrl } }),
  }))
}
