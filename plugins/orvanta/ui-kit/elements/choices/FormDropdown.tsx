import { PureComponent, type ReactNode } from 'react'
import type { FormOnChange } from '../form/fieldChange.ts'
import { DropdownList, type DropdownListProps } from './DropdownList.tsx'
import { DEFAULT_CONFIG, LabelledChoice, labelledControl } from './LabelledChoice.tsx'

export interface FormDropdownProps {
  id: string
  label: string
  value: unknown
  hideLabel?: boolean
  wrapperCls?: string
  valueField?: string
  defaultValue?: unknown
  altKey?: string
  /** Further settings of the list. */
  config?: DropdownListProps
  onChange?: (value: unknown, field: FormDropdown) => unknown
  formOnChange?: FormOnChange
}

export class FormDropdown extends PureComponent<FormDropdownProps> {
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

  handleChange = (value: unknown): void => {
    const { onChange, formOnChange, altKey, id } = this.props
    onChange?.(value, this)
    formOnChange?.(value, altKey || id)
  }

  override render(): ReactNode {
    const { id, label, value, hideLabel, wrapperCls, valueField, defaultValue, config } = this.props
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
