/*
 * Shows the consent dialog of a Google sign-in and passes the decision to the `signIn` object it
 * is given. A newcomer in `signIn.terms` decides which texts appear and whether the tick for mails
 * can. Submitting runs the validator first and calls `acceptTerms` only when that passes, while
 * the cancel button and the window's overlay callback both lead to `closeTerms`.
 */
import { observer } from 'mobx-react-lite'
import { type FormEvent, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { ModalWindow, ModalWindowBody, ModalWindowFooter } from '#ui-kit/modals/ModalWindow.tsx'
import { FormError } from '../../passwords/FormError.tsx'
import { FormValidator } from '../../passwords/FormValidator.ts'
import { ConsentField } from '../ConsentField.tsx'
import { LegalConsentCheckbox } from '../LegalConsentCheckbox.tsx'
import type { GoogleSignIn } from './GoogleSignIn.ts'

/** Asks for the terms: of a newcomer, who may want mails with tips too, or of a user who owes the consent. */
export const TermsModal = observer(function TermsModal({ signIn }: { signIn: GoogleSignIn }) {
  const texts = lang.security.oauthregister
  // Made once per mounted dialog, because the consent field and the submit handler must work with
  // the same validator.
  const [validator] = useState(() => new FormValidator())
  const [emailOptIn, setEmailOptIn] = useState(false)
  // Without terms both values are undefined, so the dialog falls back to the texts for an existing
  // user instead of throwing.
  const { newcomer, problem } = signIn.terms ?? {}
  const handleSubmit = (event: FormEvent<HTMLFormElement>) => {
    // Keeps the browser from sending the form itself, which would load the page anew and lose the
    // sign-in.
    event.preventDefault()
    if (validator.validate(event.currentTarget)) void signIn.acceptTerms(emailOptIn)
  }
  return (
    <ModalWindow
      wrapperCls="tnc-modal"
      title={newcomer ? texts.header : lang.google.tnc.title}
      closable={false}
      promiseOverlayDidClick={signIn.closeTerms}
    >
      <form noValidate onSubmit={handleSubmit}>
        <ModalWindowBody wrapperCls="ov-account-form">
          {!newcomer && <p>{lang.google.tnc.description}</p>}
          {newcomer && AppConfig.allowEmail() && (
            <Tick checked={emailOptIn} onChange={setEmailOptIn}>
              {texts.tipsAndTricksEmailMsg}
            </Tick>
          )}
          <ConsentField html={LegalConsentCheckbox.generateLegacyCopy('teacher')} validator={validator} />
          <FormError text={problem} />
        </ModalWindowBody>
        <ModalWindowFooter>
          <Button text={texts.cancelBtnLabel} action={signIn.closeTerms} />
          <Button
            buttonType={1}
            type="submit"
            text={newcomer ? texts.registerBtnLabel : texts.loginBtnLabel}
            isLoading={signIn.isBusy}
          />
        </ModalWindowFooter>
      </form>
    </ModalWindow>
  )
})
