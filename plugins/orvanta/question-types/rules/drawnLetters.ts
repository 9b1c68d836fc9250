import type { Question } from '#assessment/model/Question.ts'
import { sum } from '#foundation/utils/numbers.ts'
import { typeNameOf } from './answerFormOf.ts'
import { rowsOf } from './rows.ts'

/** Each text takes as long to draw as so many letters, even an empty one. So does a cell of a matrix. */
const LETTERS_OF_TEXT = 300

/** How much a page draws of a question that is only read, in letters. */
export function drawnLetters(question: Question): number {
  const parts = [question, ...rowsOf(question)]
  // A match list shows the responses once, although each row has its own.
  const answered = typeNameOf(question) === 'CHOICE_LISTS' ? parts.slice(0, 2) : parts
  const texts = [
    question.metadata?.clozeText,
    ...parts.map(({ instructions }) => instructions),
    ...answered.flatMap(({ activityOptions }) => activityOptions ?? []).map(({ optionText }) => optionText),
  ]
  return sum(texts.map((text) => LETTERS_OF_TEXT + (text?.length ?? 0)))
}
