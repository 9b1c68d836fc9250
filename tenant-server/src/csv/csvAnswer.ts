import { stringify } from 'csv-stringify/sync'
import { FileAnswer } from '../http/FileAnswer.ts'

type Cell = string | number | null | undefined

const FORMULA = /^[\t\r]|^\s*[=+\-@＝＋－＠]/
const NUMBER = /^[+-]?\d+([.,]\d+)?$/

/** Answers rows as a file that spreadsheets open. Users write the cells, so none of them can be a formula. */
export function csvAnswer(name: string, rows: readonly (readonly Cell[])[]): FileAnswer {
  return new FileAnswer('text/csv; charset=utf-8', toCsv(rows), { name })
}

export function toCsv(rows: readonly (readonly Cell[])[]): Buffer {
  const string = (text: string) => (FORMULA.test(text) && !NUMBER.test(text) ? `'${text}` : text)
  // Some spreadsheets part cells at semicolons too; and all need the mark to take the file for UTF-8.
  return Buffer.from(
    stringify([...rows], { bom: true, record_delimiter: 'windows', quoted_match: /[;\t\r\n]/, cast: { string } }),
  )
}
