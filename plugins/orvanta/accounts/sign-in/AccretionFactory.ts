import { AppConfig, type SignInProvider } from '#foundation/users/AppConfig.ts'
import { Accretion, type LoginOptions } from './Accretion.ts'
import { OAUTH_EXCHANGE_TABLE } from './OAUTH_EXCHANGE_TABLE.ts'
import { AdfsServer, CleverServer, FacebookServer, GoogleServer, Office365Server } from './providers/providerServers.ts'
import { Server, type ServerClass } from './providers/Server.ts'
import { SSO_ERROR_CODES } from './SSO_ERROR_CODES.ts'

interface Configuration {
  securityDetails?: SignInProvider[]
}
type Accretions = Record<string, Accretion>

const { PROVIDERS, PROVIDERIDS } = OAUTH_EXCHANGE_TABLE
const EXCHANGEDATA: Partial<Record<string, (typeof OAUTH_EXCHANGE_TABLE.EXCHANGEDATA)['Google']>> =
  OAUTH_EXCHANGE_TABLE.EXCHANGEDATA

/** Serves every sign-in of this page. */
let configuration: Configuration | undefined

/** Makes the tenant's providers ready for a sign-in. Each step fails with a code of `SSO_ERROR_CODES`. */
export class AccretionFactory {
  static readonly mapping: Readonly<Record<string, ServerClass>> = {
    [PROVIDERS.GOOGLE]: GoogleServer,
    [PROVIDERS.GDRIVEAPP]: GoogleServer,
    [PROVIDERS.FACEBOOK]: FacebookServer,
    [PROVIDERS.OFFICE365]: Office365Server,
    [PROVIDERS.CLEVER]: CleverServer,
    [PROVIDERS.ADFS]: AdfsServer,
  }

  /** A provider object that can run the sign-in. */
  async make(name: string, options?: LoginOptions): Promise<Server> {
    const accretions = await this.makeAccretions(await this.vowAvailableProviders())
    const accretion = await this.decorateAccretion(await this.selectAccretion(accretions, name), name, options)
    return new (accretion.ctor ?? Server)(accretion)
  }

  async vowAvailableProviders(): Promise<Configuration> {
    try {
      configuration ??= await AppConfig.getProviders()
      return configuration
    } catch {
      throw SSO_ERROR_CODES.NO_PROVIDERS
    }
  }

  async makeAccretions({ securityDetails }: Configuration): Promise<Accretions> {
    if (!securityDetails?.length) throw SSO_ERROR_CODES.NO_PROVIDERS
    const prepared = securityDetails.map((record) => {
      const name = PROVIDERIDS[record.authProviderId] ?? record.providerName
      const ctor = AccretionFactory.mapping[name] ?? Server
      return [name, Object.assign(new Accretion(), { ctor }, record)] as const
    })
    return Object.fromEntries(prepared)
  }

  async selectAccretion(accretions: Accretions, name: string): Promise<Accretion> {
    const accretion = accretions[name === PROVIDERS.GDRIVEAPP ? PROVIDERS.GOOGLE : name]
    if (!accretion || !EXCHANGEDATA[name]) throw SSO_ERROR_CODES.PROVIDER_UNAVAILABLE
    if (!('clientKey' in accretion)) throw SSO_ERROR_CODES.INCOMPLETE_ACCRETION
    return accretion
  }

  async decorateAccretion(accretion: Accretion, name: string, options: LoginOptions = {}): Promise<Accretion> {
    const exchange = EXCHANGEDATA[name]
    const urlParts = exchange?.urlParts && {
      ...exchange.urlParts,
      query: {
        ...exchange.urlParts.query,
        redirect_uri: location.origin + (exchange.endingSlash ? '/' : ''),
        client_id: (name === PROVIDERS.GDRIVEAPP ? options.client_id : accretion.clientKey) ?? '',
      },
    }
    accretion.runtimeConfig = { ...options, ...exchange, ...(urlParts ? { urlParts } : {}) }
    return accretion
  }
}
