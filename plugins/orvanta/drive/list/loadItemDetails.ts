/*
 * Turns what the server tells of one resource into the shapes that the drive's lists use. Both
 * functions start from fetchResourceDetail: one gives fields to merge into an item already listed,
 * the other builds a listing of a single item from nothing but its id.
 */
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import type { Listing } from '../services/browse.ts'
import type { DriveResource } from '../services/DriveResource.ts'
import { fetchResourceDetail } from '../services/fetchResourceDetail.ts'
import { sanitizeResource } from '../services/sanitizeResource.ts'
import { folderName } from './itemLabels.ts'

/** The fields that an item gains by its details. */
export async function loadItemDetails(item: DriveResource, includeSocial = false): Promise<Partial<DriveResource>> {
  // The id is taken out, so merging the result into an item leaves that item's own id alone.
  const { id: _, driveEntry, ...details } = await fetchResourceDetail(item, includeSocial)
  // The decoder's result isn't used: it works on the entry itself, so it has to finish before the
  // entry is copied below.
  if (item.objectType === 'LESSON' && driveEntry.cards)
    await (await import('#lesson/model/decodeCard.ts')).decodeComponentType(driveEntry as { cards: [] })
  const path = details.path ?? item.path ?? []
  const parent = path.at(-1)
  return {
    ...details,
    driveEntry: { ...driveEntry, subscriptionInfo: details.subscriptionInfo },
    categoryTypeId: driveEntry.categoryTypeId,
    path,
    location: parent ? folderName(parent) : '',
    sharedStatus: details.sharedStatus ?? '',
    protectedItem: details.protectedItem ?? false,
    featured: driveEntry.featured ?? false,
    authorAndOwner: details.authorAndOwner ?? false,
    ...(item.objectType === 'URL' && driveEntry.url && { url: driveEntry.url }),
  }
}

/** One item of this school as a list of its own. */
export async function listOne(id: string): Promise<Listing> {
  const { id: entryId, driveEntry } = await fetchResourceDetail(id)
  // This counts only for an entry with an owner; without one the source is USER_COMMUNITY, even if
  // sharedCategoryId is set.
  const held = driveEntry.sharedCategoryId ? SOURCE_TYPES.MICRO_COMMUNITY : SOURCE_TYPES.USER_DRIVE
  return {
    data: [
      sanitizeResource(
        { ...driveEntry, id: entryId },
        undefined,
        driveEntry.owner ? held : SOURCE_TYPES.USER_COMMUNITY,
      ),
    ],
  }
}
