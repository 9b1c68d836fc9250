import type { ComponentType } from 'react'
import type { DatasetCell } from '../../document/LearningActivity.ts'

export interface DatasetConfig {
  columns: DatasetColumn[]
  /** One for each column, in percent. Without them the columns are alike. */
  widths?: string[]
  /** False where rows can't be moved. */
  sort?: boolean
}

export interface DatasetColumn {
  title?: string
  /** A relationship column stores nothing, but has its number. */
  type: 'text' | 'textAndImage' | 'relationship' | 'year' | 'date'
  /** Without one, that of its type. */
  placeholder?: string
  characterLimit?: number
  /** The small letters that a text may have. */
  charset?: string
  /** A game's own field, in the place of the type's. */
  Cell?: ComponentType<CellProps>
}

export interface CellProps {
  value: DatasetCell
  config: DatasetColumn
  row: number
  /** Names the column and the row. */
  label: string
  /** What the check has found wrong with this cell. */
  problem?: string
  /** It lies in the empty row at the table's end. */
  lastRow: boolean
  onChange: (value: DatasetCell) => void
  onRequestImage: () => void
}

/** A choice that the table's columns depend on. The first of its `data` holds until one is made. */
export interface TemplateModeConfig {
  title: string
  /** The key of the blob that holds it. */
  name: string
  data: { text: string; value: string }[]
}

/** A row has gone from its place to another, is deleted without `to`, or is back from its deletion without `from`. */
export interface RowMove {
  from?: number
  to?: number
}

export type PictureKind = 'IMAGE' | 'ACTIVITY_LIBRARY'
