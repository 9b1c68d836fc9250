import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import type { ActivityProblem, BuilderBlob, DatasetCell } from './LearningActivity.ts'
import { hasMoreLetters } from './letters.ts'

export interface TableLimits {
  TEXT: { CHARACTER_LIMIT: { MAX: number } }
  ROWS: { MIN: number; MAX: number }
}

/** A column that asks for more, or less, than a text or a picture. */
export interface ColumnRule {
  column: number
  /** A picture that another game has left there doesn't fill it. */
  isText?: boolean
  isOptional?: boolean
  /** What else is wrong with the cell's text: a sentence with {0} for the row. */
  check?(text: string, cell: DatasetCell): string | undefined
}

/** Checks a table in which every row that is begun must have something in each of the columns. */
export function checkRows(blob: BuilderBlob, columns: (number | ColumnRule)[], limits: TableLimits): ActivityProblem[] {
  const { emptyCell, tooLong, noRows, tooFewRows, tooManyRows } = lang.activity.problems
  const { TEXT, ROWS } = limits
  const limit = TEXT.CHARACTER_LIMIT.MAX
  const rules = columns.map((column): ColumnRule => (typeof column === 'number' ? { column } : column))
  const rows = listBegunRows(
    blob,
    rules.map(({ column }) => column),
  )
  const problems = rows.flatMap(({ row, cells }) =>
    rules.flatMap(({ column, isText, isOptional, check }, place): ActivityProblem[] => {
      const cell = cells[column] ?? {}
      const text = cell.text ?? ''
      const isEmpty = !isOptional && !isFilled(isText ? { text } : cell)
      // The teacher doesn't see a relationship as a column.
      if (isEmpty) return [problemAt(row, column, emptyCell, place + 1)]
      if (hasMoreLetters(text, limit)) return [problemAt(row, column, tooLong, limit)]
      const fault = check?.(text, cell)
      return fault ? [problemAt(row, column, fault)] : []
    }),
  )
  if (rows.length < ROWS.MIN) problems.push({ message: ROWS.MIN === 1 ? noRows : stringFormat(tooFewRows, ROWS.MIN) })
  const played = countPlayedRows(blob, rows.length)
  if (played > ROWS.MAX) {
    const surplus = problemAt(rows[ROWS.MAX]!.row, rules[0]!.column, lang.activity.problems.tooManyStoredRows, ROWS.MAX)
    problems.push(blob.randomizeItems === false ? surplus : { message: stringFormat(tooManyRows, ROWS.MAX) })
  } else if (played < ROWS.MIN && rows.length >= ROWS.MIN) {
    problems.push({ message: stringFormat(lang.activity.problems.tooFewPlayed, ROWS.MIN) })
  }
  return problems
}

/** The rows that hold something in one of the columns, each with its place in the table. */
export function listBegunRows(blob: BuilderBlob, columns: number[]): { row: number; cells: DatasetCell[] }[] {
  return (blob.content ?? [])
    .map((cells, row) => ({ row, cells }))
    .filter(({ cells }) => columns.some((column) => isFilled(cells[column])))
}

export function isFilled(cell?: { text?: string | null; image?: string | null }): boolean {
  return Boolean(cell?.text?.trim() || cell?.image)
}

/** How many of a table's rows a game takes. No number, or 0, means all. */
export function countPlayedRows({ randomizeItems, numberOfItemsToUse }: BuilderBlob, rowCount: number): number {
  const wanted = randomizeItems === false ? 0 : Number(numberOfItemsToUse)
  return wanted > 0 ? Math.min(wanted, rowCount) : rowCount
}

/** The sentence has {0} for the row, and then the values. */
export function problemAt(row: number, column: number, sentence: string, ...values: unknown[]): ActivityProblem {
  return { row, column, message: stringFormat(sentence, row + 1, ...values) }
}

/** Names each cell that has the key of one in an earlier row. An empty key is passed over. */
export function checkRepeats(blob: BuilderBlob, columns: number[], keyOf: (cell: DatasetCell) => string) {
  const firstRows = new Map<string, number>()
  return listBegunRows(blob, columns).flatMap(({ row, cells }) =>
    columns.flatMap((column) => {
      const key = isFilled(cells[column]) && keyOf(cells[column]!)
      if (!key) return []
      const first = firstRows.get(key) ?? row
      firstRows.set(key, first)
      return first < row ? [problemAt(row, column, lang.activity.problems.repeated, first + 1)] : []
    }),
  )
}

/** The same for cells that look alike. */
export function lookOf({ text, image }: Pick<DatasetCell, 'text' | 'image'>): string {
  return JSON.stringify([text?.trim().normalize() ?? '', image || ''])
}
