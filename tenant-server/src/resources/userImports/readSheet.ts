import { isUtf8 } from 'node:buffer'
import { CsvError, parse } from 'csv-parse/sync'
import { refusal } from '../../http/refusal.ts'

const MOST_ROWS = 10_000

/** Where Windows-1252 differs from Latin-1, from 0x80 on. Some versions of Node.js take the one for the other. */
const WINDOWS_SIGNS = '€\u0081‚ƒ„…†‡ˆ‰Š‹Œ\u008dŽ\u008f\u0090‘’“”•–—˜™š›œ\u009džŸ'

export const importFault = (name: string): string => `config.uploader.errors.${name}`

export interface SheetRow<Column extends string> {
  /** As a spreadsheet shows it: the header is row 1, and empty rows count. */
  number: number
  /** Those that the file has and that aren't empty. */
  cells: Partial<Record<Column, string>>
  /** Its cells can't be told by the header. */
  isMisaligned: boolean
}

export interface Sheet<Column extends string> {
  rows: SheetRow<Column>[]
  /** The titles of columns that nobody asked for. */
  unknown: string[]
}

/** The rows of a CSV file, by the columns that its header names. One of the `keys` must be among them. */
export function readSheet<Column extends string>(
  bytes: Buffer,
  columns: Record<Column, string>,
  keys: readonly NoInfer<Column>[],
  fault = 'header',
): Sheet<Column> {
  const [header = [], ...records] = parseRecords(decode(bytes))
  const plain = (title: string) => title.toLowerCase().replace(/[\s_-]/g, '')
  const names = Object.keys(columns) as Column[]
  const places = header.map((title) => names.find((name) => plain(columns[name]) === plain(title)))
  if (!keys.some((key) => places.includes(key))) throw refusal(400, importFault(fault))
  const rows = records.flatMap((record, index) => {
    if (record.every((cell) => cell.trim() === '')) return []
    const cells: SheetRow<Column>['cells'] = {}
    for (const [place, name] of places.entries()) if (name && record[place]?.trim()) cells[name] = record[place].trim()
    return [{ number: index + 2, cells, isMisaligned: record.slice(header.length).some((cell) => cell.trim() !== '') }]
  })
  if (rows.length === 0) throw refusal(400, importFault('noRows'))
  if (rows.length > MOST_ROWS) throw refusal(400, importFault('tooManyRows'))
  const unknown = header.filter((_, place) => !places[place]).map((title) => title.trim())
  return { rows, unknown: [...new Set(unknown)].filter(Boolean) }
}

function decode(bytes: Buffer): string {
  if (bytes.includes(0)) throw refusal(400, importFault('notCsv'))
  if (isUtf8(bytes)) return bytes.toString('utf8').replace(/^\ufeff/, '')
  return bytes.toString('latin1').replace(/[\u0080-\u009f]/g, (sign) => WINDOWS_SIGNS.charAt(sign.charCodeAt(0) - 0x80))
}

function parseRecords(text: string): string[][] {
  const [header = ''] = text.split(/[\r\n]/, 1)
  const delimiter = header.split(';').length > header.split(',').length ? ';' : ','
  try {
    return parse(text, {
      delimiter,
      record_delimiter: ['\r\n', '\n', '\r'],
      relax_column_count: true,
      relax_quotes: true,
    })
  } catch (error) {
    // Its message quotes the file, passwords and all.
    if (error instanceof CsvError) throw refusal(400, importFault('notCsv'))
    throw error
  }
}
