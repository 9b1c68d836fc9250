/*
 * Fits the cells of a dataset table to the components that edit them. Text passes through
 * `toTextProps`, which unpacks the cell for the input and packs each edit into a new cell. The
 * cell itself is never changed in place.
 */
import { lang } from '#foundation/locale/lang.ts'
import type { CellProps } from '../forms/DatasetConfig.ts'
import { DatasetImageItem } from './DatasetImageItem.tsx'
import { DatasetTextArea } from './DatasetTextArea.tsx'
import { DatasetTextItemInput, type DatasetTextProps } from './DatasetTextItemInput.tsx'

export function DatasetTextField(cell: CellProps) {
  return <DatasetTextItemInput {...toTextProps(cell)} charset={cell.config.charset} />
}

/**
 * Text and picture share one cell, so each side's change spreads the other's part along. Removing
 * the picture stores null and keeps the text.
 */
export function DatasetTextAndImageField(cell: CellProps) {
  const { value, label, onChange, onRequestImage } = cell
  return (
    <div className="dataset-component text-and-image">
      <DatasetTextArea {...toTextProps(cell)} />
      <DatasetImageItem
        value={value.image}
        label={label}
        onButtonClick={onRequestImage}
        onImageClick={() => onChange({ ...value, image: null })}
      />
    </div>
  )
}

/** Joins the cells at its sides. */
export function DatasetRelationshipField() {
  return <div className="dataset-component relationship" />
}

export function toTextProps({ value, config, label, problem, onChange }: CellProps): DatasetTextProps {
  return {
    label,
    value: value.text,
    placeholder: config.placeholder ?? lang.activity.builder.templates.textPlaceholder,
    characterLimit: config.characterLimit,
    valid: problem === undefined,
    warningTooltip: problem,
    // Without the spread, a keystroke would drop the cell's picture.
    onChange: (text) => onChange({ ...value, text }),
  }
}
