/*
 * Lets a user set a new password with the id and key taken from a mailed link. Creating the form
 * starts a check of the link, which ends in either the two fields or a message with a button for a
 * new link. Submitting validates the fields, sends them with the key, and on success opens a
 * message whose closing leads to the sign-in page. A link refused at either step ends in turnDown.
 */
import type { FormEvent, ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { isGoodPassword } from '#foundation/users/passwordRule.ts'
import { UserSessionService } from '#foundation/users/UserSessionService.ts'
import { bind } from '#ui-kit/legacy/binders/binders.tsx'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { MessageWindow } from '#ui-kit/legacy/windows/MessageWindow.tsx'
import { goToSignIn } from '../sign-in/goToSignIn.ts'
import { explainRefusal } from './explainRefusal.ts'
import { FormError } from './FormError.tsx'
import { FormField } from './FormField.tsx'
import { FormValidator } from './FormValidator.ts'

/**
 * The service rejects with this plain string and not with an Error, which is why errors are
 * compared with it directly.
 */
const BAD_LINK = 'security.resetPassword.userInvalidResetParametersError'

/** Sets a new password for whoever has come by the link of a mail. */
export class ResetPasswordForm extends LegacyView {
  declare userId: string
  declare key: string
  declare newPassword: string
  /**
   * Its input is named confirmNewPassword, so validation knows the field by that name and the
   * request by this one.
   */
  declare repeatNewPassword: string
  /** The link has been accepted. */
  declare _showResetForm: boolean
  /** Stands in place of the form. */
  declare resetMessage: string
  /**
   * A refusal that leaves the form standing, so that the user can correct the entries and send
   * them again.
   */
  declare resetSubmitMessage: string
  /** HTML. */
  declare _tenantName: string
  /**
   * True while a request is under way; further submits are ignored until then.
   */
  declare isSending: boolean
  declare validator: FormValidator

  override init(options: { userId?: string; key?: string }): void {
    super.init({
      userId: '',
      key: '',
      newPassword: '',
      repeatNewPassword: '',
      _showResetForm: false,
      resetMessage: '',
      resetSubmitMessage: '',
      isSending: false,
      ...options,
    })
    const { validation } = lang.security.resetPassword
    this._tenantName = AppConfig.name
    // A required field that is empty is reported before these rules are tried, so they only judge
    // fields that hold something.
    this.validator = new FormValidator(
      { field: 'newPassword', message: () => validation.format, isMet: isGoodPassword },
      {
        field: 'confirmNewPassword',
        message: () => validation.mismatch,
        // Reads the other value by its input's name: "granite77" above and "granite78" here don't
        // match, and the mismatch message appears under this field.
        isMet: (value, values) => value === values.newPassword,
      },
    )
    // Comes last because the check reads userId and key and writes to the state set above. It
    // isn't awaited, so the page can be drawn with its title alone until the answer is there.
    void this.checkLink()
  }

  override afterRender(): void {
    super.afterRender()
    // A page without a .spa element is left alone.
    document.querySelector('.spa')?.setAttribute('data-cssMode', 'responsive')
  }

  async submit(event: FormEvent<HTMLFormElement>): Promise<void> {
    // Must happen before the first await, or the browser would send the form itself and reload the
    // page.
    event.preventDefault()
    // The running request is checked first, so a second submit doesn't even touch the errors on
    // show. The form element is read from the event here, as currentTarget is no longer set after
    // an await.
    if (this.isSending || !this.validator.validate(event.currentTarget)) return
    this.set('isSending', true)
    // Taken before the request starts, so later typing doesn't change what is sent.
    const { userId, key: resetKey, newPassword, repeatNewPassword } = this
    try {
      const reset = { userId, newPassword, repeatNewPassword, resetKey }
      const { userType } = await UserSessionService.resetPassword(reset)
      // Clears the refusal of an earlier attempt, which would otherwise stay on show behind the
      // message.
      this.set('resetSubmitMessage', '')
      // Only the exact value STUDENT leads to the students' sign-in; any other type of user goes
      // to the teachers'.
      this.confirm(userType === 'STUDENT' ? 'student' : 'teacher')
    } catch (error) {
      // The link may have run out since the page was opened.
      if (error === BAD_LINK) this.turnDown()
      else this.set('resetSubmitMessage', explainRefusal(error))
    }
    // Reached after success and after a refusal alike, since the catch block doesn't throw
    // further. Without it a refused form couldn't be sent again.
    this.set('isSending', false)
  }

  override _tplContent(): ReactNode {
    // Two parts depend on state: resetMessage brings the refusal and the button for a new link,
    // _showResetForm the fields. Before the link has been checked neither is set.
    const { title, newPasswordLbl, confirmPasswordLbl, submitBtn, newLinkLbl, hints } = lang.security.resetPassword
    return (
      <form className="ov-account-form" noValidate onSubmit={(event) => this.submit(event)}>
        <h1>{title}</h1>
        {this.resetMessage && (
          <>
            <FormError text={this.resetMessage} />
            <button
              type="button"
              className="button button-primary"
              onClick={() => AppRouter.navigate('/forgot-password')}
            >
              {newLinkLbl}
            </button>
          </>
        )}
        {this._showResetForm && (
          <>
            <FormError text={this.resetSubmitMessage} />
            <FormField
              {...bind(this, { value: 'newPassword' })}
              label={newPasswordLbl}
              name="newPassword"
              type="password"
              icon="p-icon-lock"
              autoComplete="new-password"
              required
              validator={this.validator}
              hint={
                <span>
                  <span className="hint-icon p-icon-lightbulb-o" aria-hidden="true" />
                  {hints.passwordFormat}
                </span>
              }
            />
            <FormField
              {...bind(this, { value: 'repeatNewPassword' })}
              label={confirmPasswordLbl}
              name="confirmNewPassword"
              type="password"
              icon="p-icon-lock"
              autoComplete="new-password"
              required
              validator={this.validator}
            />
            <button type="submit" className="button button-primary mod-full" aria-busy={this.isSending || undefined}>
              {submitBtn}
            </button>
          </>
        )}
      </form>
    )
  }

  /** Whoever can't reach the school now may fill the form in: saving asks again. */
  private async checkLink(): Promise<void> {
    try {
      await UserSessionService.validateResetKey(this.userId, this.key)
    } catch (error) {
      // Only a definite refusal of the link stops here. With any other error the code goes on to
      // show the fields.
      if (error === BAD_LINK) return this.turnDown()
    }
    this.set('_showResetForm', true)
  }

  private turnDown(): void {
    // Needed when the refusal comes on saving, as the fields are on show by then; on the first
    // check they are still hidden.
    this.set('_showResetForm', false)
    this.set('resetMessage', lang.security.resetPassword.badKey)
  }

  private confirm(role: 'teacher' | 'student'): void {
    const { confirmTitle: title, confirmMsg: msg } = lang.security.resetPassword
    // The callbacks mention message before it is assigned, which works because they run only after
    // the window has been created.
    const message = new MessageWindow({
      title,
      msg,
      width: 400,
      // Only closes the window and leaves the way to the sign-in page to onClose; going there from
      // here as well would do it twice.
      submit: () => message.close(),
      // The link is used up, however the message is closed.
      onClose: () => void goToSignIn(role),
    })
    // Centred after opening, as the calls are chained in that order.
    message.open().center()
  }
}
