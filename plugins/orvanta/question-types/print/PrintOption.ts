import { namesOf } from '#foundation/constants/namesOf.ts'
import type { ReadOnlyFlags } from '../registry/parts.ts'

export const PrintOption = namesOf('QUESTIONS_ONLY', 'ANSWERS_ONLY', 'QUESTIONS_ANSWERS')

/** What a print page tells the frame around it when it can't become ready. */
export const PRINT_FAILED = 'assessment-print-failed'

/** Anything but the two that name answers prints the questions only. */
export function toReadOnlyFlags(printOption?: string): ReadOnlyFlags {
  const hideNonAnswerKeys = printOption === PrintOption.ANSWERS_ONLY
  const showAnswerKeys = hideNonAnswerKeys || printOption === PrintOption.QUESTIONS_ANSWERS
  return { showAnswerable: true, showAnswerKeys, hideNonAnswerKeys }
}

/** The older address is made of `name=value` parts. */
export function readOlderAddress(params: readonly string[]) {
  const named = new URLSearchParams(params.join('&'))
  const withAnswers = named.get('hidequestions') === 'true' ? PrintOption.ANSWERS_ONLY : PrintOption.QUESTIONS_ANSWERS
  const printOption = named.get('showanswers') === 'true' ? withAnswers : PrintOption.QUESTIONS_ONLY
  return { assessmentId: named.get('itemId') ?? '', printOption }
}
