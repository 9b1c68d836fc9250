import { observer } from 'mobx-react-lite'
import { type InputHTMLAttributes, type ReactNode, useId, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { AS_TYPED } from '#ui-kit/elements/form/AS_TYPED.ts'
import type { FormValidator } from './FormValidator.ts'

export interface FormFieldProps extends InputHTMLAttributes<HTMLInputElement> {
  label: string
  name: string
  icon: string
  validator: FormValidator
  hint?: ReactNode
}

/** A field of the sign-in and password forms, with its message below it. A password can be shown while it is typed. */
export const FormField = observer(function FormField({
  label,
  icon,
  validator,
  hint,
  type = 'text',
  ...attributes
}: FormFieldProps) {
  const id = useId()
  const [isShown, setIsShown] = useState(false)
  const error = validator.errors[attributes.name]
  const toggleLabel = isShown ? lang.security.login.hidePasswordLbl : lang.security.login.showPasswordLbl
  const note = error || hint ? `${id}-note` : undefined
  return (
    <div className="form-row">
      <label htmlFor={id}>{label}</label>
      <span className="ov-input-icon">
        <span className={icon} aria-hidden="true" />
        <input
          {...(type === 'password' && AS_TYPED)}
          {...attributes}
          id={id}
          type={isShown ? 'text' : type}
          className="form-control"
          aria-invalid={error ? true : undefined}
          aria-describedby={note}
        />
        {type === 'password' && (
          <button
            type="button"
            className="button button-tertiary mod-icon"
            title={toggleLabel}
            aria-label={toggleLabel}
            onClick={() => setIsShown(!isShown)}
          >
            <span className={isShown ? 'p-icon-eye-slash' : 'p-icon-eye'} aria-hidden="true" />
          </button>
        )}
      </span>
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
