import { makeAutoObservable, runInAction } from 'mobx'
import { GOOGLE_DRIVE_APP_CONSTANTS } from '#drive/google/GOOGLE_DRIVE_APP_CONSTANTS.ts'
import { GoogleDriveAppService } from '#drive/google/GoogleDriveAppService.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { EMAIL_TIPS } from '#tenant-server/contract/registration.ts'
import { explainRefusal } from '../../passwords/explainRefusal.ts'
import { BrokeredLogin } from '../BrokeredLogin.ts'
import { OAUTH_EXCHANGE_TABLE } from '../OAUTH_EXCHANGE_TABLE.ts'
import type { ExchangeResult } from '../providers/CodeExchangeServer.ts'
import { SSO_ERROR_CODES } from '../SSO_ERROR_CODES.ts'
import { withFolder } from './googleRoutes.ts'

const { EXISTING_USER_LOGGED_IN, NEW_USER, TERMS_AND_CONDITIONS_REQUIRED, DRIVE_APP_UNKNOWN_ERROR } =
  GOOGLE_DRIVE_APP_CONSTANTS

/** Another try, or allowing pop-ups, would help with none of these. */
const FINAL: readonly unknown[] = [
  SSO_ERROR_CODES.OAUTH_REGISTRATION_DISABLED,
  SSO_ERROR_CODES.ACCOUNT_HAS_PASSWORD,
  SSO_ERROR_CODES.WRONG_ROLE,
  SSO_ERROR_CODES.NO_PROVIDERS,
  SSO_ERROR_CODES.PROVIDER_UNAVAILABLE,
]

/** A sign-in with Google that also opens the teacher's drive there, and ends on the builder page. */
export class GoogleSignIn {
  /** Somebody has to accept the terms first: a newcomer, with what Google has told of them, or a known user. */
  terms: { newcomer?: ExchangeResult; problem?: string } | undefined = undefined
  isBusy = false

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true })
  }

  async handleGoogleOauthLogin(): Promise<void> {
    if (this.isBusy) return
    this.isBusy = true
    try {
      const options = { client_id: await GoogleDriveAppService.getGdriveAppKey() }
      const { data, infoMsgKeys = [] } =
        (await BrokeredLogin.login(OAUTH_EXCHANGE_TABLE.PROVIDERS.GDRIVEAPP, options)) ?? {}
      if (infoMsgKeys?.includes(EXISTING_USER_LOGGED_IN)) goToBuilder()
      this.settle(infoMsgKeys?.includes(NEW_USER) ? { newcomer: data } : undefined)
    } catch (failure) {
      const owesConsent = failure === TERMS_AND_CONDITIONS_REQUIRED
      if (!owesConsent) showError(explainFailure(failure), 7000)
      this.settle(owesConsent ? {} : undefined)
    }
  }

  /** A newcomer gets an account by it; a known user's sign-in has only waited for it. */
  async acceptTerms(emailOptIn: boolean): Promise<void> {
    if (this.isBusy || !this.terms) return
    const { newcomer } = this.terms
    const optIns = [{ optIn: emailOptIn, optInType: { code: EMAIL_TIPS.code } }]
    this.isBusy = true
    try {
      await (newcomer
        ? GoogleDriveAppService.registerOAuthUser({ ...newcomer, optIns })
        : GoogleDriveAppService.acceptTerms())
      goToBuilder()
    } catch (failure) {
      runInAction(() => this.settle(this.terms && { newcomer, problem: explainRefusal(failure) }))
    }
  }

  closeTerms(): void {
    this.terms = undefined
  }

  private settle(terms: GoogleSignIn['terms']): void {
    this.terms = terms
    this.isBusy = false
  }
}

function explainFailure(failure: unknown): string {
  if (FINAL.includes(failure)) return explainRefusal(failure)
  return failure === DRIVE_APP_UNKNOWN_ERROR ? lang.google.errors.loginFailed : lang.google.errors.popupBlocker
}

function goToBuilder(): void {
  history.replaceState(null, '', `#!/${withFolder(ROUTES.GOOGLE_BUILDER)}`)
  location.reload()
}
