import { type CsvFile, decodeCsv } from '../../csv/decodeCsv.ts'
import { parseCsv } from '../../csv/parseCsv.ts'
import { refusal } from '../../http/refusal.ts'

const MOST_ROWS = 10_000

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

/** The rows of a CSV file, by the columns that its header names. One of the `keys` must be among them. For a worker thread. */
export function readSheet<Column extends string>(
  file: CsvFile,
  columns: Record<Column, string>,
  keys: readonly NoInfer<Column>[],
  fault = 'header',
): Sheet<Column> {
  // Between threads it becomes a plain list of bytes.
  const bytes = Buffer.from(file.bytes)
  const text = decodeCsv({ ...file, bytes })
  if (text === undefined) throw refusal(400, importFault(bytes.includes(0) ? 'notCsv' : 'letters'))
  const all = parseCsv(text)?.rows
  if (!all) throw refusal(400, importFault('notCsv'))
  const top = all.findIndex((record) => record.some(Boolean))
  const [header = [], ...records] = all.slice(Math.max(0, top))
  const plain = (title: string) => title.toLowerCase().replace(/[\s_-]/g, '')
  const names = Object.keys(columns) as Column[]
  const places = header.map((title) => names.find((name) => plain(columns[name]) === plain(title)))
  if (!keys.some((key) => places.includes(key))) throw refusal(400, importFault(fault))
  const rows = records.flatMap((record, index) => {
    if (!record.some(Boolean)) return []
    const cells: SheetRow<Column>['cells'] = {}
    // By the row's own cells: a header may have a million, and a hundred thousand rows one each.
    for (const [place, cell] of record.entries()) {
      const name = places[place]
      if (name && cell) cells[name] = cell
    }
    return [{ number: top + index + 2, cells, isMisaligned: record.slice(header.length).some(Boolean) }]
  })
  if (rows.length === 0) throw refusal(400, importFault('noRows'))
  if (rows.length > MOST_ROWS) throw refusal(400, importFault('tooManyRows'))
  const unknown = header.filter((title, place) => title && !places[place])
  return { rows, unknown: [...new Set(unknown)] }
}
