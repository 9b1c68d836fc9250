/*
 * Builds the provider records and provider types that administrators see. Records come from two
 * sources, the operator's settings and the auth_provider table, and are brought to one shape
 * before the isOfTenant flag selects among them. Secrets are reduced to hasSecret on the way. The
 * types carry the return addresses to be registered at the provider, built from the school's own
 * address.
 */
import { OAUTH_EXCHANGE_TABLE } from '#accounts/sign-in/OAUTH_EXCHANGE_TABLE.ts'
import { REST_ROOT } from '../../../contract/paths.ts'
import { type AuthenticationProviderRecord, PROVIDER_TYPE_IDS, type ProviderType } from '../../../contract/setup.ts'
import type { Call, Settings } from '../../http/resource.ts'
import { findProviderKind, PROVIDER_TYPES } from './PROVIDER_TYPES.ts'
import { listStoredProviders, type ProviderMeans } from './storedProviders.ts'

export const SAML_PATH = '/saml/login/alias/adfs'

/** The school's address as providers know it. */
export const homeOf = ({ settings, origin }: Pick<Call, 'settings' | 'origin'>): string =>
  settings.publicUrl?.replace(/\/+$/, '') ?? origin

/** The self-serve providers or those of the whole tenant, without their secrets. */
export function listProviders({ db, settings }: ProviderMeans, isOfTenant: boolean): AuthenticationProviderRecord[] {
  // Takes the sealed secret out of the record by destructuring, so that not even its sealed form
  // reaches the answer.
  const stored = listStoredProviders(db).map(({ sealedSecret, ...record }) => ({
    ...record,
    hasSecret: !!sealedSecret,
  }))
  // A record whose kind is not found counts as self-serve, since Boolean(undefined) is false.
  return [...ofOperator(settings), ...stored].filter(
    ({ authProviderId }) => Boolean(findProviderKind(authProviderId)?.isOfTenant) === isOfTenant,
  )
}

export function listProviderTypes(call: Call, isOfTenant: boolean): ProviderType[] {
  const home = homeOf(call)
  return PROVIDER_TYPES.filter((kind) => Boolean(kind.isOfTenant) === isOfTenant).map(
    ({ id, name, shortName = name, signIn, drive }) => ({
      id,
      name,
      shortName,
      description: name,
      returnAddresses: [
        ...(signIn ? [home + (OAUTH_EXCHANGE_TABLE.EXCHANGEDATA[signIn.provider].endingSlash ? '/' : '')] : []),
        ...(drive ? [`${home}${REST_ROOT}/drive/connected`] : []),
        ...(id === PROVIDER_TYPE_IDS.ADFS ? [home + SAML_PATH] : []),
      ],
    }),
  )
}

/**
 * Gives the operator's providers the shape of stored ones. They have no row and thus no id of
 * their own, so the id of their type stands in for it, and readOnly marks them as not to be
 * changed.
 */
function ofOperator({ signInProviders, adfs }: Settings): AuthenticationProviderRecord[] {
  return [...signInProviders, ...(adfs ? [adfs] : [])].map((provider) => {
    const authProviderId = OAUTH_EXCHANGE_TABLE.EXCHANGEDATA[provider.provider].id
    return {
      id: authProviderId,
      authProviderId,
      providerName: findProviderKind(authProviderId)?.name,
      ...(provider.provider === 'ADFS'
        ? { metadata: provider.metadata }
        : { key: provider.clientKey, hasSecret: true }),
      active: true,
      uiLoginEnabled: true,
      driveEnabled: false,
      readOnly: true,
    }
  })
}
