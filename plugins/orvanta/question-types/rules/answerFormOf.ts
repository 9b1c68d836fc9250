/*
 * Tells which form of answer a question takes, by finding its type's name from the id and looking
 * that name up in one table.
 */
import type { QuestionTypeName } from '#assessment/model/Constants.ts'
import type { Question } from '#assessment/model/Question.ts'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'

export type AnswerForm = 'options' | 'parts' | 'text' | 'richText' | 'card'

/**
 * The keys are also the names that `typeNameOf` searches. The `Record` type makes a missing name a
 * type error.
 */
const FORMS: Record<QuestionTypeName, AnswerForm> = {
  MULTIPLE_CHOICE: 'options',
  TRUE_FALSE: 'options',
  LIKERT_SCALE: 'options',
  SORT: 'options',
  SHORT_TEXT: 'text',
  NUMBER: 'text',
  WORD_SEED: 'text',
  MATH_FORMULA: 'richText',
  LONG_TEXT: 'richText',
  CREATIVE_RESPONSE: 'card',
  CHOICE_MATRIX: 'parts',
  CHOICE_LISTS: 'parts',
  LABEL_AN_IMAGE: 'parts',
  CLOZE: 'parts',
}

/** What an answer to the question consists of. */
export function answerFormOf(question: Pick<Question, 'activityType'>): AnswerForm {
  const name = typeNameOf(question)
  // A question whose type isn't recognised is treated as one answered with plain text.
  return name ? FORMS[name] : 'text'
}

export function typeNameOf({ activityType }: Pick<Question, 'activityType'>): QuestionTypeName | undefined {
  return (Object.keys(FORMS) as QuestionTypeName[]).find((name) => QUESTION_TYPES[name].id === activityType?.id)
}
