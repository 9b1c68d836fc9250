/*
 * Draws the fields of one rubric cell and reports each change upwards, keeping none. The position
 * tells what the cell is: a negative row is the header, a negative column holds the criteria, and
 * the rest are performances. This decides the placeholder, the height and the key under which the
 * text is reported.
 */
import { useEffect, useRef } from 'react'
import type { Standard } from '#drive/services/DriveResource.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { NumberField } from '#ui-kit/elements/inputs/NumberField.tsx'
import type { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { StandardsPicker } from '#ui-kit/pickers/standards/StandardsPicker.tsx'
import { RichTextInput } from '#ui-kit/rich-text/html-editor/RichTextField.tsx'
import { readPoints } from '../model/readPoints.ts'
import type { ShownCell } from '../table/RubricTable.tsx'

interface CellFieldsProps {
  cell: ShownCell
  /** Points can't be changed. */
  lockdown?: boolean
  /** Each new value puts the caret into the text. */
  focusRequest?: object
  /**
   * Called for the focus of any field, as React's focus events bubble up to the cell; the text
   * editor reports its own as well.
   */
  onCellDidFocus: () => void
  /**
   * Gets one key at a time: `rating` for the text of a header, the name of the shown view for
   * other text, or `points` as a number.
   */
  onCellDidChange: (changes: object) => void
  onStandardsDidChange: (standard?: Standard) => void
  onPrompt: (panel: LegacyView) => void
}

/** What is edited in one cell of a rubric: its text, and its points or its standard if it has such. */
export function CellFields({ cell, lockdown, focusRequest, onCellDidChange, ...handlers }: CellFieldsProps) {
  const { row, column, view, text, points, criteria } = cell
  const { header, column: names } = lang.rubric.builder.table
  const field = useRef<RichTextInput>(null)
  // React compares the request by identity, so a new object focuses the text again, while
  // rendering with the same object leaves the caret where it is.
  useEffect(() => {
    if (focusRequest) field.current?.focus()
  }, [focusRequest])
  const isHeader = row < 0
  // Zero points are shown, as only undefined means that a cell has none. The picker deals in
  // lists, so the one standard is wrapped for it, and clearing it reports undefined.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: hears the focus of its fields
    <div className="cell-contents" onFocus={handlers.onCellDidFocus}>
      <RichTextInput
        ref={field}
        editor="rubricEditor"
        className={isHeader ? 'performance-header-text' : undefined}
        rows={isHeader ? 1 : 3}
        placeholder={isHeader ? names.header : names[column < 0 ? 'criteria' : 'performance']}
        value={text}
        onFocus={handlers.onCellDidFocus}
        onChange={(event) => onCellDidChange({ [isHeader ? 'rating' : view]: event.getData() })}
        onPrompt={handlers.onPrompt}
      />
      {points !== undefined && (
        <div className="ov-rubric-points">
          <NumberField
            className="form-control points"
            aria-label={header.points}
            disabled={lockdown}
            value={String(points)}
            read={(typed) => String(readPoints(typed))}
            onChange={(points) => onCellDidChange({ points: Number(points) })}
          />
          <span aria-hidden="true">{header.points}</span>
        </div>
      )}
      {criteria && AppConfig.hasStandards() && (
        <StandardsPicker
          aria-label={lang.builder.form.standardsLbl}
          maxSelectedItems={1}
          isSmall
          value={criteria.standards ? [criteria.standards] : []}
          onChange={([standard]) => handlers.onStandardsDidChange(standard)}
        />
      )}
    </div>
  )
}
