/*
 * Takes an email address, checks it and asks the back-end to send the mail for a new password. The
 * form's fields live on the view: `init` fills them, `_tplContent` binds them, and `submit`
 * changes them through `set`. While a request runs, `isSending` blocks a second one. The outcome
 * goes to the opener as `resend:success` or `resend:fail`; after a success either the desktop
 * shell closes its window or a message is shown here.
 */
import type { FormEvent, ReactNode } from 'react'
import { Validators } from '#foundation/constants/Validators.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { FailedRequest } from '#foundation/rest/request.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserSessionService } from '#foundation/users/UserSessionService.ts'
import { MailNote } from '#ui-kit/elements/states/MailNote.tsx'
import { bind } from '#ui-kit/legacy/binders/binders.tsx'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { MessageWindow } from '#ui-kit/legacy/windows/MessageWindow.tsx'
import { FormError } from '../passwords/FormError.tsx'
import { FormField } from '../passwords/FormField.tsx'
import { FormValidator } from '../passwords/FormValidator.ts'
import { SecurityErrorTexts } from '../passwords/SecurityErrorTexts.ts'

/** Has a mail sent with which a forgotten password can be replaced. */
export class ForgotPasswordView extends LegacyView {
  declare email: string
  /** What the back-end has against it. */
  declare errorMessage: string[] | undefined
  declare isSending: boolean
  declare validator: FormValidator

  /**
   * The defaults come before the options, so an opener can hand in an address that is already
   * known.
   */
  override init(options: object): void {
    super.init({ email: '', isSending: false, ...options })
    this.validator = new FormValidator({
      field: 'email',
      message: () => lang.security.forgotPassword.emailValidationMessage,
      isMet: (address) => Validators.email(address.trim()),
    })
  }

  async submit(event: FormEvent<HTMLFormElement>): Promise<void> {
    event.preventDefault()
    // The form has `noValidate`, so the browser checks nothing by itself and the validator has to
    // run here, before anything is sent.
    if (this.isSending || !this.validator.validate(event.currentTarget)) return
    this.set('isSending', true)
    this.set('errorMessage', undefined)
    try {
      await UserSessionService.sendPasswordFor(this.email.trim())
    } catch (error) {
      this.set('isSending', false)
      // The address stays in the field, so that it can be corrected and sent again.
      this.set('errorMessage', readErrors(error))
      this.trigger('resend:fail', { view: this })
      return
    }
    // Emptied only after the request has succeeded.
    this.set('email', '')
    this.set('isSending', false)
    this.trigger('resend:success', { view: this })
    this.confirm()
  }

  /** Tells that the mail is on its way. */
  confirm(): void {
    // In the shell the window goes away, and a message in it would go with it.
    if (closeShellWindow()) return
    const { title, directions: msg } = lang.security.forgotPassword.confirmationMsg
    // The callback runs only on a press, when `message` has long been assigned.
    const message = new MessageWindow({ title, msg, submit: () => message.destroy() })
    message.open().center()
  }

  override _tplContent(): ReactNode {
    const { directions, noMail, emailLbl, sendBtn } = lang.security.forgotPassword
    // A tenant that can't send passwords gets a sentence instead of the form, so `submit` is out
    // of reach there.
    if (!AppConfig.canSendPassword()) return <p>{noMail}</p>
    return (
      <form className="ov-account-form" noValidate onSubmit={(event) => this.submit(event)}>
        <p className="ov-muted">{directions}</p>
        <MailNote />
        <FormError text={this.errorMessage && SecurityErrorTexts.getErrorTexts(this.errorMessage)} />
        <FormField
          {...bind(this, { value: 'email' })}
          label={emailLbl}
          name="email"
          type="email"
          icon="p-icon-envelope"
          autoComplete="email"
          required
          validator={this.validator}
        />
        <button type="submit" className="button button-primary mod-full btn-send" disabled={this.isSending}>
          {sendBtn}
        </button>
      </form>
    )
  }
}

/** The shell shows a page of its own for it, and closes this one when it is done. False outside the shell. */
export function closeShellWindow(): boolean {
  const { loginService } = DesktopBridge
  // Both conditions count: a shell without this callback is treated like a browser, and the caller
  // shows its own message.
  if (!DesktopBridge.isDesktopApp() || !loginService?.onPasswordRestoreComplete) return false
  loginService.onPasswordRestoreComplete()
  return true
}

/** Without an answer of the back-end there is still something to say. */
function readErrors(error: unknown): string[] {
  // Only a `FailedRequest` can carry the back-end's keys. Any other error, or an answer without
  // keys, falls through to the general server text.
  const keys = error instanceof FailedRequest ? error.responseJSON?.errorMsgKeys : undefined
  return keys ?? [lang.core.errors.serverError]
}
