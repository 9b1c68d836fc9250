/*
 * Builds the form in which a post goes out to one viewer. postToWire gathers attachments and
 * comments, and lets the rules in rights.ts decide which recipients are named and what the viewer
 * may do. Each attachment then takes one of three ways in attachmentToWire: a link, an item looked
 * up by its kind in ITEMS, or a file. It doesn't ask whether the viewer may read the post, so
 * callers must have settled that.
 */
import { downloadPath, thumbnailPath } from '#drive/services/fileAddresses.ts'
import type { AttachmentKind } from '../../../contract/feed.ts'
import type { Store } from '../../store/Store.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { findFile } from '../files/records.ts'
import { isLeftToSessions } from '../sessions/deletedLessons.ts'
import { type CommentWish, countComments, listComments } from './comments.ts'
import { authorOf, memberFor } from './members.ts'
import { type Attachment, findAttachments, type Post } from './records.ts'
import { mayComment, recipientsFor, type Viewer } from './rights.ts'

const NEWEST_COMMENTS: CommentWish = { size: 3 }

type FindItem = (db: Store, id: string) => object | undefined

/**
 * A lesson that is deleted but left to its sessions counts as gone here, though its entry is still
 * found.
 */
const inDrive: FindItem = (db, id) => {
  const entry = findEntry(db, id)
  return entry && !isLeftToSessions({ db }, entry) ? { title: entry.name, isProtected: entry.protected } : undefined
}

/** What an attachment of each kind shows of its item as it is now; nothing once the item is gone. */
const ITEMS: Partial<Record<AttachmentKind, FindItem>> = {
  LESSON: inDrive,
  LEARNINGACTIVITY: inDrive,
  // The attachment's id is the poll's own. Only the number of options is sent, not the options.
  POLL_CARD: (db, id) => {
    const columns = 'tracker_id AS trackerId, type_id AS pollTypeId, json_array_length(options) AS optionCount'
    return db.one(`SELECT ${columns} FROM poll WHERE id = ?`, id)
  },
  ASSIGNMENT_TRACKER: (db, id) => db.one('SELECT title FROM assignment_tracker WHERE id = ?', id),
  // Here the attachment's id is the delivery's token.
  ASSESSMENT_TRACKER: (db, id) => db.one('SELECT title FROM delivery WHERE token = ?', id),
}

/** A post as this viewer may know it. */
export function postToWire(viewer: Viewer, post: Post, comments = NEWEST_COMMENTS) {
  const { db } = viewer
  const { id, verb, text, retracted, correlationId } = post
  const attachments = findAttachments(db, post)
  const newest = listComments(viewer, post, comments)
  return {
    ...{ id, verb, text, retracted, createdOn: post.postedAt, modifiedOn: post.modifiedAt },
    author: authorOf(viewer, post),
    recipients: recipientsFor(viewer, post).map((recipient) => memberFor(viewer, recipient)),
    permissions: {
      userPrivate: post.isPrivate,
      commentingEnabled: mayComment(viewer, post),
      parentCommentingEnabled: false,
      sharingEnabled: viewer.isTeacher && isShareable(post, attachments),
    },
    attachments: { correlationId, attachmentList: attachments.map((one) => attachmentToWire(db, one)) },
    commentCount: countComments(viewer, post),
    comments: { ...newest, comments: newest.comments.reverse() },
  }
}

/**
 * Follows from postToWire, so a field changed there changes the type for the tests too.
 */
export type WirePost = ReturnType<typeof postToWire>

/**
 * A post without attachments passes, as every holds for an empty list. One closed attachment is
 * enough to rule it out.
 */
export function isShareable({ verb }: Post, attachments: readonly Attachment[]): boolean {
  return verb === 'deliver' && attachments.every(({ isOpen }) => isOpen)
}

function attachmentToWire(db: Store, { id, type, title, description, url, fileId, dueAt }: Attachment) {
  // contentType is widened to a string because a file puts its own type there below.
  const own = {
    id,
    type,
    contentType: type as string,
    title,
    description,
    url,
    dueAt,
    status: 'POSTED',
    deleted: false,
  }
  // Must come before the test of fileId: a link's file is only its thumbnail, and the link would
  // otherwise be shown as a download.
  if (type === 'URL') return { ...own, thumbnailUrl: fileId ? downloadPath(fileId) : '' }
  if (!fileId) {
    // A kind without a finder gives an empty object and so isn't deleted; a finder that finds
    // nothing gives undefined and is.
    const item = ITEMS[type] ? ITEMS[type](db, id) : {}
    // The item's fields go over the stored ones: a lesson posted as Fractions and since renamed
    // Decimals shows as Decimals. Once it is gone, the stored title remains.
    return { ...own, ...item, deleted: !item }
  }
  // Relies on the record being there as long as an attachment points to it. writeAttachments keeps
  // to this by letting go only of files that no attachment uses.
  const file = findFile(db, fileId)!
  const thumbnailRelativeUrl = type === 'IMAGE' ? thumbnailPath(fileId) : ''
  return {
    ...own,
    fileName: file.name,
    contentType: file.type,
    relativeUrl: downloadPath(fileId),
    thumbnailRelativeUrl,
  }
}
