import { memo } from 'react'
import type { FormOnChange } from '../form/fieldChange.ts'
import type { Choice } from './Choice.ts'
import { Combobox, type ComboboxProps } from './Combobox.tsx'
import { DEFAULT_CONFIG, LabelledChoice, labelledControl } from './LabelledChoice.tsx'

export interface FormComboboxProps {
  id: string
  label: string
  value: unknown
  hideLabel?: boolean
  wrapperCls?: string
  readOnly?: boolean
  /** Further settings of the combobox. */
  config?: ComboboxProps
  onChange?: (value: unknown, combobox: Choice) => unknown
  formOnChange?: FormOnChange
}

export const FormCombobox = memo(function FormCombobox({
  id = 'default-form-dropdown-list-id',
  label = 'Form Dropdown List Label - please change me',
  value = null,
  hideLabel = false,
  wrapperCls = '',
  readOnly = false,
  config = DEFAULT_CONFIG,
  onChange,
  formOnChange,
}: FormComboboxProps) {
  const handleChange = (next: unknown, combobox: Choice) => {
    onChange?.(next, combobox)
    formOnChange?.(next, combobox)
  }
  return (
    <LabelledChoice kind="combobox" id={id} label={label} hideLabel={hideLabel} wrapperCls={wrapperCls}>
      <Combobox
        {...labelledControl('combobox', id)}
        value={value}
        readOnly={readOnly}
        {...config}
        onChange={handleChange}
      />
    </LabelledChoice>
  )
})
