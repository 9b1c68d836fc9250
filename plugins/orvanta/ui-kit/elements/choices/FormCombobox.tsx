/*
 * Sets a combobox under a title, with the same id given to both. Each change is told to the page
 * first and then to the form.
 */
import { memo } from 'react'
import type { Choice } from './Choice.ts'
import { Combobox, type ComboboxProps } from './Combobox.tsx'
import { DEFAULT_CONFIG, LabelledChoice, type LabelledProps, labelledControl } from './LabelledChoice.tsx'

export interface FormComboboxProps extends LabelledProps {
  readOnly?: boolean
  /** Further settings of the combobox. */
  config?: ComboboxProps
  onChange?: (value: unknown, combobox: Choice) => unknown
}

/**
 * `value` defaults to null, not undefined, because the combobox falls back to its own value only
 * for undefined.
 */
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
  // Passed after `config`, so it replaces an `onChange` given there, whereas `value` and
  // `readOnly` from `config` win over the props.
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
