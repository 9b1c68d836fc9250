import type { Question } from '#assessment/model/Question.ts'
import { sum } from '#foundation/utils/numbers.ts'
import { typeNameOf } from './answerFormOf.ts'
import { readBlanks } from './blanks.ts'
import { hasSlots } from './keyOptions.ts'
import { optionsOf } from './options.ts'
import { plainText } from './plainText.ts'
import { responsesOf, rowsOf } from './rows.ts'
import { slotKindOf } from './slots.ts'

/** Answers of one question. Its editor draws a field for each, and a text with fifty blanks has a hundred or two. */
const MOST_OPTIONS = 1500
/** Of a match list, whose editor draws the responses once for all rows. Fifty states with their capitals have 2500. */
const MOST_IN_LIST = 10_000
/** Blanks, markers, rows, or responses of a list. Pages draw each, also one without any answer. */
const MOST_PARTS = 500

/** Blanks beyond the slots. Editors give each blank its own, and every further one shows all choices of its slot again. */
const MOST_REPEATED = 20

/** Letters of the answers with which each typed one is compared. All countries in three spellings have seven thousand. */
const MOST_ACCEPTED = 70_000

/** Whether a question, as anybody may have written it, has more in it than a page can show. */
export function isEndlessQuestion(question: Question): boolean {
  return (
    rowsOf(question).length > MOST_PARTS ||
    hasEndlessOptions(question) ||
    countRepeated(question) > MOST_REPEATED ||
    countAccepted(question) > MOST_ACCEPTED
  )
}

function hasEndlessOptions(question: Question): boolean {
  const rows = rowsOf(question)
  const counts = [question, ...rows].map((part) => optionsOf(part).length)
  if (typeNameOf(question) !== 'CHOICE_LISTS') return sum(counts) > MOST_OPTIONS
  // Every row gets the responses of the first.
  const repeated = rows.length * responsesOf(question).length
  return Math.max(...counts) > MOST_PARTS || Math.max(sum(counts), repeated) > MOST_IN_LIST
}

function countRepeated(question: Question): number {
  if (typeNameOf(question) !== 'CLOZE') return 0
  // Of a question with both texts, pages show the blanks of one.
  const [shown = []] = [question.instructions, question.metadata?.clozeText]
    .map((text) => readBlanks(text ?? ''))
    .filter(({ length }) => length > 0)
  const slots = new Set(shown.map(({ clozeId, index }, at) => clozeId || (index ?? `unnamed ${at}`)))
  return shown.length - Math.min(slots.size, rowsOf(question).length)
}

function countAccepted(question: Question): number {
  const isTyped = hasSlots(question)
    ? slotKindOf(question) === 'SHORT_TEXT'
    : ['SHORT_TEXT', 'MATH_FORMULA'].includes(typeNameOf(question) ?? '')
  const parts = isTyped ? [question, ...(question.activities ?? [])] : []
  const texts = parts.flatMap((part) => optionsOf(part)).map(({ optionText }) => optionText)
  return texts.map(plainText).join('').length
}
