/*
 * Runs the whole sign-in: the password form, the providers' buttons, and the windows for terms,
 * registration and forgotten passwords. A password goes through `_tenantLogin` to `loginSuccess`;
 * a provider's answer goes through `openProviderURL`, which either finishes or first registers the
 * person. Failures of both ways end in `loginFailed`, which shows a message or opens the terms,
 * after which `acceptTerms` resumes through `termsAcceptCallback`. `isSending` guards the password
 * and the registration, `_pendingOAuth` each provider.
 */
import type { FormEvent, MouseEvent, ReactNode } from 'react'
import { EXTERNAL_URLS } from '#foundation/constants/EXTERNAL_URLS.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { readLoginSettings, setAppQueryLoginSettings } from '#foundation/hosts/loginSettings.ts'
import { orVantaAppQuery } from '#foundation/hosts/orVantaAppQuery.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { FetchClient } from '#foundation/rest/FetchClient.ts'
import type { RestEnvelope } from '#foundation/rest/RestEnvelope.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { generateUserDeviceToken } from '#foundation/users/UserController.ts'
import { type SignInRecord, UserSessionService } from '#foundation/users/UserSessionService.ts'
import { readCookie, removeCookie, writeCookie } from '#foundation/utils/cookies.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { LegacyStorageHelper } from '#foundation/utils/StorageHelper.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { type WindowOptions, WindowView } from '#ui-kit/legacy/windows/WindowView.tsx'
import { explainRefusal } from '../passwords/explainRefusal.ts'
import { FormValidator } from '../passwords/FormValidator.ts'
import { AccretionFactory } from './AccretionFactory.ts'
import { BrokeredLogin } from './BrokeredLogin.ts'
import { ForgotPasswordView } from './ForgotPasswordView.tsx'
import { gotoOrvanta } from './gotoOrvanta.ts'
import { LegalConsentCheckbox } from './LegalConsentCheckbox.tsx'
import { OAUTH_EXCHANGE_TABLE } from './OAUTH_EXCHANGE_TABLE.ts'
import { OAuthRegisterView, type OAuthRegistration } from './OAuthRegisterView.tsx'
import { isButtonOf, type ProviderButton, toProviderButton } from './providerButtons.ts'
import type { ExchangeResult } from './providers/CodeExchangeServer.ts'
import { registerOAuthUser } from './registerOAuthUser.ts'
import { SignInForm } from './SignInForm.tsx'
import { SSO_ERROR_CODES } from './SSO_ERROR_CODES.ts'
import { TermsForm } from './TermsForm.tsx'

export interface SignInOptions {
  role?: 'teacher' | 'student'
  /** Inside the desktop shell, this provider's sign-in starts at once. */
  provider?: string
  /** Without the providers. */
  isLearner?: boolean
  /** Looks at the signed-in user, who has to be a student. */
  successLoginCallback?: () => Promise<{ isLearner?: boolean }>
  /** What follows once somebody is signed in; the application, unless told otherwise. */
  loginSuccessCallback?: () => unknown
  sourceSystem?: string
  /** What has been typed already. */
  account?: string
  /**
   * The sign-in page passes both on when the role is switched, as it then makes a new view.
   */
  password?: string
  /** Why they have to sign in. */
  loginMessage?: string
}

/** As whom somebody has signed in here last. */
export const LAST_ROLE = 'signInRole'
/**
 * The name of the cookie for the choice itself. The account has a second one, which exists only
 * while the choice is on.
 */
const KEEP_SIGNED_IN = 'keepSignedIn'
const ACCOUNT = 'or_vanta_userid'
const YEAR = 365
/**
 * Arrives either as one of the back-end's error keys or as the bare failure that
 * `getProviderURLFailed` makes of a provider's demand for consent.
 */
const TERMS = 'error.login.terms.conditions'
const SIGNED_IN = 'success.user.login'

/** Where teachers and students enter: by password, or at one of the tenant's providers. */
export class SignInView extends LegacyView {
  /**
   * `declare` only tells the compiler of a field and emits no code, so these can't overwrite what
   * `init` has set.
   */
  declare role: 'teacher' | 'student'
  declare isLearner?: boolean
  declare sourceSystem?: string
  declare successLoginCallback?: SignInOptions['successLoginCallback']
  declare loginSuccessCallback: () => unknown

  declare _tenantName: string
  declare _tosURL: string
  declare _privacyPolicyURL: string
  declare _cookiePolicyURL: string
  declare _oauthTosCheckboxLabel: string
  /** The running sign-ins, by the provider's name. */
  declare _pendingOAuth: Map<string, Promise<unknown>>
  declare _hasSocialLogin: boolean
  declare desktopProvider?: string

  declare loginTitle: string
  declare isTeacher: boolean
  declare keepSignedIn: boolean
  declare account: string
  declare password: string
  declare loginMessage: string
  /** The account that was refused here is a student's. */
  declare isOfStudent: boolean
  declare isSending: boolean
  declare securityDetails: ProviderButton[]
  declare validator: FormValidator
  declare form?: HTMLFormElement
  declare termsAndConditionsWindow?: WindowView
  /**
   * How to go on once the terms are accepted. Set before the window can open, since `acceptTerms`
   * calls whatever is here.
   */
  declare termsAcceptCallback?: (result?: RestEnvelope<SignInRecord>) => unknown
  declare oauthRegistration?: OAuthRegisterView
  declare oauthRegistrationWindow?: WindowView
  declare forgotPassword?: ForgotPasswordView
  declare forgotPasswordWindow?: WindowView

  override init(options: SignInOptions): void {
    // The options are spread last, so they win over the defaults, the callback included. An option
    // given as undefined would still replace its default.
    super.init({
      role: 'teacher',
      // The home page is the teachers': a student's header doesn't even lead there.
      loginSuccessCallback: () => {
        LegacyStorageHelper.setValue(LAST_ROLE, this.role)
        gotoOrvanta(this.isTeacher ? ROUTES.HOME : ROUTES.CLASS_PAGE)
        // The emptied form is busy until the page has gone.
        return new Promise(() => {})
      },
      account: '',
      password: '',
      loginMessage: '',
      isOfStudent: false,
      keepSignedIn: false,
      isSending: false,
      securityDetails: [],
      ...options,
    })
    this._tenantName = AppConfig.name
    this._tosURL = EXTERNAL_URLS.TERMS_OF_SERVICE
    this._privacyPolicyURL = EXTERNAL_URLS.PRIVACY_POLICY
    this._cookiePolicyURL = EXTERNAL_URLS.COOKIE_POLICY
    // Needs the role that `super.init` has set, and throws for one without a legal copy.
    this._oauthTosCheckboxLabel = LegalConsentCheckbox.generateLegacyCopy(this.role)
    this._pendingOAuth = new Map()
    this._hasSocialLogin = false
    this.desktopProvider = options.provider
    // Derived once: changing `role` later would alter neither this nor the title, which is why
    // another role needs another view.
    this.isTeacher = this.role === 'teacher'
    const { formTitleTeacher, formTitleStudent } = lang.security.login
    this.loginTitle = this.isTeacher ? formTitleTeacher : formTitleStudent
    this.validator = new FormValidator()
  }

  override afterRender(): void {
    super.afterRender()
    document.querySelector('.spa')?.setAttribute('data-cssMode', 'responsive')
    this.set('keepSignedIn', readCookie(KEEP_SIGNED_IN) === 'true')
    // An account that was handed in wins over the remembered one.
    if (!this.account && this.keepSignedIn) this.set('account', readCookie(ACCOUNT) ?? '')
    // Puts the cursor where typing goes on: with a known account in the password field, otherwise
    // in the account field.
    this.form?.querySelector<HTMLElement>(`[name=${this.account ? 'password' : 'account'}]`)?.focus()
    if (!this.isLearner) void this.renderProviders()
    // Made ahead but not shown; `loginFailed` opens it when the back-end asks for the terms.
    this.termsAndConditionsWindow = this.createModal({
      title: lang.security.oauthregister.title,
      width: 800,
      content: <TermsForm html={this._oauthTosCheckboxLabel} onAccept={() => this.acceptTerms()} />,
    })
  }

  /** A window that its opener shows when it is needed. */
  createModal(options: WindowOptions): WindowView {
    return new WindowView({ wrapperCls: 'ov-account-window', ...options })
  }

  async renderProviders(): Promise<void> {
    // Kept for the click: browsers only open a window at once, not after a request.
    const providers = await new AccretionFactory().vowAvailableProviders().catch(() => undefined)
    // The view may have been closed while the request ran. If the providers can't be loaded, the
    // password form simply stays as it is.
    if (!providers || this.isDestroyed) return
    this.set('securityDetails', (providers.securityDetails ?? []).map(toProviderButton))
    this.set('_hasSocialLogin', this.securityDetails.length > 0)
    this.trigger('signin:rendered')
    const provider = DesktopBridge.isDesktopApp() ? this.desktopProvider : undefined
    if (!provider) return
    // Started without waiting, as `startProviderLogin` deals with its own failures. Outside the
    // shell this point isn't reached, and a press is needed.
    for (const button of this.securityDetails) if (isButtonOf(button, provider)) void this.startProviderLogin(button)
  }

  submit(event: FormEvent): void {
    event.preventDefault()
    // The submit button isn't disabled while sending, only marked as busy, so a second press or
    // Enter has to be stopped here.
    if (!this.isSending) void this._tenantLogin(this.account, this.password)
  }

  async _tenantLogin(account: string, password: string): Promise<void> {
    // The choice is kept even if the form turns out incomplete or the sign-in fails. Unticking the
    // box also forgets the account that was stored earlier.
    writeCookie(KEEP_SIGNED_IN, String(this.keepSignedIn), YEAR)
    if (this.keepSignedIn) writeCookie(ACCOUNT, account, YEAR)
    else removeCookie(ACCOUNT)
    if (this.form && !this.validator.validate(this.form)) return

    this.set('isSending', true)
    this.set('loginMessage', '')
    try {
      // Both waits are inside the `try`, so a failure of what follows the sign-in is shown too,
      // and the form stays busy until the page has taken over. The account is trimmed, but the
      // password is sent as typed, since spaces may belong to it.
      await this.loginSuccess(await this.sendCredentials(account.trim(), password))
    } catch (error) {
      this.loginFailed(error)
    } finally {
      this.set('isSending', false)
    }
  }

  async loginSuccess(result?: RestEnvelope<SignInRecord>): Promise<void> {
    // Emptied before anything else is awaited, so the password doesn't linger in the form while
    // the page goes on.
    this.set('account', '')
    this.set('password', '')
    setAppQueryLoginSettings(result?.data, this.keepSignedIn)
    if (this.successLoginCallback) {
      // Three outcomes: no user could be read, and the page loads anew; the user is no student,
      // and is signed out again with a message; or it is a student, and the sign-in goes on below.
      const user = await this.successLoginCallback().catch(() => undefined)
      if (!user) return location.reload()
      if (!user.isLearner) {
        this.set('loginMessage', lang.security.login.userIsNotStudent)
        return void (await UserSessionService.logout())
      }
    }
    await this.loginSuccessCallback()
  }

  /** Shows why a sign-in has failed. False when there is nothing to show. */
  loginFailed(error: unknown): boolean {
    if (!error) return false
    // Set on every failure, so the offer to go to the student form disappears again when the next
    // error is a different one.
    this.set('isOfStudent', hasError(error, MESSAGE_KEYS.wrongRole))
    // The error may be a plain string, such as a provider's code; destructuring it just gives
    // undefined for both names.
    const { error: cause, errorMsgKeys } = error as { error?: { popupWindowFailed?: boolean }; errorMsgKeys?: string[] }
    if (error === TERMS || errorMsgKeys?.includes(TERMS)) {
      // No message is shown in this case, as the terms window does the asking. `proxy` keeps the
      // method tied to this view when it is called from the window's handler.
      this.termsAcceptCallback = this.proxy(this.loginSuccess)
      this.termsAndConditionsWindow?.open()
    } else if (cause?.popupWindowFailed) {
      this.set('loginMessage', lang.security.login.popupWindowFailed)
    } else {
      this.set('loginMessage', explainRefusal(error))
    }
    // Clears the marks on the fields, so that only the reason for the refusal is left to read.
    this._resetValidation()
    return true
  }

  _resetValidation(): void {
    this.validator.reset()
  }

  /** `data` of the event is the provider whose button was pressed. */
  _onProviderLoginClick(event: Pick<MouseEvent, 'preventDefault'> & { data: ProviderButton }): void {
    event.preventDefault()
    void this.startProviderLogin(event.data)
  }

  /** Takes a sign-in at a provider to its end: somebody is signed in, or has to get an account first. */
  async openProviderURL(answer: RestEnvelope<ExchangeResult> | string | undefined): Promise<void> {
    // The desktop shell goes on by itself.
    if (!answer) return
    // The answer may come as JSON text or as an envelope. One without `data` counts as an empty
    // result, and so as a person who is already known.
    const { data = {} }: RestEnvelope<ExchangeResult> = typeof answer === 'string' ? JSON.parse(answer) : answer
    // An `oAuthProviderId` means that the back-end has no account for this person yet. Without it
    // they are signed in, and the rest of the method is skipped.
    if (!data.oAuthProviderId) return this._onRegisterSuccess(data)
    if (Environment.mobile) {
      showError(lang.security.mobileError, 3000)
    } else if (!AppConfig.isOAuthRegistrationEnabled()) {
      this.loginFailed(lang.security.oauthregister.oAuthError)
    } else if (AppConfig.needRegistrationOptIn()) {
      this.askForOptIn(data)
    } else {
      // No window is needed here, so registration starts at once, with the emails declined.
      await this._onRegisterOAuthUser({ emailOptIn: false, oAuthData: data })
    }
  }

  async _onRegisterOAuthUser({ emailOptIn, oAuthData }: OAuthRegistration): Promise<void> {
    // The provider's word counts once: a second press would be refused.
    if (this.isSending) return
    this.set('isSending', true)
    try {
      // The window stays open until the back-end has answered, and closes either way: on success
      // the page goes on, on failure the reason stands in the form behind it.
      const data = await registerOAuthUser({ emailOptIn, oAuthData }, this._calcFoundationRole())
      this.oauthRegistrationWindow?.close()
      await this._onRegisterSuccess(data ?? {})
    } catch (error) {
      this.oauthRegistrationWindow?.close()
      this.loginFailed(error)
    } finally {
      this.set('isSending', false)
    }
  }

  _onCancelRegisterOAuthUser(): void {
    this.oauthRegistrationWindow?.close()
  }

  async _onRegisterSuccess(data: ExchangeResult): Promise<void> {
    if (orVantaAppQuery.isPptPlugin()) {
      // A token is made only if the code says that somebody is signed in and no token came along.
      // With one in `data`, or with another code, `data` is handed over as it is.
      const needsToken = data.code === SIGNED_IN && !data.deviceAccessToken
      setAppQueryLoginSettings(needsToken ? (await createDeviceToken()).data : data, this.keepSignedIn)
    }
    this.loginSuccessCallback()
  }

  /** Gets the codes of `SSO_ERROR_CODES`. */
  getProviderURLFailed(failure: unknown): void {
    // A provider's demand for consent is turned into the back-end's key for the terms, so both
    // ways open the same window. Other failures pass through unchanged.
    this.loginFailed(failure === SSO_ERROR_CODES.CONSENT_REQUIRED ? TERMS : failure)
  }

  /** The role as the back-end calls it. */
  _calcFoundationRole(): string {
    return this.isTeacher ? 'STAFF' : 'STUDENT'
  }

  openForgotPassword(): void {
    // Made at the first press and used again afterwards, so an address typed earlier is still
    // there when the window is reopened.
    if (!this.forgotPasswordWindow) {
      this.forgotPassword = new ForgotPasswordView()
      this.forgotPassword.bind('resend:success', () => this.forgotPasswordWindow?.close())
      const { title } = lang.security.forgotPassword
      this.forgotPasswordWindow = this.createModal({ title, content: this.forgotPassword })
    }
    this.forgotPasswordWindow.open()
  }

  override destroy(): void {
    // The windows and the views inside them are separate objects, so both are listed. Some may be
    // undefined, as they are made only when needed.
    this._destroyProperty(
      this.termsAndConditionsWindow,
      this.oauthRegistrationWindow,
      this.oauthRegistration,
      this.forgotPasswordWindow,
      this.forgotPassword,
    )
    super.destroy()
  }

  override _tplContent(): ReactNode {
    return <SignInForm view={this} />
  }

  private sendCredentials(account: string, password: string): Promise<RestEnvelope<SignInRecord>> {
    // In the presentation add-in the sign-in is tied to a device, whose id and name come from the
    // add-in's settings. This way sends no role, unlike the one for browsers.
    if (!orVantaAppQuery.isPptPlugin()) {
      return UserSessionService.login(account, password, this._calcFoundationRole(), '', this.sourceSystem)
    }
    const { deviceId = '', deviceName = '' } = readLoginSettings()
    return UserSessionService.loginDevice(account, password, deviceId, deviceName, this.sourceSystem)
  }

  private async startProviderLogin({ authProviderId, providerName }: ProviderButton): Promise<void> {
    // Set up front, because a provider may ask for the terms before anybody is signed in.
    this.termsAcceptCallback = this.proxy(this.loginSuccess)
    // A known id decides the name, whatever the record itself says; with an unknown id the
    // record's `providerName` is used.
    const name = OAUTH_EXCHANGE_TABLE.PROVIDERIDS[authProviderId] ?? providerName
    // Further presses on the same provider do nothing while its sign-in runs, but another provider
    // can be started beside it.
    if (this._pendingOAuth.has(name)) return
    this.set('loginMessage', '')
    // In the desktop shell the last argument is true and the page itself leaves for the provider;
    // in a browser it stays.
    const login = BrokeredLogin.login(name, { role: this._calcFoundationRole() }, DesktopBridge.isDesktopApp())
      .then((answer) => this.openProviderURL(answer))
      .catch((failure) => this.getProviderURLFailed(failure))
    // What is stored already has its failures handled, so a refused sign-in still gets to the
    // `delete` below and the button works again.
    this._pendingOAuth.set(name, login)
    await login
    this._pendingOAuth.delete(name)
  }

  private askForOptIn(oAuthData: ExchangeResult): void {
    // View and window are made once and kept, so the listeners are bound only once as well.
    if (!this.oauthRegistration) {
      const view = new OAuthRegisterView({ oAuthData, role: this.role })
      view.bind(view.EVENTS.REGISTER, (event: OAuthRegistration) => this._onRegisterOAuthUser(event))
      view.bind(view.EVENTS.CANCEL, () => this._onCancelRegisterOAuthUser())
      this.oauthRegistration = view
      this.oauthRegistrationWindow = this.createModal({ title: lang.security.oauthregister.header, content: view })
    }
    // A second attempt may be another person's.
    this.oauthRegistration.set('oAuthData', oAuthData)
    this.oauthRegistrationWindow?.open()
  }

  private async acceptTerms(): Promise<void> {
    try {
      await FetchClient.post('user/acceptTermsAndConditions', {}, { appendDefaultProtocol: true, care: 'signing-in' })
      this.termsAndConditionsWindow?.close()
      // Only the add-in needs a device token to go on with. Elsewhere the callback gets undefined,
      // and `loginSuccess` has no data to pass on.
      await this.termsAcceptCallback?.(orVantaAppQuery.isPptPlugin() ? await createDeviceToken() : undefined)
    } catch (error) {
      // Closed before the failure is shown, because `loginFailed` opens this same window again if
      // the terms are still what is missing.
      this.termsAndConditionsWindow?.close()
      this.loginFailed(error)
    }
  }
}

function createDeviceToken() {
  // A device that the settings don't name is sent as two empty strings, just as in
  // `sendCredentials`.
  const { deviceId = '', deviceName = '' } = readLoginSettings()
  return generateUserDeviceToken(deviceId, deviceName)
}
