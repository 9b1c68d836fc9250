import { parse } from 'csv-parse/sync'
import { delimiterOf } from './delimiterOf.ts'

/** The rows of a CSV file's text, and what parts their cells. Nothing where a quotation mark is never closed. */
export function parseCsv(text: string): { delimiter: string; rows: string[][] } | undefined {
  const delimiter = delimiterOf(text)
  try {
    const rows = parse(text, {
      delimiter,
      record_delimiter: ['\r\n', '\n', '\r'],
      relax_column_count: true,
      relax_quotes: true,
    })
    return { delimiter, rows: rows.map((cells) => cells.map((cell) => cell.trim())) }
  } catch {
    return undefined
  }
}
