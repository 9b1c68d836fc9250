import type { DatasetCell } from '../../document/LearningActivity.ts'
import { DatasetTable, type DatasetTableProps } from './DatasetTable.tsx'
import { countContentRows, swapColumns, withoutTrailingRows } from './datasetRows.ts'

export interface DatasetGridProps extends Omit<DatasetTableProps, 'value' | 'rowCount' | 'onSwapClick'> {
  value?: DatasetCell[][]
}

/** A table that always ends in one empty row, which is never stored. */
export function DatasetGrid({ value = [], onChange, ...table }: DatasetGridProps) {
  return (
    <DatasetTable
      {...table}
      value={value}
      rowCount={countContentRows(value, table.config.columns.length)}
      onChange={(rows, move) => onChange(withoutTrailingRows(rows), move)}
      onSwapClick={() => onChange(swapColumns(value))}
    />
  )
}
