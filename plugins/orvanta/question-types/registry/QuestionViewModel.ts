// Kept for its names: nothing in the product uses this file.

import { activitySchema } from '#assessment/model/olderSchemas.ts'
import { QUESTION_ACTIVITY_TYPES } from '#assessment/model/QUESTION_ACTIVITY_TYPES.ts'
import type { Question, QuestionOption } from '#assessment/model/Question.ts'
import { translateOptionOrder } from '#foundation/locale/translateOptionOrder.ts'
import { build } from '#foundation/records/Schema.ts'
import { isCompound } from '../rules/isCompound.ts'
import { keyText } from '../rules/keyText.ts'

const { ACTIVITY_TYPE, trueFalseOptions } = QUESTION_ACTIVITY_TYPES

/** A question in the results. */
export const QuestionViewModel = build(
  activitySchema.extend({
    index: String,
    fullyLoaded: Boolean,
    scoringEnabled: Boolean,
    scoringClass: String,
    // Inside the method the bare name means the module's function below, so this does not call
    // itself.
    expectedAnswers(this: Question): string {
      return expectedAnswers(this)
    },
  }),
)

/** The key on one line of rich text. */
export function expectedAnswers(question: Question): string {
  const type = question.activityType?.id
  if (isCompound(type)) return (question.activities ?? []).map((row, index) => rowKey(row, index, type)).join(', ')
  // `flatMap` drops unmarked options but keeps each index from the full list. If only the third
  // option is correct, `optionKey` gets 2, not 0.
  const keys = (question.activityOptions ?? []).flatMap((option, index) =>
    option.correct ? optionKey(option, index, type) : [],
  )
  // `correctAnswer` counts only when no option is marked; with neither, the result is an empty
  // string.
  return keys.length > 0 ? keys.join(', ') : (question.correctAnswer ?? '')
}

/**
 * A second row with the correct texts "a" and "b" gives `2 = a, b`. A row without a marked option
 * still keeps its label, with nothing after the sign.
 */
function rowKey({ activityType, activityOptions = [] }: Question, index: number, type?: string): string {
  const label = activityType?.id === ACTIVITY_TYPE.MULTIPLE_CHOICE ? translateOptionOrder(index) : index + 1
  const field = type === ACTIVITY_TYPE.CHOICE_LIST ? 'displaySeqNumber' : 'optionText'
  const keys = activityOptions.filter(({ correct }) => correct).map((option) => option[field])
  return `${label} = ${keys.join(', ')}`
}

function optionKey(option: QuestionOption, index: number, type?: string): string {
  if (type === ACTIVITY_TYPE.MULTIPLE_CHOICE) return translateOptionOrder(index)
  if (type !== ACTIVITY_TYPE.TRUE_FALSE) return keyText(option, type)
  const { optionText = '' } = option
  // The lookup is in lower case, so "True" finds the key `true`. A text that is not in the table
  // is returned as written.
  return new Map(Object.entries(trueFalseOptions().TRUE_FALSE)).get(optionText.toLowerCase()) ?? optionText
}
