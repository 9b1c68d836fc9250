import { stringify } from 'csv-stringify/sync'
import { cellSign, numberSigns } from '#foundation/locale/numberSigns.ts'
import { FileAnswer } from '../http/FileAnswer.ts'

type Cell = string | number | null | undefined

const FORMULA = /^[\t\r]|^\s*[=+\-@＝＋－＠]/
/** The same behind a sign at which another spreadsheet may part the cell; within a line, quotes don't keep it from that. */
const LATER_FORMULA = /([;,\t\r\n] *)(?=[=@＝＠]|[+-][^;,\t\r\n]*(?:\||\w\())/g
const NUMBER = /^[+-]?\d+([.,]\d+)?$/

/**
 * Answers rows as a file that spreadsheets of this language open. Users write the cells, so none of them can be a formula.
 */
export function csvAnswer(name: string, rows: readonly (readonly Cell[])[], language?: string): FileAnswer {
  return new FileAnswer('text/csv; charset=utf-8', toCsv(rows, language), { name })
}

export function toCsv(rows: readonly (readonly Cell[])[], language?: string): Buffer {
  const { decimal } = numberSigns(language)
  // A spreadsheet would take another decimal sign for that of a date: 2.5 is the second of May.
  const number = (value: number) => String(value).replace('.', decimal)
  const string = (text: string) =>
    (FORMULA.test(text) && !NUMBER.test(text) ? `'${text}` : text).replace(LATER_FORMULA, "$1'")
  // Some spreadsheets part cells at semicolons too; and all need the mark to take the file for UTF-8.
  return Buffer.from(
    stringify([...rows], {
      bom: true,
      delimiter: cellSign(language),
      record_delimiter: 'windows',
      quoted_match: /[;\t\r\n]|,(?!\d+$)/,
      cast: { string, number },
    }),
  )
}
