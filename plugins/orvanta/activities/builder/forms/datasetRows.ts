import type { DatasetCell } from '../../document/LearningActivity.ts'
import type { RowMove } from './DatasetConfig.ts'

type Row = DatasetCell[]

const hasValue = (cell?: DatasetCell) => Object.values(cell ?? {}).some((field) => (field ?? '') !== '')

/** How many rows there are up to the last one with something in its first `columns` cells. */
export function countContentRows(rows: Row[] = [], columns = Number.POSITIVE_INFINITY): number {
  return rows.findLastIndex((row) => row.slice(0, columns).some(hasValue)) + 1
}

export function withoutTrailingRows(rows: Row[]): Row[] {
  return rows.slice(0, countContentRows(rows))
}

/** The other rows stay the same lists, by which the table knows that they needn't be drawn again. */
export function withCell(rows: Row[], row: number, column: number, cell: DatasetCell): Row[] {
  const cells = rows[row] ?? []
  const changed = Array.from({ length: Math.max(cells.length, column + 1) }, (_, place) => cells[place] ?? {})
  return Array.from({ length: Math.max(rows.length, row + 1) }, (_, place) =>
    place === row ? changed.with(column, cell) : (rows[place] ?? []),
  )
}

/** Also for lists that run beside the rows. One that comes back is `deleted`. */
export function moveRow<Item>(items: Item[], { from, to }: RowMove, deleted?: Item): Item[] {
  const [others, moved] =
    from === undefined ? [items, [deleted!]] : [items.toSpliced(from, 1), items.slice(from, from + 1)]
  return to === undefined ? others : others.toSpliced(to, 0, ...moved)
}

export function swapColumns(rows: Row[]): Row[] {
  return rows.map(([first = {}, second = {}, ...others]) => [second, first, ...others])
}
