/*
 * Draws a labelled multi-line text field whose text is held by its owner. Each edit goes to
 * `onChange` as the event and then to `formOnChange` as the bare text with a key, so that a page
 * or a form can store it and pass it back as `value`.
 */
import { type ChangeEvent, memo } from 'react'
import type { FormOnChange } from '../form/fieldChange.ts'

export interface TextAreaProps {
  id?: string
  label?: string
  /** The text shown; typing shows once the page passes the new text back. */
  value?: string
  maxLength?: number
  placeHolder?: string
  required?: boolean
  altKey?: string
  onChange?: (event: ChangeEvent<HTMLTextAreaElement>) => unknown
  formOnChange?: FormOnChange
}

export const TextArea = memo(function TextArea({
  id = 'ov-textarea',
  label = '',
  value = '',
  maxLength = 10000,
  placeHolder = '',
  required = false,
  altKey,
  onChange,
  formOnChange,
}: TextAreaProps) {
  const handleChange = (event: ChangeEvent<HTMLTextAreaElement>) => {
    const text = event.target.value
    onChange?.(event)
    // The key is `altKey`, or `id` when that is null or undefined; an empty `altKey` is passed on
    // as it is.
    formOnChange?.(text, altKey ?? id)
  }
  return (
    <label className="ov-form__textarea ov-form-element ov-form-element-wrapper" htmlFor={id}>
      <span className="ov-form-element__field-label">{label}</span>
      <textarea
        id={id}
        name={id}
        value={value}
        className="ov-form-textarea ov-form-element__component"
        placeholder={placeHolder}
        maxLength={maxLength}
        required={required}
        onChange={handleChange}
      />
    </label>
  )
})
