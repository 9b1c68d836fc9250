/*
 * Loads the stored entry for an id or a row and copies onto it what only the row knows, such as
 * its addresses and provider. For items of the school's own sources it can then add likes,
 * comments and the publishing day. Those extra requests write into the same `details` object, so
 * they are awaited before it is returned.
 */
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { post } from '#foundation/rest/post.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { DriveEntry, DriveItemDetails, DriveResource } from './DriveResource.ts'
import { downloadPath } from './resourceAddresses.ts'

/** The sources of this school, where items are liked and commented on. */
export const SCHOOL_SOURCES: readonly string[] = [
  SOURCE_TYPES.USER_DRIVE,
  SOURCE_TYPES.USER_COMMUNITY,
  SOURCE_TYPES.MICRO_COMMUNITY,
]

/**
 * For these object types the extra page requests are skipped.
 */
const WITHOUT_PAGE_DETAILS = ['CATEGORY', 'FOLDER', 'MICRO_COMMUNITY', 'NOTEBOOK']

/** The stored item behind a row; with `withPageDetails` also its likes, comments and day of publishing. */
export async function fetchResourceDetail(
  itemOrId: Partial<DriveResource> | string,
  withPageDetails = false,
): Promise<DriveItemDetails> {
  const item = typeof itemOrId === 'string' ? { id: itemOrId } : itemOrId
  // An id may be the end of an address: 'resourceId=42' gives '42', while a plain '42' has no
  // second part and is used whole.
  const id = item.id?.split('=')[1] || item.id
  const { sourceType = '', formattedURL, thumbnailURL, serverDomain, provider, studentAssignmentToken: token } = item
  const details = await post<DriveItemDetails | null>(
    '/drive/item/details',
    { categoryObjectId: id, sourceType, repoId: item.serverRepoId },
    token ? { STUDENT_ASSIGNMENT_TOKEN: String(token) } : undefined,
  )
  // Rejects without a reason, so a caller's catch handler receives undefined rather than an Error.
  if (!details?.driveEntry) return Promise.reject()
  const cover = details.thumbnailResource?.id
  const thumbnailResourceUrl = cover ? Environment.url + downloadPath(cover) : null
  // Fields missing from the row are assigned as undefined and replace what the entry held under
  // those names.
  Object.assign(details.driveEntry, {
    formattedURL,
    thumbnailURL,
    serverDomain,
    sourceType,
    provider,
    thumbnailResourceUrl,
  })
  if (withPageDetails && SCHOOL_SOURCES.includes(sourceType) && !WITHOUT_PAGE_DETAILS.includes(item.objectType ?? '')) {
    // The item can be shown and used without these.
    const log = (error: unknown) => ErrorLog.error('fetchResourceDetail -> page details', error)
    // Each request has its own catch, so if one fails the other still adds its fields and the
    // details are returned.
    await Promise.all([addLikes(details.driveEntry, id).catch(log), addPublishing(details).catch(log)])
  }
  return details
}

async function addLikes(entry: DriveEntry, id?: string): Promise<void> {
  const { likesCount, currentUserLiked, commentsCount } = await post<Record<string, unknown>>('/drive/pageDetails', {
    id,
  })
  Object.assign(entry, { likesCount, liked: currentUserLiked, commentsCount })
}

async function addPublishing({ driveEntry, productId }: DriveItemDetails): Promise<void> {
  // Without a product there is nothing to look up, and `lastPublishedOn` stays as it was.
  if (!productId) return
  const product = await RestClient.get<{ publishedOn?: number }>({ url: `/storeservice/product/${productId}` })
  driveEntry.lastPublishedOn = product?.publishedOn ?? null
}
