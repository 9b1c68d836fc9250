/*
 * Draws a labelled input with either its error or its hint below. The error comes from the shared
 * FormValidator under the field's name, and observer draws the field again when that entry
 * changes, so validating a form needs no further wiring.
 */
import { observer } from 'mobx-react-lite'
import { type InputHTMLAttributes, type ReactNode, useId } from 'react'
import { SecretInput } from '#ui-kit/elements/form/SecretInput.tsx'
import type { FormValidator } from './FormValidator.ts'

export interface FormFieldProps extends InputHTMLAttributes<HTMLInputElement> {
  label: string
  /**
   * Has to equal the field of the validator's rules, because values and errors are both filed
   * under it.
   */
  name: string
  icon: string
  validator: FormValidator
  hint?: ReactNode
}

/** A field of the sign-in and password forms, with its message below it. */
export const FormField = observer(function FormField({
  label,
  icon,
  validator,
  hint,
  type = 'text',
  ...attributes
}: FormFieldProps) {
  const id = useId()
  const error = validator.errors[attributes.name]
  // An error takes the place of the hint. With neither there is no note, and aria-describedby
  // stays off rather than pointing at nothing.
  const note = error || hint ? `${id}-note` : undefined
  // The generated id comes after the caller's attributes and so replaces theirs, which keeps the
  // label pointing at this input.
  const input = { ...attributes, id, 'aria-invalid': error ? true : undefined, 'aria-describedby': note }
  return (
    <div className="form-row">
      <label htmlFor={id}>{label}</label>
      {type === 'password' ? (
        <SecretInput {...input} icon={icon} />
      ) : (
        <span className="ov-input-icon">
          <span className={icon} aria-hidden="true" />
          <input {...input} type={type} className="form-control" />
        </span>
      )}
      {error ? (
        <p id={note} className="help-block error error-message font-color-orange">
          {error}
        </p>
      ) : (
        hint && (
          <p id={note} className="help-block">
            {hint}
          </p>
        )
      )}
    </div>
  )
})
