import { FEATURES, ROSTER_TYPES } from '../constants/FEATURES.ts'
import type { TenantConfig } from '../records/TenantConfigSchema.ts'
import { Environment } from '../rest/Environment.ts'
import { FetchClient } from '../rest/FetchClient.ts'

type Feature = string | { id?: string }

/** A tenant's configuration as it may be given: features as records or bare ids, and any field missing. */
export type TenantSettings = Partial<Omit<TenantConfig, 'features'>> & { features?: readonly Feature[] }

/** A provider at which the tenant's users can sign in. */
export interface SignInProvider {
  authProviderId: string
  providerName: string
  buttonColorCode?: string
  clientKey?: string
  providerURL?: string
  cleverDistrictId?: string
}

const DEFAULT_TRANSPORTS = ['websocket', 'xhr-streaming', 'xhr-polling']
const { CLASS, MARKETPLACE, REGISTRATION, SHARING } = FEATURES

/** What the tenant has switched on, answered at once to every screen. Until the boot calls `init`, nothing is on. */
export class TenantSwitches {
  /** The tenant's display name. */
  name = ''
  /** The transports that the event bus may use. */
  sockJSProtocols = DEFAULT_TRANSPORTS
  /** The ids of the tenant's features, in the tenant's order. */
  tenantFeatures: readonly string[] = []
  private settings: TenantSettings = {}

  /** Without a configuration, or when it can't be had, the defaults hold. */
  async init(tenant?: TenantSettings | null | Promise<TenantSettings | null>): Promise<void> {
    this.settings = (await Promise.resolve(tenant).catch(() => null)) ?? {}
    const { features = [], displayName = '', sockJSProtocols = [] } = this.settings
    this.tenantFeatures = features.map((feature) => (typeof feature === 'string' ? feature : (feature.id ?? '')))
    this.name = displayName
    this.sockJSProtocols = sockJSProtocols.length ? sockJSProtocols.map((name) => name.trim()) : DEFAULT_TRANSPORTS
    Environment.sockJSProtocols = this.sockJSProtocols
  }

  /** The marketplace's address, to which paths are appended; the empty text when the tenant has none. */
  readonly getMarketplaceUrl = () => withoutEndingSlash(this.settings.marketplaceUrl)
  /** The address of the site with the legal pages. */
  readonly dotCmsUrl = () => withoutEndingSlash(this.settings.dotCMSbaseURL)
  readonly getVideoProvider = () => this.settings.videoProvider ?? ''
  readonly hasParentApp = () => Boolean(this.settings.parentAppUrl)
  /** The video that introduces the class page, if the school has named one. */
  readonly getClassVideoUrl = () => this.settings.classVideoUrl ?? ''
  readonly getGoogleRecaptchaKey = () => this.settings.recaptchaClientKey ?? ''
  /** Where the marketplace's content-delivery network keeps a product's file. */
  readonly getProductCdnURL = ({ objectId }: { objectId: string }) =>
    `${withoutEndingSlash(this.settings.marketplaceCdnBaseURL)}/${objectId}`
  readonly getProductThumbCdnURL = ({ objectId, thumbnailPath }: { objectId: string; thumbnailPath: string }) =>
    `${this.getProductCdnURL({ objectId })}/${thumbnailPath.replace(/^\/+/, '')}`

  /** Where the tenant's users can sign in besides with a password. */
  readonly getProviders = async (): Promise<{ securityDetails?: SignInProvider[] }> => {
    const { data } = await FetchClient.get<{ securityDetails?: SignInProvider[] }>('config/security')
    return data ?? {}
  }

  readonly getStudentRosterID = () => ROSTER_TYPES.STUDENT
  readonly getTeacherRosterID = () => ROSTER_TYPES.TEACHER
  readonly getSISRosterID = () => ROSTER_TYPES.SIS
  /** The kinds of class lists that the tenant offers, in its own order. */
  readonly getRosterTypes = () => {
    const types: readonly string[] = Object.values(ROSTER_TYPES)
    return this.tenantFeatures.filter((id) => types.includes(id))
  }
  readonly isSISEnabled = () => this.has(ROSTER_TYPES.SIS)
  readonly isStudentRosterEnabled = () => this.has(ROSTER_TYPES.STUDENT)
  readonly isTeacherRosterEnabled = () => this.has(ROSTER_TYPES.TEACHER)

  readonly isCloudEnabled = () => this.has(FEATURES.CLOUD)
  readonly isFreeSite = () => this.has(FEATURES.FREE_SITE)
  readonly isContentRepo = () => this.has(FEATURES.CONTENT_REPO)
  readonly isMicroCommunityEnabled = () => this.has(FEATURES.MICRO_COMMUNITY)
  readonly isParentServiceEnabled = () => this.has(FEATURES.PARENT_SERVICE)
  readonly hasStandards = () => this.has(FEATURES.STANDARDS)
  readonly hasSelfServiceOAuth = () => this.has(FEATURES.SELF_SERVICE_OAUTH)

  readonly hasTeacherRegistration = () => this.has(REGISTRATION.TEACHER)
  readonly hasStudentRegistration = () => this.has(REGISTRATION.STUDENT)
  readonly isRegistrationAllowed = () => this.hasTeacherRegistration() || this.hasStudentRegistration()
  readonly canSendPassword = () => this.has(FEATURES.PASSWORD_MAIL)
  readonly isOAuthRegistrationEnabled = () => this.has(REGISTRATION.OAUTH)
  readonly needRegistrationOptIn = () => this.has(REGISTRATION.OPT_IN)
  readonly isRecaptchaEnabled = () => this.has(REGISTRATION.RECAPTCHA)

  readonly hasAssignment = () => this.has(CLASS.ASSIGNMENT)
  readonly isAssignFutureStudentsAssignmentsEnabled = () => this.has(CLASS.FUTURE_STUDENTS)
  readonly hasBadges = () => this.has(CLASS.BADGES)
  readonly hasComment = () => this.has(CLASS.COMMENT)

  readonly allowEmail = () => this.has(SHARING.EMAIL)
  /** Whoever sends a mail must know that it doesn't arrive. */
  readonly keepsMails = () => this.has(FEATURES.KEPT_MAIL)
  readonly allowFacebook = () => this.has(SHARING.FACEBOOK)
  readonly allowTwitter = () => this.has(SHARING.TWITTER)

  readonly hasMarketplace = () => this.has(MARKETPLACE.STOREFRONT)
  readonly allowUsersToBePublishers = () => this.has(MARKETPLACE.PUBLISHERS)
  readonly canPurchasePaidProducts = () => this.has(MARKETPLACE.PURCHASE_PAID)
  readonly canPublishPaidProducts = () => this.has(MARKETPLACE.PUBLISH_PAID)
  readonly allowSubscriptionPublish = () => this.has(MARKETPLACE.SUBSCRIPTION)

  private has(feature: string): boolean {
    return this.tenantFeatures.includes(feature)
  }
}

export const AppConfig = new TenantSwitches()

function withoutEndingSlash(address = ''): string {
  return address.replace(/\/+$/, '')
}
