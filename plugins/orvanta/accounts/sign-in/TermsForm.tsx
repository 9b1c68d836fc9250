/*
 * Shows the changed terms with a consent field and a submit button. The form and ConsentField
 * share one FormValidator, and onAccept runs only when that validator passes the submitted form.
 */
import { type FormEvent, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { FormValidator } from '../passwords/FormValidator.ts'
import { ConsentField } from './ConsentField.tsx'

/** Shown to whoever has signed in but not accepted the present terms. */
export function TermsForm({ html, onAccept }: { html: string; onAccept: () => unknown }) {
  // The lazy initializer builds the validator once, so re-renders keep handing ConsentField the
  // instance that handleSubmit asks.
  const [validator] = useState(() => new FormValidator())
  const handleSubmit = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault()
    if (validator.validate(event.currentTarget)) onAccept()
  }
  return (
    <form className="ov-account-form js-t-and-c" noValidate onSubmit={handleSubmit}>
      <p>{lang.security.oauthregister.changedTermsLbl}</p>
      <ConsentField html={html} validator={validator} />
      <div className="button-group mod-end">
        <button type="submit" className="button button-primary">
          {lang.security.oauthregister.acceptBtn}
        </button>
      </div>
    </form>
  )
}
