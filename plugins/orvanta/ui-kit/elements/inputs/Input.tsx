// Kept for its names: nothing in the product uses this file.

import { type ChangeEvent, type FocusEvent, PureComponent } from 'react'
import type { FormOnChange } from '../form/fieldChange.ts'

/**
 * There is no `value` here: the browser's input holds the text, and an owner learns of it only
 * through the handlers.
 */
export interface InputProps {
  id?: string
  label?: string
  type?: string
  placeHolder?: string
  required?: boolean
  /** Key of the value in the form's record, in place of the id. */
  altKey?: string
  onChange?: (event: ChangeEvent<HTMLInputElement>, input: Input) => unknown
  onFocus?: (event: FocusEvent<HTMLInputElement>) => unknown
  onBlur?: (event: FocusEvent<HTMLInputElement>) => unknown
  formOnChange?: FormOnChange
}

/** A labelled text field that keeps what is typed. */
export class Input extends PureComponent<InputProps> {
  /**
   * `id` is empty by default, and a form then stores the value under 'unknown key'.
   */
  static readonly defaultProps: InputProps = {
    id: '',
    label: '',
    type: 'text',
    placeHolder: '',
    required: false,
    onChange: () => Promise.resolve(),
    onFocus: () => Promise.resolve(),
    onBlur: () => Promise.resolve(),
    // Replaced by connectFields when the field stands directly in a Form or a FormRow.
    formOnChange: () => Promise.resolve(),
  }

  handleChange = (event: ChangeEvent<HTMLInputElement>): void => {
    const { onChange, formOnChange, altKey, id = '' } = this.props
    // The owner hears first and gets the event with this component; the form gets just the text
    // and its key.
    onChange?.(event, this)
    // `id` 'class-name' with `altKey` 'name' stores under 'name'. An empty `altKey` still wins
    // over the id, as `??` passes over only null and undefined.
    formOnChange?.(event.target.value, altKey ?? id)
  }

  override render() {
    // An empty id is turned into undefined below, so no empty attribute is written. The label
    // encloses the input and so names it even without an id.
    const { id, label, type, placeHolder, required, onFocus, onBlur } = this.props
    return (
      <label className="ov-form__input ov-form-element ov-form-element-wrapper" htmlFor={id || undefined}>
        <span className="ov-form-element__field-label">{label}</span>
        <input
          id={id || undefined}
          className="ov-element-input ov-form-element__component"
          type={type}
          placeholder={placeHolder}
          required={required}
          onFocus={onFocus}
          onBlur={onBlur}
          onChange={this.handleChange}
        />
      </label>
    )
  }
}
