import type { Question } from '#assessment/model/Question.ts'
import { translateOptionOrder } from '#foundation/locale/translateOptionOrder.ts'
import type { KeyOption } from '#tenant-server/contract/assessmentEngine.ts'
import { typeNameOf } from '../../rules/answerFormOf.ts'
import { onOneLine } from '../../rules/formulas/onOneLine.ts'
import { hasSlots } from '../../rules/keyOptions.ts'
import { keyText } from '../../rules/keyText.ts'
import { optionsOf } from '../../rules/options.ts'
import { labelledOptions } from '../../rules/trueFalseSets.ts'

/** One line of an answer or of a key. */
export interface AnswerLine {
  id: string
  label?: string
  /** Rich text. */
  text: string
  picture?: string
  status?: string
}

/** Options under the labels that the question gives them: letters, or for a Sort their places in the list. */
export function toOptionLines(question: Question, options: readonly KeyOption[]): AnswerLine[] {
  const type = typeNameOf(question)
  return options.map((option, index) => {
    const place = optionsOf(question).findIndex(({ id }) => id === option.id)
    const label = type === 'TRUE_FALSE' ? labelledOptions(question)[place]?.optionText : undefined
    return {
      id: option.id,
      label: type === 'SORT' ? `${index + 1}.` : type === 'MULTIPLE_CHOICE' ? translateOptionOrder(place) : undefined,
      text: label ?? keyText(option, question.activityType?.id),
      picture: option.metadata?.resourceUrl,
    }
  })
}

/** A slot goes by its number, a row by its text. */
export function labelOfPart(question: Question, part: Question, index: number): string {
  return hasSlots(question) ? `${index + 1}.` : `${onOneLine(part.instructions) || index + 1}:`
}

/** The key of each row or slot, on a line of its own. */
export function toPartKeyLines(question: Question, keyOf: (part: Question) => readonly KeyOption[]): AnswerLine[] {
  return (question.activities ?? []).map((part, index) => ({
    id: part.id,
    label: labelOfPart(question, part, index),
    text: keyOf(part)[0]?.optionText ?? '',
  }))
}
