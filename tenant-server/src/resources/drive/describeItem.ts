/*
 * Gathers what the page of a single item shows. The entry's wire form is built first, with its
 * shelf, team and readers, and several of its fields are then repeated at the top level of the
 * answer. Likes and comments are counted by a function of their own.
 */
import { describePublishing } from '../marketplace/describePublishing.ts'
import { findProduct } from '../marketplace/products.ts'
import { countPageComments } from '../social/rights.ts'
import type { Entry, Reader } from './core/Entry.ts'
import { findEntry } from './core/findEntry.ts'
import { listMembers } from './core/members.ts'
import { readersOf } from './core/readersOf.ts'
import { holds } from './core/rightsOf.ts'
import { describeEntry } from './core/toWire.ts'

/** All that the details of an item show. */
export function describeItem(reader: Reader, entry: Entry) {
  const { db } = reader
  const driveEntry = describeWithReaders(reader, entry)
  const { drivePath, sharedStatus, authorAndOwner, thumbnailResource, productId, rights } = driveEntry
  // Without the right to share, the publishing checks are skipped and both flags that rest on them
  // come out false.
  const publishing = rights.share ? describePublishing(db, entry) : undefined
  // For an item from the marketplace the profile shown is that of the product's author, not of the
  // entry's.
  const product = entry.fromProduct ? findProduct(db, entry.fromProduct) : undefined
  return {
    id: entry.id,
    driveEntry,
    authorProfile: db.one(
      'SELECT id AS globalId, first_name AS firstName, last_name AS lastName FROM account WHERE id = ?',
      (product ?? entry).authorId,
    ),
    path: drivePath,
    sharedStatus,
    protectedItem: entry.protected,
    authorAndOwner,
    thumbnailResource,
    productId,
    rights,
    subscriptionInfo: driveEntry.subscriptionInfo,
    hasNonPublishableContent: !!publishing?.hasNonPublishableContent,
    holdsAuthenticatedContent: !!publishing?.hasAuthenticatedContent,
  }
}

/** The entry, where it is listed, and who else has it. */
export function describeWithReaders(reader: Reader, entry: Entry) {
  const { db } = reader
  // Someone who sees a team's item only because it is shared further doesn't hold it, and so isn't
  // told who the members are.
  const isInTeam = entry.place === 'shared_category' && holds(reader, entry)
  const shelf = entry.shelfId ? findEntry(db, entry.shelfId) : undefined
  return {
    ...describeEntry(reader, entry),
    shelf: shelf && { id: shelf.id, name: shelf.name },
    users: isInTeam ? listMembers(db, findEntry(db, entry.rootId)!) : undefined,
    readers: holds(reader, entry) ? readersOf(db, entry) : undefined,
  }
}

/** What colleagues have said of an item. */
export function pageDetailsOf(reader: Reader, entry: Entry) {
  const { db, user } = reader
  // `total` gives 0 rather than null when there are no likes, and also for a reader who isn't
  // signed in, whose null id equals nothing. A link counts the likes of its target.
  const { count, own } = db.one<{ count: number; own: number }>(
    'SELECT count(*) AS count, total(account_id = ?) AS own FROM drive_like WHERE entry_id = ?',
    user?.id ?? null,
    entry.linkTo ?? entry.id,
  )!
  return { likesCount: count, currentUserLiked: own > 0, commentsCount: countPageComments(reader, entry) }
}
