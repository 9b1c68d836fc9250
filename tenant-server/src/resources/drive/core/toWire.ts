import { pagesToWire } from '../../conversions/records.ts'
import { subscriptionToWire } from '../../marketplace/subscriptions.ts'
import { kinds } from '../kinds.ts'
import type { Entry, Reader } from './Entry.ts'
import { findEntry } from './findEntry.ts'
import { propertiesToWire } from './properties.ts'
import type { Rights } from './Rights.ts'
import { holds, rightsOf } from './rightsOf.ts'
import { ancestorsOf, holdsBought, isSharedWithSchool } from './tree.ts'

/** An entry as pages read it. Its `id` is the entry's: a kind that answers with its object puts `objectId` there. */
export function toWire(
  reader: Reader,
  entry: Entry,
  rights: Rights = rightsOf(reader, entry),
  above = ancestorsOf(reader.db, entry),
) {
  const isHolder = holds(reader, entry)
  const drivePath = pathOf(reader, entry, above, isHolder).map(({ id, name, objectType }) => ({ id, name, objectType }))
  return {
    notes: rights.answers ? (entry.properties.notes ?? '') : '',
    id: entry.id,
    categoryObjectId: entry.id,
    categoryId: drivePath.at(-1)?.id,
    objectId: entry.objectId,
    objectType: entry.objectType,
    name: entry.name,
    title: entry.name,
    drivePath,
    sharedCategoryId: isHolder && entry.place === 'shared_category' ? entry.rootId : undefined,
    owner: isHolder,
    authorAndOwner: isHolder && entry.authorId === reader.user?.id,
    protectedObject: entry.protected,
    editAccess: rights.edit,
    rights,
    sharedStatus: entry.sharing,
    isSharedWithSchool: isSharedWithSchool(entry, above),
    openCollaboration: entry.openCollaboration,
    featured: entry.featured,
    hasAssessment: entry.hasAssessment,
    lba: entry.hasAssessment,
    external: entry.objectType === 'URL',
    isLink: entry.linkTo !== null,
    fromProduct: entry.fromProduct ?? undefined,
    isBought: entry.fromProduct !== null && holdsBought(reader.db, entry),
    productId: entry.productId ?? undefined,
    price: entry.price ?? undefined,
    revoked: entry.revoked,
    sortSeq: entry.sortSeq,
    createdOn: entry.createdAt,
    lastUpdatedOn: entry.updatedAt,
    lastModifiedOn: entry.updatedAt,
    // Behind the fixed fields: an object that begins with a spread is built field by field, which slows every list.
    ...propertiesToWire(reader.db, entry.properties),
    ...pagesToWire(reader.db, entry),
    ...subscriptionToWire(reader, entry),
  }
}

/** The `driveEntry` of an item's details: the entry with its kind's own fields, under the id of the object. */
export function describeEntry(reader: Reader, entry: Entry, rights: Rights = rightsOf(reader, entry)) {
  const own = kinds()[entry.objectType]?.describe(reader, entry, rights)
  return { ...toWire(reader, entry, rights), ...own, id: entry.objectId }
}

/** The folders above it. Others see its way through the community, and never the names of private folders. */
function pathOf(reader: Reader, entry: Entry, above: Entry[], isHolder: boolean): Entry[] {
  if (isHolder || entry.place === 'user_community') return above
  if (reader.user?.type !== 'STAFF') return []
  const line = [...above, entry]
  const first = line.findIndex(({ shelfId }) => shelfId !== null)
  const shelf = first < 0 ? undefined : findEntry(reader.db, line[first]!.shelfId!)
  return shelf ? [...ancestorsOf(reader.db, shelf), shelf, ...above.slice(first)] : []
}
