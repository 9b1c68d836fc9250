import { withColumnPoints } from './groomRubric.ts'
import type { GroomedRubric, HeaderColumn, PerformanceCell, RubricRow } from './Rubric.ts'

/** The header is row -1, and the criteria are column -1. */
export interface Place {
  row: number
  column: number
}

export const NOWHERE: Place = { row: -1, column: -1 }

/** A changed grid, and the cell that is active in it. */
export interface Edit {
  rubric: GroomedRubric
  active: Place
}

export function emptyRow(columns: readonly { points: number }[], now: number): RubricRow {
  return {
    criteria: { tmpId: now, teacher: '', student: '' },
    performance: columns.map(({ points }, index) => emptyCell(now + index, points)),
  }
}

/** An offset of 0 inserts above the active row, 1 below it. */
export function insertRow({ rubric, active }: Edit, offset: number, now: number): Edit | undefined {
  const model = rubric.table[active.row]
  if (!model || rubric.usedInGradedAssignment) return undefined
  const row = active.row + offset
  const table = rubric.table.toSpliced(row, 0, emptyRow(model.performance, now))
  return { rubric: { ...rubric, table }, active: { row, column: -1 } }
}

export function deleteRow({ rubric, active }: Edit): Edit | undefined {
  if (active.row < 0 || rubric.table.length < 2 || rubric.usedInGradedAssignment) return undefined
  const table = rubric.table.toSpliced(active.row, 1)
  return { rubric: { ...rubric, table }, active: { row: Math.min(active.row, table.length - 1), column: -1 } }
}

/** An offset of 0 inserts before the active column, 1 after it. In advanced mode only the active row gets a cell. */
export function insertColumn(edit: Edit, offset: number, now: number): Edit | undefined {
  const { rubric, active } = edit
  if (!countColumns(edit)) return undefined
  const column = active.column + offset
  const header = rubric.advanced ? rubric.header : rubric.header.toSpliced(column, 0, emptyColumn(now))
  const table = changeCells(edit, (cells, row) => cells.toSpliced(column, 0, emptyCell(now + row)))
  return { rubric: { ...rubric, header, table }, active: { ...active, column } }
}

export function deleteColumn(edit: Edit): Edit | undefined {
  const { rubric, active } = edit
  const count = countColumns(edit)
  if (count < 2) return undefined
  const header = rubric.advanced ? rubric.header : rubric.header.toSpliced(active.column, 1)
  const table = changeCells(edit, (cells) => cells.toSpliced(active.column, 1))
  return { rubric: { ...rubric, header, table }, active: { ...active, column: Math.min(active.column, count - 2) } }
}

/** What a deletion took comes back into the grid as it is by now. Nothing changes once that has another shape. */
export function undelete(now: GroomedRubric, { rubric: before, active }: Edit, after: GroomedRubric): GroomedRubric {
  if (shapeOf(now) !== shapeOf(after)) return now
  const { row, column } = active
  if (before.table.length > after.table.length)
    return { ...now, table: now.table.toSpliced(row, 0, before.table[row]!) }
  const header = now.advanced ? now.header : now.header.toSpliced(column, 0, before.header[column]!)
  const cells = (index: number) => before.table[index]!.performance.slice(column, column + 1)
  const table = changeCells({ rubric: now, active }, (left, index) => left.toSpliced(column, 0, ...cells(index)))
  return { ...now, header, table }
}

const shapeOf = ({ advanced, header, table }: GroomedRubric) =>
  [advanced, header.length, ...table.map(({ performance }) => performance.length)].join()

/** Takes texts, points or the standard of the cell at that place. */
export function changeCell(rubric: GroomedRubric, { row, column }: Place, changes: object): GroomedRubric {
  if (row < 0) return { ...rubric, header: rubric.header.with(column, { ...rubric.header[column]!, ...changes }) }
  const { criteria, performance } = rubric.table[row]!
  const changed =
    column < 0
      ? { criteria: { ...criteria, ...changes }, performance }
      : { criteria, performance: performance.with(column, { ...performance[column]!, ...changes }) }
  return { ...rubric, table: rubric.table.with(row, changed) }
}

/** Into advanced mode the cells take their columns' points. On the way back the grid grows to its widest row. */
export function setAdvanced(rubric: GroomedRubric, advanced: boolean, now: number): GroomedRubric {
  if (advanced === Boolean(rubric.advanced)) return rubric
  if (advanced) return { ...withColumnPoints(rubric), advanced }
  const columns = Array.from({
    length: Math.max(rubric.header.length, ...rubric.table.map((row) => row.performance.length)),
  })
  const header = columns.map((_, index) => rubric.header[index] ?? emptyColumn(now + index))
  const table = rubric.table.map(({ criteria, performance }) => ({
    criteria,
    performance: columns.map((_, index) => performance[index] ?? emptyCell(now + index)),
  }))
  return withColumnPoints({ ...rubric, advanced, header, table })
}

/** Of the row in which a column is active; 0 while none is, or none may be changed. */
function countColumns({ rubric, active }: Edit): number {
  if (active.column < 0 || rubric.usedInGradedAssignment) return 0
  return (rubric.advanced ? rubric.table[active.row]?.performance.length : rubric.header.length) ?? 0
}

function changeCells({ rubric, active }: Edit, change: (cells: PerformanceCell[], row: number) => PerformanceCell[]) {
  return rubric.table.map((row, index) =>
    rubric.advanced && index !== active.row ? row : { ...row, performance: change(row.performance, index) },
  )
}

const emptyCell = (tmpId: number, points = 0): PerformanceCell => ({ tmpId, teacher: '', student: '', points })
const emptyColumn = (tmpId: number): HeaderColumn => ({ tmpId, rating: '', points: 0 })
