/*
 * Sets a `Multiselect` into a titled form field, tied to its title by the shared id. A change goes
 * to the inherited `handleChange`, and the chips follow once a new `value` is passed in.
 */
import type { ReactNode } from 'react'
import { FormChoice, type FormChoiceProps } from './FormChoice.ts'
import { DEFAULT_CONFIG, LabelledChoice, labelledControl } from './LabelledChoice.tsx'
import { Multiselect, type MultiselectProps } from './Multiselect.tsx'

export interface FormMultiselectProps extends FormChoiceProps {
  readOnly?: boolean
  /** Further settings of the multiselect; they win over the field's own, its change handler too. */
  config?: MultiselectProps
}

export class FormMultiselect extends FormChoice<FormMultiselectProps> {
  /**
   * The empty array counts as a given value: `Multiselect` keeps its own choice only where `value`
   * is undefined. A `config` replaces the default one whole, so its placeholder and data aren't
   * merged in.
   */
  static readonly defaultProps = {
    id: 'default-form-multiselect-list-id',
    label: 'Form Multiselect List Label - please change me',
    value: [],
    hideLabel: false,
    wrapperCls: '',
    readOnly: false,
    config: DEFAULT_CONFIG,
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
