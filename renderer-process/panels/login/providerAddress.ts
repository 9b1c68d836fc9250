/*
 * Builds the address where a sign-in at a provider starts. Providers known to the tables get host,
 * path and query from there, others begin at the record's own providerURL.
 */
import { OAUTH_EXCHANGE_TABLE } from '#accounts/sign-in/OAUTH_EXCHANGE_TABLE.ts'
import { callbackAddress, OAUTH_PROVIDERS } from '../../constants/OAUTH_PROVIDERS.ts'
import type { SecurityDetail } from '../../services/tenantService.ts'

const { EXCHANGEDATA, PROVIDERIDS } = OAUTH_EXCHANGE_TABLE

/** Where a sign-in at the provider begins; nothing when the school's record doesn't say enough. */
export function providerAddress(record: SecurityDetail, tenant: string, state: string): string | undefined {
  const { authProviderId, clientKey, providerURL = '', cleverDistrictId } = record
  const [provider, name] = [OAUTH_PROVIDERS[authProviderId], PROVIDERIDS[authProviderId]]
  const parts = name && EXCHANGEDATA[name].urlParts
  if (!provider || !parts) return /^https?:\/\//i.test(providerURL) ? providerURL : undefined
  if (!clientKey) return undefined
  // Later keys win, so the values set here replace any of the same name in parts.query.
  const query = new URLSearchParams({
    ...parts.query,
    redirect_uri: callbackAddress(tenant, provider),
    client_id: clientKey,
    state,
    ...(cleverDistrictId ? { district_id: cleverDistrictId } : {}),
  })
  return `https://${parts.hostname}${parts.pathname}?${query}`
}
