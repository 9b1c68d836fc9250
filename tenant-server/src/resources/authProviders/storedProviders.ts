/*
 * Reads the providers kept in the auth_provider table and turns them into what signing in, drives
 * and the directory need. Each call queries the table afresh, so a change takes effect at the next
 * call. Providers from the operator's settings take precedence over stored ones of the same kind.
 * Secrets stay sealed in the stored records and are unsealed where credentials are put together.
 */
import { PROVIDER_TYPE_IDS, type ProviderSettings } from '../../../contract/setup.ts'
import type { User } from '../../auth/users.ts'
import type { Means } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import { withFlags } from '../../store/withFlags.ts'
import type { CloudDrive } from '../drive/outside/DriveSources.ts'
import type { AdfsProvider, SignInProvider } from '../signInProviders/SignInProvider.ts'
import { findProviderKind } from './PROVIDER_TYPES.ts'

export type ProviderMeans = Pick<Means, 'db' | 'vault' | 'settings'>

/**
 * A row with its settings spread into it. Which of the ProviderSettings are present depends on the
 * kind, so readers must allow for missing ones.
 */
export interface StoredProvider extends ProviderSettings {
  id: string
  authProviderId: string
  providerName: string
  active: boolean
  uiLoginEnabled: boolean
  driveEnabled: boolean
  lastUpdatedOn: number
  sealedSecret: string | null
}

/**
 * The row is spread after the parsed settings, so a column wins over a setting of the same name.
 * The three flags are stored as 0 or 1 and pass through withFlags.
 */
export function listStoredProviders(db: Store): StoredProvider[] {
  return db
    .all<{ settings: string }>(
      `SELECT id, type_id AS authProviderId, name AS providerName, is_active AS active, offers_sign_in AS uiLoginEnabled,
         offers_drive AS driveEnabled, settings, secret AS sealedSecret, updated_at AS lastUpdatedOn
       FROM auth_provider ORDER BY name_key(name)`,
    )
    .map(({ settings, ...row }) => ({
      ...JSON.parse(settings),
      ...withFlags<StoredProvider>(row, 'active', 'uiLoginEnabled', 'driveEnabled'),
    }))
}

const listActive = (db: Store) => listStoredProviders(db).filter(({ active }) => active)

/**
 * A provider without a key or a secret yields empty strings rather than undefined.
 */
const credentialsOf = ({ vault }: ProviderMeans, { key = '', sealedSecret }: StoredProvider) => ({
  clientKey: key,
  clientSecret: sealedSecret ? vault.unseal(sealedSecret) : '',
})

/** Where users can sign in by OAuth: at the operator's providers, and at those that the school has set up. */
export function signInProvidersOf(means: ProviderMeans): SignInProvider[] {
  const { signInProviders: ofOperator, providerAddresses } = means.settings
  const stored = listActive(means.db).flatMap((provider) => {
    const { signIn } = findProviderKind(provider.authProviderId) ?? {}
    // Leaves out kinds without OAuth sign-in, providers not switched on for it, and those the
    // operator already runs. If the operator has set up a provider, the school's own entry for it
    // is passed over.
    if (!signIn || !provider.uiLoginEnabled || ofOperator.some((one) => one.provider === signIn.provider)) return []
    return [{ ...signIn, ...providerAddresses, ...credentialsOf(means, provider) }]
  })
  return [...ofOperator, ...stored]
}

/** The cloud drives at which the school is registered. */
export function cloudDrivesOf(means: ProviderMeans): CloudDrive[] {
  const { cloudDrives: ofOperator = [] } = means.settings.driveSources
  const stored = listActive(means.db).flatMap((provider) => {
    const { drive } = findProviderKind(provider.authProviderId) ?? {}
    // The same rule as for signing in, but with driveEnabled: one stored provider can serve drives
    // while its sign-in is off, or the other way round.
    if (!drive || !provider.driveEnabled || ofOperator.some((one) => one.provider === drive)) return []
    return [{ provider: drive, ...credentialsOf(means, provider) }]
  })
  return [...ofOperator, ...stored]
}

/** Whether the school has set a provider up, but not for signing in. */
export function isSignInOff(db: Store, typeId: string): boolean {
  // True for a provider that is inactive, or active without sign-in. With no row for the type it
  // is false, so "not set up" and "switched off" stay apart.
  return listStoredProviders(db).some((one) => one.authProviderId === typeId && !(one.active && one.uiLoginEnabled))
}

const activeDirectory = (db: Store) =>
  listActive(db).find(({ authProviderId }) => authProviderId === PROVIDER_TYPE_IDS.LDAP)

/**
 * Gives the active directory with its password unsealed, or undefined if there is none.
 * uiLoginEnabled is not asked here; callers that care must look at it in the result.
 */
export function findDirectory(means: ProviderMeans) {
  const directory = activeDirectory(means.db)
  return directory && { ...directory, adminPassword: credentialsOf(means, directory).clientSecret }
}

/** Whether the school's directory checks the user's password. One that is chosen here would let nobody in. */
export function isPasswordElsewhere(db: Store, { externallyAuthorized }: Pick<User, 'externallyAuthorized'>): boolean {
  // For a user who is not externally authorized the answer is false without a query.
  return externallyAuthorized && activeDirectory(db) !== undefined
}

export function findAdfs({ db, settings }: ProviderMeans): AdfsProvider | undefined {
  const stored = listActive(db).find((one) => one.authProviderId === PROVIDER_TYPE_IDS.ADFS && one.uiLoginEnabled)
  // The operator's ADFS wins even if the school has stored one. Without either, settings.adfs is
  // undefined and so is the result.
  if (settings.adfs || !stored) return settings.adfs
  const { providerName, metadata = '', buttonColorCode } = stored
  return { provider: 'ADFS', providerName, metadata, buttonColorCode }
}
