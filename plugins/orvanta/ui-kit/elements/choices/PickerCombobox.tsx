import type { MouseEvent } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Combobox, type ComboboxProps } from './Combobox.tsx'

/** The combo box of the language and subject pickers. */
export function PickerCombobox({ messages, ...props }: ComboboxProps) {
  const { list, filter } = lang.core.empty.reactWidget
  return (
    <div className="ov-picker-combobox" onClickCapture={keepClickFromLabel}>
      <Combobox isSearch {...props} messages={{ emptyList: list, emptyFilter: filter, ...messages }} />
    </div>
  )
}

/** A label or link around the picker must not act on the choice of an option. */
function keepClickFromLabel(event: MouseEvent): void {
  if ((event.target as Element).closest('[role="option"]')) event.preventDefault()
}
