/*
 * Loads the sources a user can reach and remembers them in one registry shared by the whole page.
 * `loadProviders` registers each provider of an answer and refreshes the permission flags. Lookups
 * by source type or repository therefore depend on what has been loaded before; until then only
 * the fixed cloud ids can be found.
 */
import { PROVIDER_IDS, SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { postForEnvelope } from '#foundation/rest/post.ts'
import type { RestEnvelope } from '#foundation/rest/RestEnvelope.ts'
import { UserSessionService } from '#foundation/users/UserSessionService.ts'
import type { Provider } from './DriveResource.ts'

/** The roots of the drive page's trees. */
export interface DriveMenuEntry {
  orvantaDrives?: Provider[]
  teacherSpaces?: Provider[]
  connectedAccounts?: Provider[]
}

/** What the page has learnt of its sources so far. */
export const providerRegistry = {
  /** By source type: the user's drive, the community and the shared folders. */
  own: new Map<string, Provider>(),
  repositories: new Map<string, Provider>(),
  mayShare: false,
  isCommunityAdmin: false,
}

export async function loadProviders<Entry extends DriveMenuEntry | Provider>(
  address: string,
  external?: boolean,
  parentCategoryId?: string | null,
  includeSharedCategories?: boolean,
): Promise<RestEnvelope<Entry[]>> {
  // For a parent category only its id is sent, and the timestamp makes each address different so
  // that a cached answer isn't reused. Otherwise web resources are asked for exactly when external
  // drives aren't, which includes `external` being undefined.
  const answer = await (parentCategoryId
    ? postForEnvelope<Entry[]>(`${address}?cache=${Date.now()}`, { parentCategoryId })
    : postForEnvelope<Entry[]>(address, {
        includeExternalDrives: external,
        includeWebResources: !external,
        includeSharedCategories,
      }))
  for (const entry of answer.data ?? []) {
    const { orvantaDrives, teacherSpaces = [], connectedAccounts = [] } = entry as DriveMenuEntry
    // An entry with `orvantaDrives` is a menu whose three groups are registered; any other entry
    // is itself a provider.
    for (const provider of orvantaDrives ? [...orvantaDrives, ...teacherSpaces, ...connectedAccounts] : [entry]) {
      register(provider as Provider)
    }
  }
  providerRegistry.mayShare = UserSessionService.hasPermission('COMMUNITY_SHARE')
  providerRegistry.isCommunityAdmin = UserSessionService.hasPermission('COMMUNITY_ADMIN')
  return answer
}

/** The id of a source's top folder. */
export function getProviderIdForSourceType(sourceType?: string): string | undefined {
  const type = sourceType?.toLowerCase() ?? ''
  const cloud = Object.entries(PROVIDER_IDS).find(([name]) => SOURCE_TYPES[name as keyof typeof PROVIDER_IDS] === type)
  // A registered provider's id goes before the fixed cloud id. The result is undefined if neither
  // exists.
  return providerRegistry.own.get(type)?.id ?? cloud?.[1]
}

/**
 * A provider with the same key replaces the earlier one. Source types not named here are left out
 * of the registry.
 */
function register(provider: Provider): void {
  const { own, repositories } = providerRegistry
  switch (provider.sourceType) {
    case SOURCE_TYPES.USER_DRIVE:
    case SOURCE_TYPES.USER_COMMUNITY:
    case SOURCE_TYPES.MICRO_COMMUNITY:
      own.set(provider.sourceType, provider)
      break
    case SOURCE_TYPES.TENANT_COMMUNITY:
      repositories.set(provider.id, provider)
      break
    case SOURCE_TYPES.USER_REPO:
      // Changes the provider inside the answer, so callers of `loadProviders` see `connected` too.
      provider.connected = Boolean(provider.userRepoId)
      if (provider.userRepoId) repositories.set(provider.userRepoId, provider)
  }
}
