import type { DatasetCell } from '../../document/LearningActivity.ts'
import { DatasetTable, type DatasetTableProps } from './DatasetTable.tsx'
import { countContentRows, swapColumns, withoutTrailingRows } from './datasetRows.ts'

export interface DatasetGridProps extends Omit<DatasetTableProps, 'value' | 'rowCount' | 'onSwapClick'> {
  value?: DatasetCell[][]
  /** So many rows are shown although their cells are empty: something outside the table belongs to them. */
  leastRows?: number
}

/** A table that always ends in one empty row, which is never stored. */
export function DatasetGrid({ value = [], leastRows = 0, onChange, ...table }: DatasetGridProps) {
  return (
    <DatasetTable
      {...table}
      value={Array.from({ length: Math.max(value.length, leastRows) }, (_, row) => value[row] ?? [])}
      rowCount={Math.max(leastRows, countContentRows(value, table.config.columns.length))}
      onChange={(rows, move) => onChange(withoutTrailingRows(rows), move)}
      onSwapClick={() => onChange(swapColumns(value))}
    />
  )
}
