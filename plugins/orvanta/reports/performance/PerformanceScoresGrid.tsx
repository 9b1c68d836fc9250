/*
 * Shows the score rows as a table that can be sorted by name, average or a single item. Which rows
 * are open and how they are sorted is kept here, while the hidden columns belong to the caller,
 * who also works out the rows from them. Headings and cells are both built from the items left
 * after hiding, in the same order, so each score stands under its own heading. The column menu
 * alone gets all the items.
 */
import clsx from 'clsx'
import { type ReactNode, useState } from 'react'
import { builtInName } from '#foundation/locale/builtInName.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { GradedItem } from '#tenant-server/contract/reports.ts'
import type { PerformanceBand } from '#tenant-server/contract/setup.ts'
import { findBand, wholePart } from '../model/bands.ts'
import { formatPercent } from '../model/formatFigure.ts'
import { type ScoreRow, type Sorting, sortRows } from '../model/scoreRows.ts'
import { toggled } from '../model/toggled.ts'
import { bandTone } from './bandTone.ts'
import { ColumnMenu } from './ColumnMenu.tsx'
import { describeDays, describeTime } from './describeTime.ts'

interface PerformanceScoresGridProps {
  /**
   * All of the report's items, the hidden ones too, for the column menu.
   */
  items: readonly GradedItem[]
  /** Stands above the items' columns. */
  itemsTitle: string
  /**
   * Their averages have to be worked out for the same hidden set that is passed below, since the
   * grid shows them as they come.
   */
  rows: readonly ScoreRow[]
  bands: readonly PerformanceBand[]
  hidden: ReadonlySet<string>
  onColumnToggle: (itemId: string) => void
}

/** A row for each student, or for each class, which opens to its students. */
export function PerformanceScoresGrid(props: PerformanceScoresGridProps) {
  const { items, itemsTitle, rows, bands, hidden, onColumnToggle } = props
  const { title, columns, partialNote } = lang.report.performance.scoresTable
  const [sorting, setSorting] = useState<Sorting>({ field: 'name', isDescending: false })
  // The ids of the rows that are opened. They are kept by id, not by place, so a row stays open
  // when the sorting moves it.
  const [open, setOpen] = useState<ReadonlySet<string>>(new Set())
  const shown = items.filter(({ id }) => !hidden.has(id))
  const sortable = { sorting, onSort: setSorting }

  // Draws classes and students alike. Only a row with students gets the button that opens it. Its
  // average counts as partial as soon as one of the shown items is partial for that row; a hidden
  // item doesn't matter. An item without an entry in scores becomes null and so an empty cell.
  const renderRow = (row: ScoreRow, isInner = false): ReactNode => (
    <tr key={row.id} className={clsx(isInner && 'mod-inner')}>
      <th scope="row" className="ov-scores__name">
        {row.students ? (
          <button type="button" aria-expanded={open.has(row.id)} onClick={() => setOpen(toggled(open, row.id))}>
            <span className={open.has(row.id) ? 'p-icon-caret-down' : 'p-icon-caret-right'} aria-hidden="true" />
            {row.name}
          </button>
        ) : (
          row.name
        )}
      </th>
      <ScoreCell score={row.averageScore} bands={bands} isPartial={shown.some(({ id }) => row.partial.has(id))} />
      {shown.map(({ id }) => (
        <ScoreCell key={id} score={row.scores.get(id) ?? null} bands={bands} isPartial={row.partial.has(id)} />
      ))}
    </tr>
  )
  // Name and average span both heading rows, and the items' names stand in the second, below their
  // common title. Each outer row has a tbody of its own, which holds its students too, so they
  // stay with their class however the classes are sorted. The students follow the same sorting
  // among themselves.
  return (
    <section className="ov-card ov-scores">
      <div className="ov-scores__head">
        <h2>{title}</h2>
        <ColumnMenu items={items} hidden={hidden} onToggle={onColumnToggle} />
      </div>
      <div className="ov-scores__scroller">
        <table aria-label={title}>
          <thead>
            <tr>
              <Heading {...sortable} field="name" className="ov-scores__name" rowSpan={2} text={columns.name} />
              <Heading
                {...sortable}
                field="average"
                rowSpan={2}
                text={columns.average}
                tooltip={columns.averageOverDate}
              />
              {shown.length > 0 && (
                <th scope="colgroup" className="items-header" colSpan={shown.length}>
                  {itemsTitle}
                </th>
              )}
            </tr>
            <tr>
              {shown.map((item) => (
                <Heading
                  key={item.id}
                  {...sortable}
                  field={item.id}
                  text={item.name}
                  note={describeDays(item)}
                  tooltip={`${item.name} - ${describeTime(item)}`}
                />
              ))}
            </tr>
          </thead>
          {sortRows(rows, sorting).map((row) => (
            <tbody key={row.id}>
              {renderRow(row)}
              {open.has(row.id) && sortRows(row.students ?? [], sorting).map((student) => renderRow(student, true))}
            </tbody>
          ))}
        </table>
      </div>
      <p className="ov-scores__note">* {partialNote}</p>
    </section>
  )
}

interface HeadingProps {
  /**
   * What to sort by: name, average or the id of an item.
   */
  field: string
  text: string
  note?: string
  tooltip?: string
  className?: string
  rowSpan?: number
  sorting: Sorting
  onSort: (sorting: Sorting) => void
}

/**
 * The rest, className and rowSpan, goes to the th as it is.
 */
function Heading({ field, text, note, tooltip, sorting, onSort, ...cell }: HeadingProps) {
  // Decides the next click as well: a column that isn't sorted yet starts ascending, and the
  // sorted one turns round. Three clicks on the average give ascending, descending and ascending
  // again.
  const isSorted = sorting.field === field
  const direction = sorting.isDescending ? 'descending' : 'ascending'
  return (
    <th scope="col" aria-sort={isSorted ? direction : undefined} title={tooltip} {...cell}>
      <button
        type="button"
        data-repeats
        onClick={() => onSort({ field, isDescending: isSorted && !sorting.isDescending })}
      >
        <span className="ov-report-lines">
          <span className="ov-cut">{text}</span>
          {note && <span className="ov-muted ov-num">{note}</span>}
        </span>
        {isSorted && (
          <span className={sorting.isDescending ? 'p-icon-caret-down' : 'p-icon-caret-up'} aria-hidden="true" />
        )}
      </button>
    </th>
  )
}

interface ScoreCellProps {
  /**
   * Null stands for no score, which is not the same as 0.
   */
  score: number | null
  bands: readonly PerformanceBand[]
  isPartial: boolean
}

function ScoreCell({ score, bands, isPartial }: ScoreCellProps) {
  const band = findBand(bands, score)
  // Without a fitting band there is no tone, and the cell keeps the colours of the table.
  const tone = band && bandTone(bands, band)
  // Compared with null on purpose, as a score of 0 must still be shown with its band. The hidden
  // label gives screen readers a text for the empty cell.
  if (score === null)
    return (
      <td>
        <span className="ov-hidden-label">{lang.report.performance.scoresTable.noScore}</span>
      </td>
    )
  return (
    <td className={clsx(isPartial && 'mod-partial')} style={{ background: tone?.ground, color: tone?.text }}>
      <b className="ov-num">{formatPercent(wholePart(score))}</b>
      <small>{builtInName(band?.label)}</small>
      {isPartial && <small>{lang.class.teacher.dashboard.assignmentStatusList.toScore}</small>}
    </td>
  )
}
