import type { QuestionOption } from '#assessment/model/Question.ts'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { formatNumber } from '#foundation/locale/formatNumber.ts'
import { plainText } from './plainText.ts'

/** An accepted answer as it is shown: a number as the page's language writes it, with its tolerance. */
export function keyText({ optionText = '', tolerance }: Omit<QuestionOption, 'id'>, typeId?: string): string {
  const text = typeId === QUESTION_TYPES.NUMBER.id ? formatNumber(plainText(optionText)) : optionText
  return tolerance ? `${plainText(text)} ± ${formatNumber(tolerance)}` : text
}
