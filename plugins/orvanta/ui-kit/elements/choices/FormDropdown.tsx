/*
 * Puts a `DropdownList` into a titled form field. `LabelledChoice` draws the title,
 * `labelledControl` gives the list the matching id and `aria-labelledby`, and a change goes
 * through the inherited `handleChange`.
 */
import type { ReactNode } from 'react'
import { DropdownList, type DropdownListProps } from './DropdownList.tsx'
import { FormChoice, type FormChoiceProps } from './FormChoice.ts'
import { DEFAULT_CONFIG, LabelledChoice, labelledControl } from './LabelledChoice.tsx'

export interface FormDropdownProps extends FormChoiceProps {
  valueField?: string
  defaultValue?: unknown
  /** Further settings of the list. */
  config?: DropdownListProps
}

export class FormDropdown extends FormChoice<FormDropdownProps> {
  static readonly defaultProps = {
    id: 'default-form-dropdown-list-id',
    label: 'Form Dropdown List Label - please change me',
    value: '',
    hideLabel: false,
    wrapperCls: '',
    valueField: '',
    defaultValue: '',
    config: DEFAULT_CONFIG,
  }

  override render(): ReactNode {
    const { id, label, value, hideLabel, wrapperCls, valueField, defaultValue, config } = this.props
    // `config` comes after the field's own settings, so a `value` or `valueField` in it wins, but
    // before `onChange`, so a handler in it gives way to `handleChange`.
    return (
      <LabelledChoice kind="dropdown" id={id} label={label} hideLabel={hideLabel} wrapperCls={wrapperCls}>
        <DropdownList
          {...labelledControl('dropdown', id)}
          value={value}
          valueField={valueField}
          defaultValue={defaultValue}
          {...config}
          onChange={this.handleChange}
        />
      </LabelledChoice>
    )
  }
}
