import type { Question } from '#assessment/model/Question.ts'
import { sum } from '#foundation/utils/numbers.ts'
import { optionsOf } from './options.ts'
import { responsesOf, rowsOf } from './rows.ts'

/** Each text takes as long to draw as so many letters, even an empty one. */
const LETTERS_OF_TEXT = 300

/** How much a page draws of a question that is only read, in letters. */
export function drawnLetters(question: Question): number {
  const rows = rowsOf(question)
  const texts = [
    question.metadata?.clozeText,
    ...[question, ...rows].map(({ instructions }) => instructions),
    ...[...optionsOf(question), ...responsesOf(question)].map(({ optionText }) => optionText),
  ]
  return sum(texts.map((text) => LETTERS_OF_TEXT + (text?.length ?? 0)))
}
