/*
 * Reads and writes posts with their recipients and attachments, which sit in tables of their own
 * and point to the post by its seq. Reading goes through selectPosts, which adds the recipients;
 * attachments are fetched apart by findAttachments. insertPost writes the post's row first,
 * because writeRecipients and writeAttachments need its seq. Both of these can also run on a post
 * that exists, and bring its rows in line with the list they get. Rights are left to the callers.
 */
import type { AttachmentKind, MemberType, Verb } from '../../../contract/feed.ts'
import type { Store, Value } from '../../store/Store.ts'
import { withFlags } from '../../store/withFlags.ts'
import type { Actor } from '../drive/core/Entry.ts'

export interface Recipient {
  id: string
  type: MemberType
  /** None for a message to a person. */
  classId: string | null
  name: string
}

/** Who has written a post or a comment. Of a teacher whose account is gone only the name is left, and no id. */
export interface Written {
  authorId: string
  formerAuthor: string
}

/**
 * Both columns come out as strings and not as null, so a comparison of authorId with a user's id
 * needs no check for null.
 */
export const AUTHOR = "coalesce(author_id, '') AS authorId, coalesce(former_author, '') AS formerAuthor"

export interface Post extends Written {
  /**
   * Given by the database. postToWire sends out the id, but not this.
   */
  seq: number
  id: string
  verb: Verb
  text: string
  correlationId: string
  isPrivate: boolean
  retracted: boolean
  postedAt: number
  modifiedAt: number
  recipients: Recipient[]
}

export interface Attachment {
  /**
   * What it points to depends on the type: an object of the drive, a poll, a tracker, a delivery's
   * token or an uploaded file.
   */
  id: string
  type: AttachmentKind
  title: string
  description: string
  url: string
  /**
   * The file itself or, for a link, its thumbnail. Null for an item of the drive.
   */
  fileId: string | null
  isOpen: boolean
  dueAt: number | null
}

/**
 * The defaults for an item of the drive. IS_OPENED in rights.ts looks for just this mix of open,
 * no file and no url, so changing one of them here takes the item from the post's readers.
 */
export const PLAIN_ATTACHMENT = { description: '', url: '', fileId: null, isOpen: true, dueAt: null } as const

/** The posts for which a fixed clause holds. It asks for no right. */
export function selectPosts(db: Store, where: string, ...values: Value[]): Post[] {
  // The clause becomes part of the SQL as it stands, so whatever varies must come in through
  // values. The order of the rows is also up to the clause.
  const rows = db.all<{ seq: number }>(
    `SELECT seq, id, ${AUTHOR}, verb, text, correlation_id AS correlationId, is_private AS isPrivate, retracted,
       posted_at AS postedAt, modified_at AS modifiedAt
     FROM post WHERE ${where}`,
    ...values,
  )
  // One more query runs for each post, so a clause that matches 50 posts costs 51.
  return rows.map((row) => ({
    ...withFlags<Post>(row, 'isPrivate', 'retracted'),
    recipients: db.all(
      'SELECT member_id AS id, type, class_id AS classId, name FROM post_recipient WHERE post_seq = ? ORDER BY position',
      row.seq,
    ),
  }))
}

export function findPost(db: Store, id: string): Post | undefined {
  return selectPosts(db, 'id = ?', id)[0]
}

export function findAttachments(db: Store, { seq }: Post): Attachment[] {
  return db
    .all<object>(
      `SELECT id, type, title, description, url, file_id AS fileId, is_open AS isOpen, due_at AS dueAt
       FROM post_attachment WHERE post_seq = ? ORDER BY position`,
      seq,
    )
    .map((row) => withFlags<Attachment>(row, 'isOpen'))
}

/**
 * There is no seq, which the database gives, and no modifiedAt, which starts out equal to
 * postedAt.
 */
export type NewPost = Pick<Post, 'id' | 'authorId' | 'verb' | 'postedAt' | 'recipients'> &
  Partial<Pick<Post, 'text' | 'correlationId' | 'isPrivate'>>

export function insertPost(db: Store, start: NewPost, attachments: readonly Attachment[] = []): Post {
  const { id, authorId, verb, postedAt, recipients, text = '', correlationId = '', isPrivate = false } = start
  return db.together(() => {
    db.run(
      `INSERT INTO post (id, author_id, verb, text, correlation_id, is_private, posted_at, modified_at)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?)`,
      ...[id, authorId, verb, text, correlationId, Number(isPrivate), postedAt, postedAt],
    )
    // The row is read back for its seq and the columns not set above. Its recipients aren't
    // written yet, so the given ones replace the empty list that was read.
    const post = { ...findPost(db, id)!, recipients }
    writeRecipients(db, post)
    writeAttachments(db, post, attachments)
    return post
  })
}

/** The new ones are written first: a post goes with its last recipient. */
export function writeRecipients(db: Store, { seq, postedAt, recipients }: Post): void {
  // A recipient that is there already only gets its new position and time. Its name stays as it
  // was first written.
  for (const [position, { id, type, classId, name }] of recipients.entries()) {
    db.run(
      `INSERT INTO post_recipient (post_seq, member_id, type, class_id, name, position, posted_at)
       VALUES (?, ?, ?, ?, ?, ?, ?) ON CONFLICT DO UPDATE SET position = excluded.position, posted_at = excluded.posted_at`,
      ...[seq, id, type, classId, name, position, postedAt],
    )
  }
  // Whoever isn't in the list goes. The ids travel as one JSON array, so the statement is the same
  // for a list of any length.
  db.run(
    'DELETE FROM post_recipient WHERE post_seq = ? AND member_id NOT IN (SELECT value FROM json_each(?))',
    seq,
    JSON.stringify(recipients.map(({ id }) => id)),
  )
  // Notes who is in the groups at this moment. The admits rule reads these rows, so a student who
  // leaves a group later still sees the post. Rows that exist are left alone.
  db.run(
    `INSERT OR IGNORE INTO post_group_member (account_id, group_id, post_seq)
     SELECT account_id, group_id, post_seq FROM post_recipient JOIN student_group_member ON group_id = member_id
     WHERE post_seq = ?`,
    seq,
  )
}

/** An item of the drive that its author keeps, but not for a post's readers: there it is deleted. */
export function takeFromPosts({ db, newId }: Pick<Actor, 'db' | 'newId'>, itemId: string): void {
  // The attachment keeps its title under an id that leads to no item, so attachmentToWire marks it
  // as deleted and isPostedTo no longer finds the old id.
  db.run('UPDATE post_attachment SET id = ? WHERE id = ?', newId(), itemId)
}

/** A file that is left out is nobody's any more, and so goes. */
export function writeAttachments(db: Store, post: Post, attachments: readonly Attachment[]): void {
  // Must be read before the delete, or the files that are left out would be unknown below.
  const before = findAttachments(db, post)
  db.run('DELETE FROM post_attachment WHERE post_seq = ?', post.seq)
  for (const [position, { id, type, title, description, url, fileId, isOpen, dueAt }] of attachments.entries()) {
    db.run(
      `INSERT INTO post_attachment (post_seq, id, position, type, title, description, url, file_id, is_open, due_at)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
      ...[post.seq, id, position, type, title, description, url, fileId, Number(isOpen), dueAt],
    )
  }
  for (const { fileId } of before) {
    // The new rows are in by now, so a file that this post keeps or another post uses is found
    // here and spared.
    if (!fileId || db.one('SELECT 1 FROM post_attachment WHERE file_id = ?', fileId)) continue
    db.run('DELETE FROM base_file WHERE file_id = ?', fileId)
    db.run('UPDATE resource_file SET owner_id = NULL WHERE id = ?', fileId)
  }
}
