// Kept for its names: nothing in the product uses this file.

import { PureComponent, type ReactNode } from 'react'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import type { FormOnChange } from '../../elements/form/fieldChange.ts'

export interface FormEditorProps {
  id?: string
  label?: string
  content?: string
  placeholder?: string
  /** Key of the value in the form's record, in place of the id. */
  altKey?: string
  onChange?: (html: string, editor: FormEditor) => unknown
  formOnChange?: FormOnChange
}

const loadField = () => import('./FormEditorField.tsx')

/** A labelled rich-text field of a form. The editor's code comes when it is first shown. */
export class FormEditor extends PureComponent<FormEditorProps> {
  handleDidChange = (html: string): void => {
    const { onChange, formOnChange, altKey, id = '' } = this.props
    onChange?.(html, this)
    formOnChange?.(html, altKey || id)
  }

  override render(): ReactNode {
    const { id = '', label = '', content, placeholder } = this.props
    const field = { id, content, placeholder, 'aria-label': label || placeholder, onChange: this.handleDidChange }
    return (
      <label className="ov-form__editor ov-form-element ov-form-element-wrapper" htmlFor={id}>
        <span className="ov-form-element__field-label">{label}</span>
        <Bundle load={loadField} props={field} />
      </label>
    )
  }
}
