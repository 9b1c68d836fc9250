import type { Question } from '#assessment/model/Question.ts'
import { newTempId } from '#assessment/model/tempIds.ts'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { markOnly, newOption, optionsOf, withOptions, without } from './options.ts'

/** The rows of a choice matrix or a match list, or the slots of a picture or a text. */
export function rowsOf(question: Question): Question[] {
  return question.activities ?? []
}

export function withRows(question: Question, rows: readonly Question[], firstNumber = 1): Question {
  return { ...question, activities: rows.map((row, index) => ({ ...row, sortSeq: firstNumber + index })) }
}

export function mapRows(question: Question, change: (row: Question, index: number) => Question): Question {
  return { ...question, activities: rowsOf(question).map(change) }
}

export function changeRow(question: Question, index: number, change: Partial<Question>): Question {
  return mapRows(question, (row, at) => (at === index ? { ...row, ...change } : row))
}

export function removeRow(question: Question, index: number): Question {
  return withRows(question, without(rowsOf(question), index))
}

/** The columns of a matrix or the responses of a match list. Every row holds its own copy of them. */
export function responsesOf(question: Question) {
  return optionsOf(rowsOf(question)[0])
}

/** An empty row with the responses of the others. */
export function addRow(question: Question): Question {
  const row = { id: newTempId(), activityType: { id: QUESTION_TYPES.MULTIPLE_CHOICE.id }, instructions: '' }
  const responses = responsesOf(question).map(({ optionText }) => newOption({ optionText }))
  return withRows(question, [...rowsOf(question), withOptions(row, responses)])
}

/** Gives every row the texts of the first row's responses, no more and no fewer. Marks stay in their places. */
export function repeatResponses(question: Question): Question {
  const responses = responsesOf(question)
  return mapRows(question, (row) => {
    const own = optionsOf(row)
    const repeated = responses.map(({ optionText }, index) => ({ ...(own[index] ?? newOption()), optionText }))
    return withOptions(row, repeated)
  })
}

/** The place of a row's correct response, or -1. */
export function matchOf(row: Question): number {
  return optionsOf(row).findIndex(({ correct }) => correct)
}

/** With `exclusive` a row that had this response loses it. */
export function setMatch(question: Question, row: number, response: number, { exclusive = false } = {}): Question {
  return mapRows(question, (each, index) => {
    if (index === row) return markOnly(each, response)
    return exclusive && matchOf(each) === response ? markOnly(each, -1) : each
  })
}

/** Whether one response is the match of several rows. */
export function repeatsMatches(question: Question): boolean {
  const matches = rowsOf(question)
    .map(matchOf)
    .filter((match) => match >= 0)
  return new Set(matches).size < matches.length
}

/** Of the rows that share a response only the first keeps it. */
export function dropRepeatedMatches(question: Question): Question {
  const matches = rowsOf(question).map(matchOf)
  return mapRows(question, (row, index) => (matches.indexOf(matches[index]!) < index ? markOnly(row, -1) : row))
}
