import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import type { ActivityProblem, BuilderBlob, DatasetCell } from './LearningActivity.ts'

export interface TableLimits {
  TEXT: { CHARACTER_LIMIT: { MAX: number } }
  ROWS: { MIN: number; MAX: number }
}

/** Checks a table in which every row that is begun must have something in each of the columns. */
export function checkRows(blob: BuilderBlob, columns: number[], { TEXT, ROWS }: TableLimits): ActivityProblem[] {
  const { emptyCell, tooLong, noRows, tooFewRows, tooManyRows } = lang.activity.problems
  const limit = TEXT.CHARACTER_LIMIT.MAX
  const rows = listBegunRows(blob, columns)
  const problems = rows.flatMap(({ row, cells }) =>
    columns.flatMap((column): ActivityProblem[] => {
      const cell = cells[column]
      if (!isFilled(cell)) return [{ row, column, message: stringFormat(emptyCell, row + 1, column + 1) }]
      if (countLetters(cell?.text ?? '') > limit)
        return [{ row, column, message: stringFormat(tooLong, row + 1, limit) }]
      return []
    }),
  )
  if (rows.length < ROWS.MIN) problems.push({ message: ROWS.MIN === 1 ? noRows : stringFormat(tooFewRows, ROWS.MIN) })
  const played = countPlayedRows(blob, rows.length)
  if (played > ROWS.MAX) problems.push({ message: stringFormat(tooManyRows, ROWS.MAX) })
  else if (played < ROWS.MIN && rows.length >= ROWS.MIN) {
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

/** As a reader counts them: a letter with its marks is one. */
function countLetters(text: string): number {
  return [...new Intl.Segmenter().segment(text)].length
}
