/*
 * Decides which outside sources a user gets, and opens the one that a request names.
 * outsideProviders lists them with ids and types; findOutsideSource takes these back from the
 * request, checks role and settings anew, and builds a cloudSource or serverSource. Cookies for
 * communities are held in this process's memory, while the cookie of a user's own repository is
 * kept with her stored connection.
 */
import { DRIVE_CONSTANTS, PROVIDER_IDS, SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { MESSAGE_KEYS } from '../../../../contract/paths.ts'
import { refusal } from '../../../http/refusal.ts'
import { cloudDrivesOf } from '../../authProviders/storedProviders.ts'
import { CLOUD_APIS } from './cloudApis.ts'
import { cloudSource } from './cloudSource.ts'
import { findConnection, renewConnection } from './connections.ts'
import type { CloudDrive } from './DriveSources.ts'
import type { OutsideSource, UserCall } from './OutsideSource.ts'
import { type ServerAccess, serverSource } from './serverSource.ts'

const { USER_REPO, TENANT_COMMUNITY } = SOURCE_TYPES

export const REPOSITORY_ID = '!repository@'
/**
 * The place in the settings is the id: the first community is "!community@0". Changing their order
 * changes which one an id stands for.
 */
const communityId = (index: number) => `!community@${index}`

/**
 * What is stored of a repository; the callback is left out because findOutsideSource makes one for
 * each call.
 */
export type Repository = Omit<ServerAccess, 'onSignedIn'>

/** This server's sign-ins at the communities of others, by their settings. */
const communityCookies = new WeakMap<object, string>()

/** The outside sources that are set up for this user, as the trees and menus list them. */
export function outsideProviders(call: UserCall) {
  const { communities = [], userRepositories, searchUrl } = call.settings.driveSources
  const web = (searchUrl ? DRIVE_CONSTANTS.WEB_PROVIDERS : []).map((id) => ({
    id,
    name: id,
    sourceType: id,
    external: true,
  }))
  // Whoever isn't staff gets the web providers at most.
  if (call.user.type !== 'STAFF') return { communities: [], cloudDrives: [], repositories: [], web }
  const repository = findConnection<Repository>(call, USER_REPO)
  // A repository that is allowed but not yet connected is still listed, with connected false and
  // no userRepoId.
  const account = { userRepoId: repository && REPOSITORY_ID, domain: repository?.url, connected: !!repository }
  return {
    communities: communities.map(({ name }, index) => ({
      id: communityId(index),
      name,
      sourceType: TENANT_COMMUNITY,
      external: true,
    })),
    cloudDrives: cloudDrivesOf(call).map(({ provider }) => ({
      id: PROVIDER_IDS[provider],
      name: CLOUD_APIS[provider].name,
      sourceType: SOURCE_TYPES[provider],
      external: true,
      connected: !!findConnection(call, SOURCE_TYPES[provider]),
    })),
    repositories: userRepositories
      ? [
          {
            id: REPOSITORY_ID,
            name: 'drive.provider.repositoryName',
            sourceType: USER_REPO,
            external: true,
            ...account,
          },
        ]
      : [],
    web,
  }
}

/** The source that a request names, unless that is one of the school's own. */
export function findOutsideSource(call: UserCall, sourceType = '', repoId = ''): OutsideSource | undefined {
  if (DRIVE_CONSTANTS.EXTERNAL_SOURCE_TYPES.includes(sourceType))
    return cloudSource(call, requireCloudDrive(call, sourceType))
  if (sourceType !== USER_REPO && sourceType !== TENANT_COMMUNITY) return undefined
  const { communities = [], userRepositories } = call.settings.driveSources
  const community = communities.find((_, index) => communityId(index) === repoId)
  // A community id that fits no setting is refused just like a missing role: with two communities,
  // "!community@2" finds none.
  if (call.user.type !== 'STAFF' || !(sourceType === USER_REPO ? userRepositories : community)) {
    throw refusal(403, MESSAGE_KEYS.accessDenied)
  }
  if (sourceType === TENANT_COMMUNITY && community) {
    return serverSource(call, sourceType, repoId, {
      url: new URL(community.url).origin,
      credentials: { userId: community.userName, password: community.password },
      cookie: communityCookies.get(community),
      // Keyed by the settings object itself, so a cookie is found again only as long as that same
      // object is in use.
      onSignedIn: (cookie) => communityCookies.set(community, cookie),
    })
  }
  const repository = findConnection<Repository>(call, USER_REPO)
  // The user may have a repository but hasn't connected one; she gets the same error type as for a
  // refused sign-in.
  if (!repository) throw refusal(400, DRIVE_CONSTANTS.ERROR_TYPES.INVALID_CREDENTIAL)
  // The new cookie is stored along with the unchanged url and credentials, so later requests can
  // do without a sign-in.
  const onSignedIn = (cookie: string) => renewConnection(call, USER_REPO, repository, { ...repository, cookie })
  return serverSource(call, sourceType, REPOSITORY_ID, { ...repository, onSignedIn })
}

export function requireCloudDrive(call: UserCall, sourceType: string): CloudDrive {
  const drive = cloudDrivesOf(call).find(({ provider }) => SOURCE_TYPES[provider] === sourceType)
  // The role is tested here too, since the function is exported and can be called without
  // findOutsideSource.
  if (!drive || call.user.type !== 'STAFF') throw refusal(403, MESSAGE_KEYS.accessDenied)
  return drive
}
