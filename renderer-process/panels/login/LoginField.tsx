/*
 * Draws one labelled input of the sign-in form with its icon and the errors beneath it. The input
 * keeps its own value, and the form around it reads that by `name` when it needs it. The only
 * state here is whether a password is readable at the moment.
 */
import { useId, useState } from 'react'
import { i18n } from '#common/shell/i18n.ts'
import { ErrorMessages } from './ErrorMessages.tsx'

export interface LoginFieldProps {
  name: 'username' | 'password'
  placeholder: string
  /**
   * Counts only when the input is first mounted; a later change reaches the input only if the
   * caller gives the field a new `key`.
   */
  defaultValue?: string
  autoFocus?: boolean
  errors?: string[]
}

/** The field for a user name, or for a password, which can be shown while it is typed. */
export function LoginField({ name, placeholder, defaultValue, autoFocus, errors = [] }: LoginFieldProps) {
  // Ties the input to its messages for screen readers. The input refers to it only while there are
  // errors, since `ErrorMessages` draws no element for an empty list.
  const id = useId()
  // Switches the `type` of the same input, so what has been typed stays there.
  const [isShown, setIsShown] = useState(false)
  const isPassword = name === 'password'
  const { showPassword, hidePassword } = i18n.components.panels.Login.form
  const toggleText = isShown ? hidePassword : showPassword
  return (
    <div className="form-row">
      <span className="ov-input-icon">
        <span className={isPassword ? 'p-icon-lock' : 'p-icon-person'} aria-hidden="true" />
        <input
          className="form-control"
          type={isPassword && !isShown ? 'password' : 'text'}
          name={name}
          placeholder={placeholder}
          aria-label={placeholder}
          aria-invalid={errors.length > 0 || undefined}
          aria-describedby={errors.length ? id : undefined}
          defaultValue={defaultValue}
          // biome-ignore lint/a11y/noAutofocus: whoever opens a sign-in wants to type
          autoFocus={autoFocus}
          autoCapitalize="none"
          autoComplete="off"
          spellCheck={false}
        />
        {isPassword && (
          <button
            type="button"
            className="button button-tertiary mod-icon"
            title={toggleText}
            aria-label={toggleText}
            onClick={() => setIsShown(!isShown)}
          >
            <span className={isShown ? 'p-icon-eye-slash' : 'p-icon-eye'} aria-hidden="true" />
          </button>
        )}
      </span>
      <ErrorMessages id={id} messages={errors} />
    </div>
  )
}
