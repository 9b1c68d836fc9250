import { readFile } from 'node:fs/promises'
import { MOST_IN_ASSESSMENT } from '#common/entities/MOST_IN_ASSESSMENT.ts'
import { type NumberSigns, numberSigns, UNKNOWN_SIGNS } from '#foundation/locale/numberSigns.ts'
import { toStoredNumber } from '#foundation/locale/readNumber.ts'
import { toHtml } from '#question-types/rules/plainText.ts'
import type { TABLE_QUESTION_TYPES } from '../../../../contract/imports.ts'
import { MESSAGE_KEYS } from '../../../../contract/paths.ts'
import { decodeCsv } from '../../../csv/decodeCsv.ts'
import { parseCsv } from '../../../csv/parseCsv.ts'
import { refusal } from '../../../http/refusal.ts'
import { type Draft, isChoiceOfFittingSize, MOST_QUESTIONS, type Reading } from './Draft.ts'

export type TableQuestionType = (typeof TABLE_QUESTION_TYPES)[number]

/** The answers of a row, or what is wrong with them. */
type Answers = Draft['options'] | 'cells' | 'no.correct' | 'options' | 'no.answer' | 'no.number'

/** The questions of a CSV file, whose first row names its columns. For a worker thread. */
export async function readQuestionTable(path: string, type: TableQuestionType, language?: string): Promise<Reading> {
  const text = decodeCsv({ bytes: await readFile(path), language })
  const table = text === undefined ? undefined : parseCsv(text)
  if (!table) return { drafts: [], reasons: [{ key: 'error.import.table.unreadable' }] }
  const { rows, delimiter } = table
  const isChoice = type === 'MULTIPLE_CHOICE'
  const columns = rows[0]?.map((name) => name.toLowerCase()) ?? []
  if (!['question', isChoice ? 'correct' : 'answer'].every((name) => columns.includes(name))) {
    const at = isChoice ? 'question, correct, A, B, …' : 'question, answer'
    return { drafts: [], reasons: [{ key: 'error.import.table.columns', at }] }
  }
  const filled = rows
    .map((cells, index) => ({ cells, at: index + 1 }))
    .filter(({ cells, at }) => at > 1 && cells.some(Boolean))
  if (filled.length > MOST_QUESTIONS) return { drafts: [], reasons: [{ key: 'error.import.too.many.questions' }] }

  const answers = filled.flatMap(({ cells }) => cells.slice(columns.indexOf('answer')))
  if (answers.filter(Boolean).length > MOST_IN_ASSESSMENT.options) throw refusal(400, MESSAGE_KEYS.fileTooLarge)
  const written = languageOfNumbers(answers, delimiter, language)
  const signs = written === undefined ? UNKNOWN_SIGNS : numberSigns(written)
  const reading: Reading = { drafts: [], reasons: [] }
  for (const { cells, at } of filled) {
    const question = cells[columns.indexOf('question')]
    const options = isChoice ? readChoices(columns, cells) : readAccepted(columns, cells, type, signs)
    if (!question) reading.reasons.push({ key: 'error.import.row.no.question', at })
    else if (typeof options === 'string') reading.reasons.push({ key: `error.import.row.${options}`, at })
    else {
      const text = toParagraphs(question)
      reading.drafts.push({ type: type === 'MATH' ? 'MATH_FORMULA' : type, text, options, language: written })
    }
  }
  return reading
}

/**
 * In which language a table writes its numbers, where that is clear. Semicolons part the cells where commas are decimal
 * signs, and commas where points are. On a page of the other kind, the numbers themselves must tell.
 */
function languageOfNumbers(answers: string[], delimiter: string, language = ''): string | undefined {
  const { decimal } = numberSigns(language)
  if ((decimal === ',') === (delimiter === ';')) return language
  if (delimiter === ';') return undefined
  const shown = new Set(answers.flatMap(decimalSignOf))
  if (shown.size === 1) return shown.has(decimal) ? language : 'en'
  return shown.size === 0 && !answers.some((text) => /\d,\d/.test(text)) ? 'en' : undefined
}

/** The decimal sign of what is the same number in every language. */
const decimalSignOf = (text: string) =>
  toStoredNumber(text, UNKNOWN_SIGNS).includes('.') ? (text.match(/[.,]/g)?.slice(-1) ?? []) : []

function readChoices(columns: string[], cells: string[]): Answers {
  // A comma that was typed without quotation marks would give the later answers the letters of others.
  // Spreadsheets fill the header up with empty cells.
  if (cells.slice(columns.findLastIndex(Boolean) + 1).some(Boolean)) return 'cells'
  const given = columns.flatMap((letter, index) =>
    /^[a-z]$/.test(letter) && cells[index] ? [{ letter, text: cells[index] }] : [],
  )
  const correct = [...(cells[columns.indexOf('correct')] ?? '').toLowerCase().replace(/[\s,;+/&]/g, '')]
  const options = given.map(({ letter, text }) => ({ text: toParagraphs(text), correct: correct.includes(letter) }))
  if (!isChoiceOfFittingSize(options)) return 'options'
  return correct.length > 0 && correct.every((one) => given.some(({ letter }) => letter === one))
    ? options
    : 'no.correct'
}

function readAccepted(columns: string[], cells: string[], type: TableQuestionType, signs: NumberSigns): Answers {
  const answers = cells.filter(
    (cell, index) => cell && index >= columns.indexOf('answer') && columns[index] !== 'question',
  )
  if (answers.length === 0) return 'no.answer'
  if (type !== 'NUMBER') return answers.map((text) => ({ text: toHtml(text), correct: true }))
  const numbers = answers.map((text) => toStoredNumber(text, signs))
  return numbers.includes('') ? 'no.number' : numbers.map((text) => ({ text, correct: true }))
}

function toParagraphs(text: string): string {
  return text
    .split(/\r?\n/)
    .map((line) => `<p>${toHtml(line)}</p>`)
    .join('')
}
