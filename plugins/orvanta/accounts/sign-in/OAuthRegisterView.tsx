/*
 * Shows a form with the terms and, for some teachers, a box for agreeing to emails. The view signs
 * nobody up: it keeps what the provider's sign-in has yielded, and hands it back with the choice
 * in a `REGISTER` event once the terms are accepted. `CANCEL` carries nothing. Whoever opens the
 * view listens for both events and closes the window around it.
 */
import type { FormEvent, ReactNode } from 'react'
import { EXTERNAL_URLS } from '#foundation/constants/EXTERNAL_URLS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { bind } from '#ui-kit/legacy/binders/binders.tsx'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import type { ObservableRecord } from '#ui-kit/legacy/core/ObservableRecord.ts'
import { FormValidator } from '../passwords/FormValidator.ts'
import { ConsentField } from './ConsentField.tsx'
import { LegalConsentCheckbox } from './LegalConsentCheckbox.tsx'
import type { ExchangeResult } from './providers/CodeExchangeServer.ts'

/**
 * The payload of the `REGISTER` event, which the sign-in view passes on to the registration.
 */
export interface OAuthRegistration {
  emailOptIn: boolean
  /** What the back-end told of a person whom it doesn't know yet. */
  oAuthData: ExchangeResult
}

/** Asks somebody who signs in at a provider for the first time to accept the terms. */
export class OAuthRegisterView extends LegacyView {
  /**
   * An observable record here, though `init` is given a plain object; `toJSON` turns it back
   * before it leaves the view.
   */
  declare oAuthData: ObservableRecord
  declare role: string
  declare emailOptInAvailable: boolean
  declare emailOptIn: boolean
  declare tosURL: string
  declare privacyPolicyURL: string
  declare cookiePolicyURL: string
  /** HTML. */
  declare tosLabel: string
  declare validator: FormValidator
  /**
   * Filled in by the `element` binding of the form, so it is undefined until the form has been
   * rendered.
   */
  declare form?: HTMLFormElement

  /**
   * Adds to the inherited events instead of replacing them. Listeners should take the names from
   * here.
   */
  override get EVENTS() {
    return { ...super.EVENTS, REGISTER: 'register', CANCEL: 'cancel' }
  }

  override init(options: { oAuthData?: object; role?: string }): void {
    // Has to come first, as the lines below read `role` from the view. The email choice starts
    // unticked.
    super.init({ emailOptIn: false, ...options })
    // Students aren't offered the emails at all, and teachers only where the tenant allows them.
    // Where the box is missing, `emailOptIn` keeps the value that it started with.
    this.emailOptInAvailable = this.role === 'teacher' && AppConfig.allowEmail()
    this.tosURL = EXTERNAL_URLS.TERMS_OF_SERVICE
    this.privacyPolicyURL = EXTERNAL_URLS.PRIVACY_POLICY
    this.cookiePolicyURL = EXTERNAL_URLS.COOKIE_POLICY
    // Throws for a role without a text, a missing one included, so the view can't be made without
    // a valid role.
    this.tosLabel = LegalConsentCheckbox.generateLegacyCopy(this.role)
    this.validator = new FormValidator()
  }

  _onRegisterClick(event: FormEvent): void {
    event.preventDefault()
    // Without a rendered form there is no consent to check, and so nothing is sent.
    if (!this.form || !this.validator.validate(this.form)) return
    this.trigger(this.EVENTS.REGISTER, { emailOptIn: this.emailOptIn, oAuthData: this.oAuthData.toJSON() })
  }

  _onRegisterCancelClick(): void {
    this.trigger(this.EVENTS.CANCEL, {})
  }

  override _tplContent(): ReactNode {
    const { description, registerBtn, cancelBtn } = lang.security.oauthregister
    return (
      <form
        {...bind(this, { element: 'form' })}
        className="ov-account-form"
        noValidate
        onSubmit={(event) => this._onRegisterClick(event)}
      >
        <p>{description}</p>
        <ConsentField html={this.tosLabel} validator={this.validator} />
        {this.emailOptInAvailable && (
          <label className="ov-check">
            <input type="checkbox" name="emailOptIn" {...bind(this, { checked: 'emailOptIn' })} />
            <i />
            <span>{lang.registration.EmailConsent.label}</span>
          </label>
        )}
        <div className="button-group mod-end">
          <button type="button" className="button button-secondary" onClick={() => this._onRegisterCancelClick()}>
            {cancelBtn}
          </button>
          <button type="submit" className="button button-primary">
            {registerBtn}
          </button>
        </div>
      </form>
    )
  }
}
