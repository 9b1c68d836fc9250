import { PureComponent, type ReactNode } from 'react'
import type { FormOnChange } from '../form/fieldChange.ts'
import { DEFAULT_CONFIG, LabelledChoice, labelledControl } from './LabelledChoice.tsx'
import { Multiselect, type MultiselectProps } from './Multiselect.tsx'

export interface FormMultiselectProps {
  id: string
  label: string
  value: unknown
  hideLabel?: boolean
  wrapperCls?: string
  readOnly?: boolean
  altKey?: string
  /** Further settings of the multiselect; they win over the field's own, its change handler too. */
  config?: MultiselectProps
  onChange?: (value: unknown, field: FormMultiselect) => unknown
  formOnChange?: FormOnChange
}

export class FormMultiselect extends PureComponent<FormMultiselectProps> {
  static readonly defaultProps = {
    id: 'default-form-multiselect-list-id',
    label: 'Form Multiselect List Label - please change me',
    value: [],
    hideLabel: false,
    wrapperCls: '',
    readOnly: false,
    config: DEFAULT_CONFIG,
  }

  handleChange = (value: unknown): void => {
    const { onChange, formOnChange, altKey, id } = this.props
    onChange?.(value, this)
    formOnChange?.(value, altKey || id)
  }

  override render(): ReactNode {
    const { id, label, value, hideLabel, wrapperCls, readOnly, config } = this.props
    return (
      <LabelledChoice kind="multiselect" id={id} label={label} hideLabel={hideLabel} wrapperCls={wrapperCls}>
        <Multiselect
          {...labelledControl('multiselect', id)}
          value={value}
          readOnly={readOnly}
          onChange={this.handleChange}
          {...config}
        />
      </LabelledChoice>
    )
  }
}
