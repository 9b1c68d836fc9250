import type { QuestionOption } from '#assessment/model/Question.ts'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { formatNumber } from '#foundation/locale/formatNumber.ts'
import { plainText } from './plainText.ts'

/** An accepted answer as it is shown: a number as the page's language writes it, with its tolerance. */
export function keyText({ optionText = '', tolerance }: Omit<QuestionOption, 'id'>, typeId?: string): string {
  // An answer that was a number once keeps its tolerance, which counts for nothing else.
  if (typeId !== QUESTION_TYPES.NUMBER.id) return optionText
  const number = formatNumber(plainText(optionText))
  return tolerance ? `${number} ± ${formatNumber(tolerance)}` : number
}
