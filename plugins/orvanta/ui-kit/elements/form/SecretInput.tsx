/*
 * Draws a password input with a button that switches it between hidden and readable text. The
 * switch is local state, while the text itself goes through the attributes that the caller passes.
 * `type` and `className` are set after those attributes, so a caller can't override them, whereas
 * AS_TYPED gives way to the caller.
 */
import { type ComponentProps, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { AS_TYPED } from './AS_TYPED.ts'

/** Takes a password, which can be shown while it is typed. */
export function SecretInput({ icon, ...attributes }: ComponentProps<'input'> & { icon?: string }) {
  // Starts hidden each time the field is mounted.
  const [isShown, setIsShown] = useState(false)
  const { showPasswordLbl, hidePasswordLbl } = lang.security.login
  // Names what a click will do, not the present state.
  const label = isShown ? hidePasswordLbl : showPasswordLbl
  return (
    <span className="ov-input-icon">
      {icon && <span className={icon} aria-hidden="true" />}
      <input {...AS_TYPED} {...attributes} type={isShown ? 'text' : 'password'} className="form-control" />
      <button
        type="button"
        className="button button-tertiary mod-icon"
        title={label}
        aria-label={label}
        // Whoever looks goes on typing.
        onMouseDown={(event) => event.preventDefault()}
        onClick={() => setIsShown(!isShown)}
      >
        <span className={isShown ? 'p-icon-eye-slash' : 'p-icon-eye'} aria-hidden="true" />
      </button>
    </span>
  )
}
