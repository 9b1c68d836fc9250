import type { SignInProvider } from '#foundation/users/AppConfig.ts'
import type { ExchangeData } from './OAUTH_EXCHANGE_TABLE.ts'
import type { ServerClass } from './providers/Server.ts'

/** What the caller of a sign-in may ask for. */
export interface LoginOptions {
  role?: string
  additionalUsageTypes?: unknown
  client_id?: string
}

/** One of the tenant's providers, prepared for a sign-in. */
export class Accretion implements Partial<SignInProvider> {
  readonly config: object | undefined
  declare authProviderId?: string
  declare providerName?: string
  declare clientKey?: string
  declare providerURL?: string
  declare cleverDistrictId?: string
  declare callBackUrl?: string
  declare role?: string
  declare additionalUsageTypes?: unknown
  /** Runs the sign-in. */
  declare ctor?: ServerClass
  /** The caller's options and what the provider needs. */
  declare runtimeConfig?: LoginOptions & Partial<ExchangeData>

  constructor(config?: object) {
    this.config = config
  }
}
