import { type CSSProperties, type KeyboardEvent, memo, useRef, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { useUndoOffer } from '#foundation/notices/useUndoOffer.ts'
import { ActionMenu } from '#ui-kit/elements/buttons/ActionMenu.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import type { ActivityProblem, DatasetCell } from '../../document/LearningActivity.ts'
import { DatasetRelationshipField, DatasetTextAndImageField, DatasetTextField } from '../fields/textCells.tsx'
import { DatasetDateField, DatasetYearField } from '../fields/timeCells.tsx'
import type { DatasetConfig, PictureKind, RowMove } from './DatasetConfig.ts'
import { moveRow, withCell } from './datasetRows.ts'

export interface DatasetTableProps {
  value: DatasetCell[][]
  /** How many rows are shown before the empty one. */
  rowCount: number
  config: DatasetConfig
  problems?: ActivityProblem[]
  onChange: (rows: DatasetCell[][], move?: RowMove) => void
  /** The suffix leads from the rows to the cell's picture, such as ".2.0.image". */
  onRequest: (kind: PictureKind, pathSuffix: string) => void
  onSwapClick: () => void
}

const CELLS = {
  text: DatasetTextField,
  textAndImage: DatasetTextAndImageField,
  relationship: DatasetRelationshipField,
  year: DatasetYearField,
  date: DatasetDateField,
}

const NO_CELLS: DatasetCell[] = []
const NO_CELL: DatasetCell = {}

/** Draws the cells by the types of their columns. A keystroke draws only its own row again. */
export function DatasetTable(props: DatasetTableProps) {
  const { value, rowCount, config, problems = [], onSwapClick } = props
  const { columns, widths } = config
  const latest = useRef(props)
  latest.current = props
  // A row keeps its key when it moves, and with it the focus and a date that is half typed.
  const [keys] = useState({ list: [] as number[], next: 0 })
  while (keys.list.length <= rowCount) keys.list.push(keys.next++)

  const offer = useUndoOffer()
  const [actions] = useState<RowActions>(() => ({
    change: (row, column, cell) => latest.current.onChange(withCell(latest.current.value, row, column, cell)),
    requestImage: (row, column) => latest.current.onRequest('IMAGE', `.${row}.${column}.image`),
    move(move) {
      const { value, onChange } = latest.current
      const [key, cells] = [keys.list[move.from!]!, value[move.from!]!]
      keys.list = moveRow(keys.list, move)
      onChange(moveRow(value, move), move)
      if (move.to === undefined) offerBack(move.from!, key, cells)
    },
  }))

  /** Only the latest: what stands beside the rows knows no more than one. */
  function offerBack(row: number, key: number, cells: DatasetCell[]): void {
    const { rowDeleted } = lang.activity.builder.table
    const undo = () => {
      const { value, onChange } = latest.current
      const move = { to: Math.min(row, value.length) }
      keys.list = moveRow(keys.list, move, key)
      onChange(moveRow(value, move, cells), move)
    }
    offer.undo(stringFormat(rowDeleted, row + 1), undo)
  }

  const [first, second] = columns
  const areAlike = columns.length === 2 && first?.type === second?.type
  const tracks = columns.map(({ type }, column) =>
    type === 'relationship' ? 'var(--ov-space-5)' : `minmax(0, ${Number.parseFloat(widths?.[column] ?? '1')}fr)`,
  )
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: hears the keys of its fields
    <div className="ov-dataset" style={{ '--columns': tracks.join(' ') } as CSSProperties} onKeyDown={goToNextText}>
      <div className="ov-dataset__row mod-titles">
        <span className="ov-dataset__number" />
        {columns.map(({ title }, column) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a column is its place
          <span key={column} className="ov-dataset__title field-title">
            {title}
          </span>
        ))}
        {areAlike && (
          <Button
            buttonType={3}
            wrapperCls="mod-icon ov-dataset__menu"
            icon="p-icon-exchange"
            tooltip={lang.activity.builder.table.swap}
            disabled={rowCount === 0}
            action={() => {
              offer.withdraw()
              onSwapClick()
            }}
          />
        )}
      </div>
      {keys.list.slice(0, rowCount + 1).map((key, row) => (
        <DatasetRow
          key={key}
          {...{ row, config, actions }}
          cells={value[row] ?? NO_CELLS}
          rowsBelow={Math.min(rowCount - row, 2)}
          problems={JSON.stringify(problems.filter((problem) => problem.row === row))}
        />
      ))}
    </div>
  )
}

/** Enter leads from one text to the next, past the buttons between them. No text has a second line. */
function goToNextText(event: KeyboardEvent<HTMLElement>): void {
  if (event.key !== 'Enter') return
  const texts = [...event.currentTarget.querySelectorAll<HTMLElement>('.form-control')]
  const place = texts.indexOf(event.target as HTMLElement)
  if (place < 0) return
  event.preventDefault()
  texts[place + 1]?.focus()
}

interface RowActions {
  change(row: number, column: number, cell: DatasetCell): void
  requestImage(row: number, column: number): void
  move(move: RowMove): void
}

interface DatasetRowProps {
  row: number
  cells: DatasetCell[]
  config: DatasetConfig
  /** 0 for the empty row at the end, 1 for the one before it, else 2. */
  rowsBelow: number
  /** As JSON, which stays equal from one check to the next. */
  problems: string
  actions: RowActions
}

const DatasetRow = memo(function DatasetRow({ row, cells, config, rowsBelow, problems, actions }: DatasetRowProps) {
  const texts = lang.activity.builder.table
  const found: ActivityProblem[] = JSON.parse(problems)
  const isSorted = config.sort !== false
  const moveTo = (to?: number) => () => actions.move({ from: row, to })
  return (
    <div className="ov-dataset__row">
      <span className="ov-dataset__number ov-num" aria-hidden>
        {row + 1}
      </span>
      {config.columns.map((column, place) => {
        const { Cell = CELLS[column.type], title = '' } = column
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: a column is its place
          <div key={`${place} ${column.type}`} className="ov-dataset__cell" data-title={title || undefined}>
            <Cell
              value={cells[place] ?? NO_CELL}
              config={column}
              row={row}
              label={stringFormat(texts.cell, title, row + 1)}
              problem={found.find((problem) => (problem.column ?? place) === place)?.message}
              lastRow={rowsBelow === 0}
              onChange={(cell) => actions.change(row, place, cell)}
              onRequestImage={() => actions.requestImage(row, place)}
            />
          </div>
        )
      })}
      {rowsBelow > 0 && (
        <div className="ov-dataset__menu">
          <ActionMenu
            label={stringFormat(texts.rowMenu, row + 1)}
            items={[
              isSorted && { text: texts.moveUp, icon: 'p-icon-caret-up', disabled: row === 0, run: moveTo(row - 1) },
              isSorted && {
                text: texts.moveDown,
                icon: 'p-icon-caret-down',
                disabled: rowsBelow < 2,
                run: moveTo(row + 1),
              },
              { text: texts.deleteRow, icon: 'p-icon-trash-o', run: moveTo() },
            ]}
          />
        </div>
      )}
    </div>
  )
})
