import { restUrl } from '#common/shell/restUrl.ts'
import { sharedSettings } from '#common/shell/sharedSettings.ts'
import { FEATURES } from '#foundation/constants/FEATURES.ts'
import { FailedRequest } from '#foundation/rest/request.ts'
import { MAX_LAST_TENANTS, STORAGE } from '../constants/STORAGE.ts'
import { host } from '../host.ts'
import { LocalStore } from '../utils/LocalStore.ts'
import { ajax, SHORT_PATIENCE } from './ajax.ts'
import { preferencesService } from './preferencesService.ts'

export interface TenantFeatures {
  features?: Array<{ id: string }>
  /** Base address of the update and crash-report services. */
  updateUrl?: string
  dotCMSbaseURL?: string
  /** The school as students' devices reach it, unless `localOnly` says that none does. */
  studentUrl?: string
  localOnly?: boolean
}

export interface SecurityDetail {
  providerName?: string
  authProviderId: string
  /** The school's name at the provider. */
  clientKey?: string
  /** Where the sign-in begins when the provider belongs to the school. */
  providerURL?: string
  cleverDistrictId?: string
}

const TENANTS_FEATURES = new Map<string, TenantFeatures>()
let cloudEnabled = false

/** The school that the teacher works with, and what it offers. */
export const tenantService = {
  get tenant(): string {
    return LocalStore.getValue(STORAGE.SELECTED_TENANT) ?? String(host.windows.shared.get('tenant') ?? '')
  },
  set tenant(address: string) {
    LocalStore.setValue(STORAGE.SELECTED_TENANT, address)
  },

  getLastTenants: (): string[] => LocalStore.getValue(STORAGE.LAST_USED_TENANTS) ?? [],

  /** The oldest address makes room for a new one. */
  addLastTenant(address: string): void {
    const tenants = tenantService.getLastTenants()
    if (tenants.includes(address)) return
    LocalStore.setValue(STORAGE.LAST_USED_TENANTS, [...tenants, address].slice(-MAX_LAST_TENANTS))
  },

  /** Gives the whole address when a back-end answers there. */
  async checkTenantAddress(typed: string): Promise<string> {
    const address = completeAddress(typed)
    const start = performance.now()
    await fetchFeatures(address).catch((error) => {
      // A single connection may break by chance, which would say that there is no such school.
      if (error instanceof FailedRequest || performance.now() - start > SHORT_PATIENCE) throw error
      return fetchFeatures(address)
    })
    return address
  },

  fetchFeatures,

  async getTenantFeatures(address: string): Promise<TenantFeatures> {
    const tenant = ensureProtocol(address)
    const known = TENANTS_FEATURES.get(tenant)
    if (known) return known
    const features = await fetchFeatures(tenant)
    TENANTS_FEATURES.set(tenant, features)
    if (features.updateUrl) void announceUpdates(features.updateUrl)
    return features
  },

  async hasFeature(address: string | undefined, featureId: string): Promise<boolean> {
    const { features } = await tenantService.getTenantFeatures(address || tenantService.tenant)
    return features?.some(({ id }) => id === featureId) ?? false
  },

  async getSuggestedTenant(): Promise<string> {
    const { defaultProdTenant } = sharedSettings()
    const url = restUrl(ensureProtocol(defaultProdTenant), `config/freesite/url?applocale=${navigator.language}`)
    const address = await ajax.get<string | undefined>({ url })
    if (!address) throw new Error('Bad data from getSuggestedTenant()')
    return ensureProtocol(address)
  },

  async getOAuthProviders(address: string): Promise<SecurityDetail[]> {
    const url = restUrl(address, 'config/security')
    return (await ajax.get<{ securityDetails?: SecurityDetail[] } | undefined>({ url }))?.securityDetails ?? []
  },

  /** Where the school's terms, privacy and cookie pages are. */
  async getDotCmsUrl(address: string): Promise<string> {
    const { dotCMSbaseURL } = await tenantService.getTenantFeatures(address).catch((): TenantFeatures => ({}))
    return dotCMSbaseURL || sharedSettings().DEFAULT_DOT_CMS_BASE
  },

  isOAuthRegistrationEnabled: (address: string) => tenantService.hasFeature(address, FEATURES.REGISTRATION.OAUTH),
  needRegistrationOptIn: (address: string) => tenantService.hasFeature(address, FEATURES.REGISTRATION.OPT_IN),

  /** For callers that can't wait: what the last call has found out. */
  isCloudEnabled(address?: string): boolean {
    tenantService.hasFeature(address, FEATURES.CLOUD).then(
      (isEnabled) => {
        cloudEnabled = isEnabled
      },
      // The answer of the last call that got one goes on.
      () => {},
    )
    return cloudEnabled
  },
}

/** The address as requests need it; a host name typed alone becomes a secure address. */
export function ensureProtocol(address = ''): string {
  return /^https?:\/\//.test(address) || address.includes('localhost') ? address : `https://${address}`
}

/**
 * The school's address from what somebody has typed, or copied from a browser that shows one of its pages. Only a school
 * on this computer may be asked without encryption when nobody has typed how.
 */
function completeAddress(typed: string): string {
  const address = typed
    .trim()
    .replace(/[?#].*$/, '')
    .replace(/(?<!\/)\/(orvanta|student)(\/.*)?$/, '')
    .replace(/\/+$/, '')
  const isHere = /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?(\/|$)/i.test(address)
  return isHere ? `http://${address}` : ensureProtocol(address)
}

async function fetchFeatures(tenant: string): Promise<TenantFeatures> {
  const features = await ajax.post<TenantFeatures | undefined>({
    url: restUrl(tenant, 'config/findTenantFeatureDetails'),
  })
  return features ?? {}
}

async function announceUpdates(address: string): Promise<void> {
  const { automaticallyUpdate = false } = await preferencesService
    .readPreferences()
    .catch(() => ({ automaticallyUpdate: true }))
  host.send('update-address', address, automaticallyUpdate)
}
