/*
 * Runs the grid edits on small grids in which the points tell the cells apart. `grid` builds
 * stored criteria and grooms them, and `pointsOf` shrinks a grid to one string per row, so '3210'
 * shows the order and the new cell at once. The cases share their fixtures, which works only as
 * long as edits return new grids and leave the given one alone.
 */
import { expect, test } from 'vitest'
import {
  changeCell,
  deleteColumn,
  deleteRow,
  type Edit,
  insertColumn,
  insertRow,
  setAdvanced,
  undelete,
} from './editGrid.ts'
import { groomRubric, toStoredRubric } from './groomRubric.ts'
import type { GroomedRubric } from './Rubric.ts'

/**
 * The first array becomes the header. Criteria and ratings are handed over in reverse, so the
 * expected strings come out only if grooming sorts by `sortSequence`.
 */
function grid(rows: number[][], more: Partial<GroomedRubric> = {}): GroomedRubric {
  const criteriaList = rows.map((values, row) => ({
    id: `r${row}`,
    header: row === 0,
    sortSequence: row,
    ratingList: values.map((value, column) => ({ id: `r${row}c${column}`, value, sortSequence: column })).reverse(),
  }))
  return { ...groomRubric({ criteriaList: criteriaList.reverse() }), ...more }
}

/**
 * Joined without a separator, so points must be single digits to stay readable.
 */
const pointsOf = ({ header, table }: GroomedRubric) =>
  [header, ...table.map(({ performance }) => performance)].map((cells) => cells.map(({ points }) => points).join(''))

const LEVELS = [3, 2, 1]
const PLAIN = grid([LEVELS, LEVELS, LEVELS])
/**
 * Ragged on purpose: three header columns over rows of two and four cells.
 */
const ADVANCED = grid([LEVELS, [5, 4], [7, 6, 5, 4]], { advanced: true })

// After the rubric come the active row and column, the command, the expected points and the
// expected active place. Deleting column 2 of three, for example, leaves columns 0 and 1, so
// column 1 becomes active; an inserted row is active at its criteria, column -1.
test.each<[string, GroomedRubric, number, number, (edit: Edit) => Edit | undefined, string[], number[]]>([
  [
    'a row takes the points of the active one',
    ADVANCED,
    0,
    1,
    (edit) => insertRow(edit, 1, 9),
    ['321', '54', '54', '7654'],
    [1, -1],
  ],
  ['a column goes into every row', PLAIN, -1, 2, (edit) => insertColumn(edit, 1, 9), ['3210', '3210', '3210'], [-1, 3]],
  ['but in advanced mode', ADVANCED, 1, 0, (edit) => insertColumn(edit, 0, 9), ['321', '54', '07654'], [1, 0]],
  ['after the last column its neighbour is active', PLAIN, 0, 2, deleteColumn, ['32', '32', '32'], [0, 1]],
  ['after the first, the next', ADVANCED, 1, 0, deleteColumn, ['321', '54', '654'], [1, 0]],
  ['after the last row the one above', PLAIN, 1, 2, deleteRow, ['321', '321'], [0, -1]],
])('%s', (_, rubric, row, column, command, points, active) => {
  const edit = command({ rubric, active: { row, column } })!
  expect([pointsOf(edit.rubric), [edit.active.row, edit.active.column]]).toEqual([points, active])
})

test.each([
  ['a row', PLAIN, deleteRow],
  ['a column', PLAIN, deleteColumn],
  ['a cell of the advanced mode', ADVANCED, deleteColumn],
])('%s comes back whole, beside what was written meanwhile', (_, rubric, command) => {
  const before = { rubric, active: { row: 1, column: 1 } }
  const { rubric: after } = command(before)!
  // Lies before the deleted row and column, so it is the same place in the grid before and after
  // the deletion.
  const written = { row: 0, column: 0 }
  const now = changeCell(after, written, { teacher: 'Clear' })
  expect(undelete(now, before, after)).toEqual(changeCell(rubric, written, { teacher: 'Clear' }))
  // One more row gives the grid another shape, so `undelete` must return the very same object,
  // which `toBe` checks.
  const other = insertRow({ rubric: now, active: written }, 0, 9)!.rubric
  expect(undelete(other, before, after)).toBe(other)
})

test('nothing is inserted or deleted without an active cell or while locked, and the last row and column stay', () => {
  const commands = [
    (edit: Edit) => insertRow(edit, 0, 9),
    (edit: Edit) => insertColumn(edit, 0, 9),
    deleteRow,
    deleteColumn,
  ]
  // Uses one number for both row and column, so -1 means that no cell is active.
  const offered = (rubric: GroomedRubric, at: number) =>
    commands.map((run) => !!run({ rubric, active: { row: at, column: at } }))
  expect(offered(PLAIN, -1)).toEqual([false, false, false, false])
  expect(offered({ ...PLAIN, usedInGradedAssignment: true }, 0)).toEqual([false, false, false, false])
  // With a single row and a single column both inserts work, but a deletion needs at least two.
  expect(offered(grid([[1], [1]]), 0)).toEqual([true, true, false, false])
})

test('switching the mode loses neither points nor cells, and storing keeps ragged rows', () => {
  // The row's zeros give way to the points of its columns, 3, 2 and 1.
  expect(pointsOf(setAdvanced(grid([LEVELS, [0, 0, 0]]), true, 9))).toEqual(['321', '321'])
  // The widest row has four cells, so the header gets a fourth column worth 0 and the shorter row
  // is filled up; then all rows take the header's points.
  expect(pointsOf(setAdvanced(ADVANCED, false, 9))).toEqual(['3210', '3210', '3210'])
  expect(groomRubric(toStoredRubric(ADVANCED)).table).toEqual(ADVANCED.table)
})
