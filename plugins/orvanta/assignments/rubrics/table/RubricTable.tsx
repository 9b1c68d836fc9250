/*
 * Draws a rubric, stored or groomed, as a grid that can be read or, with a renderCell from
 * outside, edited. RubricTable grooms it first, then draws the head and one block of lines for
 * each criterion. Each cell is described as a ShownCell and passed to renderCell, which is
 * CellText by default. Places count from 0, with row -1 for the levels and column -1 for the
 * criteria, and the same numbers decide which cell is marked active.
 */
import '../rubrics.css'
import clsx from 'clsx'
import type { CSSProperties, ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import { NOWHERE, type Place } from '../model/editGrid.ts'
import { groomRubric } from '../model/groomRubric.ts'
import { type GroomedRubric, keyOf, type Rubric, type RubricRow, type RubricView } from '../model/Rubric.ts'
import { greatestPoints } from '../model/rubricPoints.ts'

/** A cell as it is drawn in one view. The header has only the teacher's. */
export interface ShownCell extends Place {
  view: RubricView
  text: string
  /** Where it has points of its own: in the header, and in advanced mode. */
  points?: number
  /** On a row's first criteria cell. */
  criteria?: RubricRow['criteria']
}

export interface RubricTableProps {
  rubric: Rubric | GroomedRubric
  visibleViews?: readonly RubricView[]
  active?: Place
  /** The editor gives fields; without them the table can only be read, and brings no editor's code along. */
  renderCell?: (cell: ShownCell) => ReactNode
}

/** A rubric's grid: the levels above, and for each criterion a line in each view. */
export function RubricTable(props: RubricTableProps) {
  const { visibleViews = ['teacher'], active = NOWHERE, renderCell = (cell) => <CellText {...cell} /> } = props
  // A stored rubric is sorted and split here on every render, while a groomed one is taken as it
  // is, so the editor's own rows and keys reach the cells.
  const { header, table, advanced } = groomRubric(props.rubric)
  const texts = lang.rubric.builder.table
  // The stylesheet gets this as --columns. Rows of 3 and 5 cells give 5; a table without rows
  // gives 1, as Math.max would otherwise return -Infinity.
  const widest = Math.max(1, ...table.map(({ performance }) => performance.length))
  const isActive = ({ row, column }: Place) => row === active.row && column === active.column

  // The key is taken out first because React wants it on the element itself; the rest is the
  // ShownCell.
  const renderCells = (cells: (ShownCell & { key?: string | number })[]) => (
    <table className="performance-table" role="presentation">
      <tbody>
        <tr>
          {cells.map(({ key, ...cell }) => (
            <td key={key} className={clsx('performance', isActive(cell) && 'state-active')}>
              {renderCell(cell)}
            </td>
          ))}
        </tr>
      </tbody>
    </table>
  )

  // One criterion in one view. What belongs to the whole row, such as its points, its standards
  // and its maximum, goes with the first visible view, so that a second line does not repeat it.
  // The maximum cell spans the lines of all visible views for the same reason.
  const renderLine = ({ criteria, performance }: RubricRow, row: number, view: RubricView) => {
    const isFirst = view === visibleViews[0]
    return (
      <tr key={view} className={`${view}-row`}>
        <td className={clsx('criteria', isActive({ row, column: -1 }) && 'state-active')}>
          {!isFirst && <small>{texts.column.student}</small>}
          {renderCell({ row, column: -1, view, text: criteria[view], criteria: isFirst ? criteria : undefined })}
        </td>
        <td className="performance-cell">
          {renderCells(
            performance.map((cell, column) => ({
              ...{ key: keyOf(cell), row, column, view, text: cell[view] },
              points: advanced && isFirst ? cell.points : undefined,
            })),
          )}
        </td>
        {isFirst && (
          <td className="max-cell" rowSpan={visibleViews.length}>
            {advanced && <small>{texts.column.max}</small>}
            {advanced && <Greatest cells={performance} />}
          </td>
        )}
      </tr>
    )
  }

  // Outside advanced mode the points stand once in the head, with the greatest of them as maximum;
  // in advanced mode the head has no levels and each row shows its own maximum. A tbody for each
  // criterion holds its lines together and lets them use the view as key.
  return (
    <table className="rubric-table" style={{ '--columns': widest } as CSSProperties}>
      <thead>
        <tr className={clsx(active.row < 0 && active.column >= 0 && 'state-active')}>
          <th className="criteria">{texts.header.criteria}</th>
          <th className="performance-cell">
            <span>{texts.header.performance}</span>
            {!advanced &&
              renderCells(
                header.map((level, column) => ({
                  ...{ key: keyOf(level), row: -1, column, text: level.rating, points: level.points },
                  view: 'teacher',
                })),
              )}
          </th>
          <th className="max-cell">
            {texts.header.max}
            {!advanced && <Greatest cells={header} />}
          </th>
        </tr>
      </thead>
      {table.map((row, index) => (
        <tbody key={keyOf(row.criteria)}>{visibleViews.map((view) => renderLine(row, index, view))}</tbody>
      ))}
    </table>
  )
}

export { RubricTable as RubricTableView, RubricTable as default }

/**
 * Points of 0 are shown; only undefined, as in cells that share their column's points, leaves them
 * out.
 */
function CellText({ text, points, criteria }: ShownCell) {
  return (
    <div className="cell-contents preview-cell">
      <SanitizedHtml isBlock text={text} />
      {points !== undefined && <b className="ov-num">{points}</b>}
      {criteria?.standards && <span className="ov-tag">{criteria.standards.code}</span>}
    </div>
  )
}

/**
 * Goes through greatestPoints, so no cells, or only negative points, give 0.
 */
function Greatest({ cells }: { cells: { points: number }[] }) {
  return <span className="points-total ov-num">{greatestPoints(cells.map(({ points }) => points))}</span>
}
