/*
 * Extends the forgotten-password view into a full page with a heading, ways to sign in or
 * register, and links to the policies. The flag _confirmationMsg decides what stands in the
 * middle: the inherited form at first, and the directions after confirm has set it. The choices
 * and policy links are drawn in both states.
 */
import type { ReactNode } from 'react'
import { EXTERNAL_URLS } from '#foundation/constants/EXTERNAL_URLS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { closeShellWindow, ForgotPasswordView } from '../sign-in/ForgotPasswordView.tsx'

/** The same form as a page of its own, which ends with its confirmation. */
export class ForgotPasswordForm extends ForgotPasswordView {
  /**
   * These fields are only declared, which tells TypeScript their types but creates nothing at run
   * time. Real class fields would be initialised after the parent's constructor and could wipe
   * values set before that.
   */
  declare _tenantName: string
  declare _confirmationMsg: boolean
  declare privacyPolicy: string
  declare cookiePolicy: string
  declare termsOfService: string
  declare acceptableUsePolicy: string

  override init(options: object): void {
    // The options are spread after the default, so a caller can open the page with the
    // confirmation already showing.
    super.init({ _confirmationMsg: false, ...options })
    this._tenantName = AppConfig.name
    this.privacyPolicy = EXTERNAL_URLS.PRIVACY_POLICY
    this.cookiePolicy = EXTERNAL_URLS.COOKIE_POLICY
    this.termsOfService = EXTERNAL_URLS.TERMS_OF_SERVICE
    this.acceptableUsePolicy = EXTERNAL_URLS.ACCEPTABLE_USE_POLICY
  }

  override afterRender(): void {
    super.afterRender()
    // Set after the parent's own work on each call; a page without a .spa element is left as it
    // is.
    document.querySelector('.spa')?.setAttribute('data-cssMode', 'responsive')
  }

  /**
   * Replaces the parent's confirm without calling it. The flag makes the next drawing show the
   * directions in place of the form, and only then is the shell window asked to close.
   */
  override confirm(): void {
    this.set('_confirmationMsg', true)
    closeShellWindow()
  }

  _onLoginClick(): void {
    AppRouter.navigate('/login')
  }

  _goBack(): void {
    AppRouter.navigate('/login')
  }

  _onRegisterClick(): void {
    AppRouter.navigate('/register')
  }

  override _tplContent(): ReactNode {
    // The title, the body and the register button are each chosen anew on every drawing. The
    // button is there only while AppConfig allows registration; super._tplContent supplies the
    // form itself.
    const { title, confirmationMsg, loginBtn, registerBtn } = lang.security.forgotPassword
    return (
      <div className="ov-account-form">
        <h1>{this._confirmationMsg ? confirmationMsg.title : title}</h1>
        {this._confirmationMsg ? <p role="status">{confirmationMsg.directions}</p> : super._tplContent()}
        <div className="ov-account-form__choices">
          <button type="button" className="button mod-link-styles" onClick={() => this._onLoginClick()}>
            {loginBtn}
          </button>
          {AppConfig.isRegistrationAllowed() && (
            <button type="button" className="button mod-link-styles" onClick={() => this._onRegisterClick()}>
              {registerBtn}
            </button>
          )}
        </div>
        <PolicyLinks
          links={[
            [lang.core.external.footer.tos, this.termsOfService],
            [lang.core.external.footer.privacyPolicy, this.privacyPolicy],
            [lang.core.external.footer.cookiePolicy, this.cookiePolicy],
            [lang.security.forgotPassword.acceptableUseLbl, this.acceptableUsePolicy],
          ]}
        />
      </div>
    )
  }
}

/**
 * Each address doubles as the React key, so no two links in one list may share an address. They
 * open in a new tab, which leaves a half-filled form in place.
 */
function PolicyLinks({ links }: { links: [text: string, url: string][] }) {
  return (
    <p className="ov-account-form__policies ov-small">
      {links.map(([text, url]) => (
        <a key={url} href={url} target="_blank" rel="noopener">
          {text}
        </a>
      ))}
    </p>
  )
}
