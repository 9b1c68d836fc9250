import { PureComponent } from 'react'
import type { LabelledProps } from './LabelledChoice.tsx'

export interface FormChoiceProps extends LabelledProps {
  /** Key of the value in the form's record, in place of the id. */
  altKey?: string
  onChange?: (value: unknown, field: FormChoice) => unknown
}

/** The base of the titled choices that report themselves to the page, and their key to the form. */
export abstract class FormChoice<Props extends FormChoiceProps = FormChoiceProps> extends PureComponent<Props> {
  handleChange = (value: unknown): void => {
    const { onChange, formOnChange, altKey, id } = this.props
    onChange?.(value, this)
    formOnChange?.(value, altKey || id)
  }
}
