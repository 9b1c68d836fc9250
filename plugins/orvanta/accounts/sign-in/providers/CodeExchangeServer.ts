import { PROTOCOL } from '#foundation/constants/PROTOCOL.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { readLoginSettings } from '#foundation/hosts/loginSettings.ts'
import { orVantaAppQuery } from '#foundation/hosts/orVantaAppQuery.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import type { RestEnvelope } from '#foundation/rest/RestEnvelope.ts'
import { FailedRequest } from '#foundation/rest/request.ts'
import type { Accretion } from '../Accretion.ts'
import { SSO_ERROR_CODES } from '../SSO_ERROR_CODES.ts'

/** What the back-end says to a provider's code: who is signed in now, or whom it doesn't know yet. */
export interface ExchangeResult {
  code?: string
  userLoginId?: string
  deviceAccessToken?: string
  /** Where the signed-in user goes on. */
  redirectUrl?: string
  /** The person has no account yet; the rest is what the provider tells of them. */
  oAuthProviderId?: string
  oAuthAuthCode?: string
  role?: string
}

const CODES: Record<string, string> = {
  'error.login.bad.credentials': SSO_ERROR_CODES.BAD_CREDENTIALS,
  'error.login.wrong.role': SSO_ERROR_CODES.WRONG_ROLE,
  'error.login.terms.conditions': SSO_ERROR_CODES.CONSENT_REQUIRED,
  'error.drive.app.unknown.error': 'error.drive.app.unknown.error',
  'oauth.account.has.password': SSO_ERROR_CODES.ACCOUNT_HAS_PASSWORD,
  'oauth.registration.disabled': SSO_ERROR_CODES.OAUTH_REGISTRATION_DISABLED,
}

/** The back-end's side of a sign-in at a provider: it checks the code that the provider gave. */
export class CodeExchangeServer {
  readonly accretion: Accretion

  constructor(accretion: Accretion) {
    this.accretion = accretion
  }

  /** Gives the back-end's answer; nothing inside the desktop shell, which exchanges the code itself. */
  async vowSession(code: string): Promise<RestEnvelope<ExchangeResult> | undefined> {
    const { runtimeConfig } = this.accretion
    if (!runtimeConfig?.endpoint) return { data: { code } }
    if (DesktopBridge.isEmbeddedInsideDesktop()) return undefined
    const answer = await RestClient.handle<ExchangeResult>(
      { url: runtimeConfig.endpoint, data: JSON.stringify(buildBody(this.accretion, code)) },
      true,
    ).catch((failure) => Promise.reject(this.mapErrors(failure)))
    if (answer.data) Object.assign(answer.data, { oAuthAuthCode: code, role: runtimeConfig.role })
    return answer
  }

  mapErrors(failure: unknown): string {
    const keys = failure instanceof FailedRequest ? failure.responseJSON?.errorMsgKeys : undefined
    return CODES[keys?.[0] ?? ''] ?? SSO_ERROR_CODES.INTERNAL_ERROR
  }
}

function buildBody({ runtimeConfig = {}, callBackUrl, role, additionalUsageTypes }: Accretion, code: string): object {
  const usageTypes = runtimeConfig.additionalUsageTypes ?? additionalUsageTypes
  return {
    sourceSystem: PROTOCOL.SOURCE.orvanta,
    sourceVersion: PROTOCOL.VERSION.v3,
    code,
    ...(orVantaAppQuery.isPptPlugin() ? { deviceId: readLoginSettings().deviceId } : {}),
    callbackUrl: runtimeConfig.urlParts?.query?.redirect_uri ?? callBackUrl,
    role: runtimeConfig.role ?? role ?? 'STAFF',
    ...(usageTypes ? { additionalUsageTypes: usageTypes } : {}),
  }
}
