/*
 * Signs a teacher in by password or through a provider's window, and both ways end in `finish()`,
 * which records the school and then calls `onLoginSuccess`. A provider's answer doesn't come back
 * from the call that opens the window but as the event `provider-login-finish`, and is matched
 * with `asked`. Changed terms interrupt either way with a dialog, whose acceptance carries on to
 * the same end. User name and password stay in the DOM and are read from the form when needed.
 */
import { Component, createRef, type FormEvent } from 'react'
import { logService } from '#common/LogService.ts'
import { i18n } from '#common/shell/i18n.ts'
import type { Messages } from '#common/shell/messages.ts'
import { Link } from '../../components/Link.tsx'
import { Logo } from '../../components/Logo.tsx'
import { ConfirmationPanel } from '../../components/overlays/ConfirmationPanel.tsx'
import { ShellButton } from '../../components/ShellButton.tsx'
import { Transition } from '../../components/Transition.tsx'
import { host } from '../../host.ts'
import { authService, type OAuthRegistration, type SignInRecord } from '../../services/authService.ts'
import { cookies } from '../../services/cookies.ts'
import { rememberedLogin } from '../../services/rememberedLogin.ts'
import { type SecurityDetail, tenantService } from '../../services/tenantService.ts'
import { backEndAddress } from '../../utils/backEndAddress.ts'
import { displayTenant } from '../../utils/displayTenant.ts'
import { OrvantaWindow } from '../../windows/orvanta/OrvantaWindow.ts'
import { ErrorMessages } from './ErrorMessages.tsx'
import { LoginField } from './LoginField.tsx'
import { explainRefusal, hasNewTerms, type OAuthError, oauthErrorOf } from './loginErrors.ts'
import { ProviderButtons } from './ProviderButtons.tsx'
import { providerAddress } from './providerAddress.ts'
import { ReacceptToS } from './ReacceptToS.tsx'
import { RememberMe } from './RememberMe.tsx'
import { ToSPanel } from './ToSPanel.tsx'

/**
 * The four `show` options count as true when they are left out. The tenant link also needs a
 * `selectedTenant`.
 */
export interface LoginFormProps {
  selectedTenant?: string
  showLogo?: boolean
  showTenant?: boolean
  showResetOption?: boolean
  showRegisterOption?: boolean
  /**
   * Is awaited, so the button goes on loading until it is done; if it fails, the reason appears in
   * the form.
   */
  onLoginSuccess?: () => unknown
  onEditTenantClick?: () => unknown
  onLoginError?: (error: OAuthError) => unknown
}

interface LoginFormState {
  /**
   * `username` and `password` stand under their fields, `generic` under the submit button. The
   * object is replaced as a whole, so a new check also clears an old refusal.
   */
  errors: { username?: string[]; password?: string[]; generic?: string[] }
  rememberMe: boolean
  /** The system has no place for what would sign the teacher in again. */
  isForgetful: boolean
  defaultLoginId: string
  isSending: boolean
  /**
   * Empty until the school has answered, and then `ProviderButtons` draws nothing.
   */
  oauthProviders: SecurityDetail[]
  isLoadingOAuthProviders: boolean
  showToS: boolean
  tosData: OAuthRegistration
  reacceptToS: boolean
  acceptToSChecked: boolean
  cmsURL: string
  oauthError: OAuthError | null
}

/** While the school doesn't tell its providers. */
const QUESTION_PAUSE = 5000

/**
 * The first argument that the event `provider-login-finish` carries.
 */
type ProviderAnswer = Messages['provider-login-finish'][0]

/** Signs the teacher in at the chosen school, by password or at one of the school's outside providers. */
export class LoginForm extends Component<LoginFormProps, LoginFormState> {
  override state: LoginFormState = {
    errors: {},
    rememberMe: rememberedLogin.isWanted,
    isForgetful: false,
    defaultLoginId: rememberedLogin.loginId,
    isSending: false,
    oauthProviders: [],
    isLoadingOAuthProviders: false,
    showToS: false,
    tosData: {},
    reacceptToS: false,
    acceptToSChecked: false,
    cmsURL: '',
    oauthError: null,
  }
  private readonly form = createRef<HTMLFormElement>()
  /** Whose wish the tick is, until whoever signs in now touches it. */
  private tickedFor = rememberedLogin.loginId
  /** The provider at which the teacher is signing in, and what it has to bring back. */
  private asked: { providerId: string; state: string } | undefined
  /**
   * Clearing the timer isn't enough: a question still under way at unmount may fail afterwards and
   * would then set a new one.
   */
  private isGone = false
  /**
   * Keeps its value after the timer has fired, which is how `fetchOAuthProviders` knows that a
   * failure isn't the first.
   */
  private nextQuestion: ReturnType<typeof setTimeout> | undefined

  /**
   * The handler is an arrow function held in a field, so `off` gets the very function that `on`
   * got here. The requests run side by side and none holds up the form.
   */
  override componentDidMount(): void {
    host.on('provider-login-finish', this.handleOAuthLoginComplete)
    void this.fetchOAuthProviders()
    void this.fetchCMSBaseURL()
    if (rememberedLogin.isWanted) void this.askSystem()
  }

  override componentWillUnmount(): void {
    this.isGone = true
    clearTimeout(this.nextQuestion)
    host.off('provider-login-finish', this.handleOAuthLoginComplete)
  }

  /** Shows what is missing; a blank counts as a value. */
  validate(): boolean {
    // Only a missing value adds a key, so the number of keys tells whether the form is complete.
    // With the name `ab` and no password, `errors` is `{ password: [passwordEmpty] }`, one key,
    // and the result is false.
    const { username, password } = this.readFields()
    const { usernameEmpty, passwordEmpty } = i18n.errors.login
    const errors = {
      ...(username ? {} : { username: [usernameEmpty] }),
      ...(password ? {} : { password: [passwordEmpty] }),
    }
    this.setState({ errors })
    return Object.keys(errors).length === 0
  }

  /**
   * Until the address is there, `cmsURL` is empty and the links to the policies open nothing.
   */
  async fetchCMSBaseURL(): Promise<void> {
    this.setState({ cmsURL: await tenantService.getDotCmsUrl(this.tenant) })
  }

  /**
   * The common end of a failed provider sign-in. It frees the buttons and takes the terms dialog
   * away, so that the error doesn't share the screen with it.
   */
  handleOAuthError(oauthError: OAuthError): void {
    this.props.onLoginError?.(oauthError)
    this.setState({ oauthError, isSending: false, reacceptToS: false })
  }

  override render() {
    const { selectedTenant, showLogo = true, showTenant = true, onEditTenantClick } = this.props
    const { showResetOption = true, showRegisterOption = true } = this.props
    // With a remembered name the focus goes to the password, otherwise to the user name.
    const { errors, rememberMe, isForgetful, defaultLoginId, isSending, oauthError, showToS, tosData } = this.state
    const texts = i18n.components.panels.Login.form
    return (
      <>
        <form
          ref={this.form}
          className="login-form"
          noValidate
          onInput={this.handleInput}
          onSubmit={this.handleLoginDidClick}
        >
          {(showLogo || (showTenant && selectedTenant)) && (
            <header className="login-school">
              {showLogo && <Logo />}
              {showTenant && selectedTenant && (
                <Link
                  wrapperCls="mod-tenant"
                  icon="p-icon-pencil"
                  text={displayTenant(selectedTenant)}
                  action={onEditTenantClick}
                />
              )}
            </header>
          )}
          <LoginField
            key={defaultLoginId}
            name="username"
            placeholder={texts.usernamePlaceholder}
            defaultValue={defaultLoginId}
            autoFocus={!defaultLoginId}
            errors={errors.username}
          />
          <LoginField
            name="password"
            autoFocus={Boolean(defaultLoginId)}
            placeholder={texts.passwordPlaceholder}
            errors={errors.password}
          />
          <RememberMe
            text={i18n.components.panels.Login.form.rememberMe}
            isChecked={rememberMe}
            onDidChange={this.handleRememberMeDidClick}
          />
          {rememberMe && isForgetful && (
            <p className="login-note" role="status">
              {texts.notKept}
            </p>
          )}
          <ShellButton
            type={1}
            htmlType="submit"
            style="full"
            text={texts.loginButton}
            isLoading={isSending}
            disabled={isSending}
          />
          <ErrorMessages messages={errors.generic ?? []} />
          <div className="login-help">
            {showResetOption && (
              <p>
                <strong>{texts.troubleLoggingIn}</strong>
                <Link text={texts.resetPassword} action={this.handleResetPasswordDidClick} />
              </p>
            )}
            {showRegisterOption && (
              <p>
                <strong>{texts.noAccount}</strong>
                <Link text={texts.signUp} action={this.handleSignUpDidClick} />
              </p>
            )}
          </div>
          <ProviderButtons
            providers={this.state.oauthProviders}
            isDisabled={this.state.isLoadingOAuthProviders || isSending}
            onDidClick={this.handleOAuthDidClick}
          />
        </form>
        {this.state.reacceptToS && (
          <ReacceptToS
            cmsURL={this.state.cmsURL}
            isChecked={this.state.acceptToSChecked}
            isSending={isSending}
            onCheckedChange={this.handleAcceptToSCheckedChange}
            onAccept={this.handleAcceptUpdatedToS}
            onCancel={this.handleCancelAcceptUpdatedToS}
          />
        )}
        {oauthError && (
          <ConfirmationPanel
            wrapperCls="mod-full-screen"
            title={oauthError.header}
            message={oauthError.text}
            showYes={false}
            buttonCancelText={i18n.components.panel.close}
            onNo={this.handleOAuthErrorClose}
          />
        )}
        <Transition name="slide" covers wrapperCls="login-cover">
          {showToS && (
            <ToSPanel
              data={tosData}
              onToSCancel={() => this.setState({ isSending: false, showToS: false })}
              onOAuthRegistrationComplete={this.handleOAuthRegistrationDidComplete}
            />
          )}
        </Transition>
      </>
    )
  }

  private readonly handleLoginDidClick = async (event: FormEvent): Promise<void> => {
    event.preventDefault()
    // A submit during a running sign-in is dropped before `validate()`, which would otherwise
    // reset the errors meanwhile.
    if (this.state.isSending || !this.validate()) return
    const { username, password } = this.readFields()
    // Both are set before the school is asked, so they hold for a refused attempt too.
    rememberedLogin.isWanted = this.state.rememberMe
    rememberedLogin.keep(username)
    this.setState({ isSending: true })
    try {
      // The school is passed along because `tenantService.tenant` is set only in `finish()`.
      // Unlike the other ways in, this one goes to `finish()` without `keepDevice()`.
      await authService.login(username, password, this.tenant)
      await this.finish()
    } catch (error) {
      // New terms are no refusal: the dialog opens and the form shows no error. What
      // `onLoginSuccess` throws doesn't arrive here, since `finish()` catches it.
      if (hasNewTerms(error)) this.askForTerms()
      else this.setState({ isSending: false, errors: { generic: [explainRefusal(error)] } })
    }
  }

  /** On a shared board nobody stays signed in because a colleague wanted to. */
  private readonly handleInput = (): void => {
    // If the tick was remembered for `ab`, typing `abc` takes it away and going back to `ab`
    // restores it. An empty `tickedFor` leaves the tick alone.
    if (this.tickedFor) this.setState({ rememberMe: this.readFields().username === this.tickedFor })
  }

  private readonly handleRememberMeDidClick = (rememberMe: boolean): void => {
    // From here on the tick is the wish of whoever sits at the form, and `handleInput` no longer
    // changes it.
    this.tickedFor = ''
    rememberedLogin.isWanted = rememberMe
    this.setState({ rememberMe })
    if (rememberMe) void this.askSystem()
  }

  private readonly handleResetPasswordDidClick = (): void => this.openSchoolPage('forgot-password')

  private readonly handleSignUpDidClick = (): void => this.openSchoolPage('register')

  private readonly handleOAuthDidClick = async (provider: SecurityDetail): Promise<void> => {
    // Made anew for each click. It goes out with the address and has to come back with the code.
    const state = crypto.randomUUID()
    const orVantaURL = providerAddress(provider, this.tenant, state)
    if (!orVantaURL) return this.handleOAuthError(oauthErrorOf())
    // Has to be set before the window opens, because an answer without a question is ignored. A
    // second click replaces the first question, whose state then no longer matches.
    this.asked = { providerId: provider.authProviderId, state }
    await this.openWindow({ orVantaURL, route: '', provider: provider.authProviderId })
  }

  private readonly handleOAuthLoginComplete = async (answer: ProviderAnswer): Promise<void> => {
    const { asked } = this
    const { code, error, providerId, state } = answer
    // Answers to nobody's question and those of another provider are passed over in silence, and
    // the open question stays as it is.
    if (!asked || providerId !== asked.providerId) return
    // Cleared before the first `await`, so a second answer to the same question finds nothing to
    // match.
    this.asked = undefined
    // A code that answers no question of ours could sign the teacher in to somebody else's account.
    const isForeign = typeof code === 'string' && state !== asked.state
    if (error || !code || isForeign) return this.handleOAuthError(oauthErrorOf(error))
    this.setState({ isSending: true, errors: {} })
    try {
      const data = (await authService.oauthCallback(code as string | SignInRecord, providerId)) as OAuthRegistration
      // An `oAuthProviderId` in the result means that a registration has to be completed first.
      // `isSending` stays true behind the `ToSPanel` until the teacher cancels there or `finish()`
      // ends.
      if (data?.oAuthProviderId) this.setState({ showToS: true, tosData: data })
      else await this.keepAndFinish()
    } catch (failure) {
      if (hasNewTerms(failure)) this.askForTerms()
      else this.handleOAuthError(oauthErrorOf(failure))
    }
  }

  private readonly handleOAuthRegistrationDidComplete = async (): Promise<void> => {
    this.setState({ showToS: false })
    await this.keepAndFinish()
  }

  /**
   * Works from the previous state, so quick clicks in a row don't get lost.
   */
  private readonly handleAcceptToSCheckedChange = (): void =>
    this.setState(({ acceptToSChecked }) => ({ acceptToSChecked: !acceptToSChecked }))

  /**
   * Reached from the password as well as from a provider, since both call `askForTerms()`. After
   * the consent either goes on through `keepAndFinish()`.
   */
  private readonly handleAcceptUpdatedToS = async (): Promise<void> => {
    this.setState({ isSending: true })
    try {
      await authService.acceptTerms()
      // The dialog goes first, because a failure in `finish()` is shown in the form that it
      // covers.
      this.setState({ reacceptToS: false })
      await this.keepAndFinish()
    } catch (error) {
      this.handleOAuthError(oauthErrorOf(error))
    }
  }

  private readonly handleCancelAcceptUpdatedToS = (): void => this.setState({ reacceptToS: false })

  private readonly handleOAuthErrorClose = (): void => this.setState({ oauthError: null })

  private get tenant(): string {
    return this.props.selectedTenant ?? ''
  }

  /**
   * A field that isn't there, or a form that isn't mounted, gives an empty string rather than
   * `null`. Nothing is trimmed.
   */
  private readFields(): { username: string; password: string } {
    const fields = new FormData(this.form.current ?? undefined)
    return { username: String(fields.get('username') ?? ''), password: String(fields.get('password') ?? '') }
  }

  private async fetchOAuthProviders(): Promise<void> {
    // Also set for each repeated question, and taken back below whether the answer came or not.
    this.setState({ isLoadingOAuthProviders: true })
    try {
      this.setState({ oauthProviders: await tenantService.getOAuthProviders(this.tenant) })
    } catch (error) {
      // Only the first failure in a row of attempts is logged; otherwise a long time without
      // network would add a line with each try. The pause counts from the failure, so two
      // questions don't overlap, and a success sets no further timer.
      if (!this.nextQuestion) logService.warn('LoginForm -> fetchOAuthProviders', error)
      // The form may stand there before the network does, and some teachers have no password.
      if (!this.isGone) this.nextQuestion = setTimeout(() => void this.fetchOAuthProviders(), QUESTION_PAUSE)
    }
    this.setState({ isLoadingOAuthProviders: false })
  }

  /** The school has let the user in, but for the terms. */
  private askForTerms(): void {
    // The tick is taken out each time, so an earlier one can't count as consent to the terms shown
    // now. `isSending` has to be false, or both buttons of the dialog would stay disabled.
    this.setState({ isSending: false, reacceptToS: true, acceptToSChecked: false })
  }

  /**
   * Asked at the start if the tick is remembered, and again when it is set. The answer only
   * decides about the note under the tick; the tick itself stays.
   */
  private async askSystem(): Promise<void> {
    this.setState({ isForgetful: !(await authService.canKeepDevice()) })
  }

  private async keepAndFinish(): Promise<void> {
    // Without the record the teacher is signed in all the same, until the shell ends.
    await authService.keepDevice().catch((error) => logService.warn('LoginForm -> keepDevice', error))
    await this.finish()
  }

  private async finish(): Promise<void> {
    // The school is recorded in both places before `onLoginSuccess` runs, and stays recorded if
    // that fails.
    host.windows.shared.set('tenant', backEndAddress(this.tenant))
    // It may only have been proposed until now.
    tenantService.tenant = this.tenant
    try {
      await this.props.onLoginSuccess?.()
      this.setState({ isSending: false })
    } catch (error) {
      logService.error('LoginForm -> finish', error)
      this.setState({ isSending: false, errors: { generic: [explainRefusal(error)] } })
    }
  }

  /** The page ends through the shell's services, which a window has that was opened for a sign-in. */
  private openSchoolPage(route: string): void {
    // Another page is wanted now, so an answer to an earlier provider question no longer counts.
    this.asked = undefined
    void this.openWindow({ route, provider: route })
  }

  /**
   * Serves the providers, which come with `orVantaURL`, and the school's own pages, which come
   * with a `route`. The cookies are cleared only for the former and before the window opens; if
   * that fails, no window opens and the teacher sees the general error.
   */
  private async openWindow(page: { orVantaURL?: string; route: string; provider: string }): Promise<void> {
    const size = { width: 900, height: 700 }
    try {
      // A provider would let anybody in as the colleague who has signed in there before on this computer.
      if (page.orVantaURL) await cookies.clearOtherSites(backEndAddress(this.tenant))
      await OrvantaWindow.openOrvanta({ ...page, ...size, tenant: this.tenant, reload: true, frame: true })
    } catch (error) {
      logService.error('LoginForm -> openWindow', error)
      this.handleOAuthError(oauthErrorOf())
    }
  }
}
