import type { User } from '../../auth/users.ts'
import type { Store } from '../../store/Store.ts'
import { denied } from '../classes/rights.ts'
import type { Entry, Reader } from '../drive/core/Entry.ts'
import type { Grant } from '../drive/core/Rights.ts'
import { holds, rightsOf } from '../drive/core/rightsOf.ts'
import { isLeftToSessions } from '../sessions/deletedLessons.ts'
import { findNamesakeLogins, sharesClass } from './members.ts'
import { findPost, type Post, type Recipient, selectPosts } from './records.ts'

/** Somebody who reads posts, with where they belong now. */
export interface Viewer {
  db: Store
  now: number
  user: User
  isTeacher: boolean
  /** Taught, or attended. */
  classIds: ReadonlySet<string>
  /** By the ids of people with one name. Students learn none. */
  namesakeLogins: () => ReadonlyMap<string, string>
}

export function viewerOf({ db, now, user }: Pick<Viewer, 'db' | 'now' | 'user'>): Viewer {
  const isTeacher = user.type === 'STAFF'
  const sql = `SELECT class_id FROM ${isTeacher ? 'class_teacher' : 'class_student'} WHERE account_id = ?`
  const classIds = new Set(db.values<string>(sql, user.id))
  let logins: ReadonlyMap<string, string> | undefined
  const namesakeLogins = () => (logins ??= isTeacher ? findNamesakeLogins(db, user.id) : new Map())
  return { db, now, user, isTeacher, classIds, namesakeLogins }
}

/** The one rule for a post, its comments and its attachments. */
export function mayRead(viewer: Viewer, post: Post): boolean {
  if (post.verb === 'assign' && post.postedAt > viewer.now) return false
  if (!viewer.isTeacher && (post.isPrivate || post.retracted)) return false
  if (!viewer.isTeacher && post.verb === 'assign' && !isAssignee(viewer, post)) return false
  return post.recipients.some((recipient) => admits(viewer, post, recipient))
}

/** Those who have joined the class since may not have got the assignment. */
function isAssignee({ db, user }: Viewer, post: Post): boolean {
  const sql = `SELECT 1 FROM post_attachment JOIN assignment_response ON tracker_id = post_attachment.id
    WHERE post_seq = ? AND account_id = ?`
  return db.one(sql, post.seq, user.id) !== undefined
}

const IN_GROUP = `SELECT 1 FROM student_group_member WHERE account_id = ? AND group_id = ?
  UNION ALL SELECT 1 FROM post_group_member WHERE account_id = ? AND group_id = ? AND post_seq = ?`

/** Whether the post reaches the viewer by way of this recipient. Who was in a group keeps what was written to it then. */
export function admits({ db, user, isTeacher, classIds }: Viewer, post: Post, recipient: Recipient): boolean {
  const { id, type, classId } = recipient
  if (!classId) return user.id === post.authorId || user.id === id
  if (!classIds.has(classId)) return false
  if (isTeacher || type === 'SECTION' || id === user.id) return true
  return type === 'GROUP' && db.one(IN_GROUP, user.id, id, user.id, id, post.seq) !== undefined
}

/** People keep a message to a person, but go on with it only while they could write a new one. */
export function mayWriteOn(viewer: Viewer, post: Post): boolean {
  const isAuthor = post.authorId === viewer.user.id
  return post.recipients.some(
    (to) => admits(viewer, post, to) && (to.classId || reaches(viewer, isAuthor ? to.id : post.authorId)),
  )
}

/** They have a common class. A teacher whose account is closed would never read it. */
function reaches(viewer: Viewer, personId: string): boolean {
  const closed = "SELECT 1 FROM account WHERE id = ? AND type = 'STAFF' AND NOT is_active"
  return sharesClass(viewer, personId) && viewer.db.one(closed, personId) === undefined
}

/** Parents read no comments: what went to them alone has none. */
export function mayComment(viewer: Viewer, post: Post): boolean {
  return mayWriteOn(viewer, post) && post.recipients.some(({ type }) => type !== 'PARENT')
}

/** A student learns of no other student, of no parent and of no group but their own. */
export function recipientsFor(viewer: Viewer, post: Post): Recipient[] {
  if (viewer.isTeacher) return post.recipients
  return post.recipients.filter((recipient) => recipient.type === 'SECTION' || admits(viewer, post, recipient))
}

/** A class or a group, whose members hear each other. */
export function isShared({ type }: Recipient): boolean {
  return type === 'SECTION' || type === 'GROUP'
}

/** Students to whom a post goes by name don't hear each other. Parents read no comments, and write none. */
export function isToNamedPeople({ recipients }: Post): boolean {
  return recipients.some((recipient) => !isShared(recipient) && recipient.type !== 'PARENT')
}

/** Of a post or a comment that the viewer reads. */
export function mayDelete({ user, isTeacher }: Viewer, { authorId }: { authorId: string }): boolean {
  return isTeacher || authorId === user.id
}

export function requirePost(viewer: Viewer, id: string): Post {
  const post = findPost(viewer.db, id)
  if (!post || !mayRead(viewer, post)) throw denied()
  return post
}

/** Students share nothing in the drive, but may show their teacher what they have made. */
export function mayAttach(reader: Reader, entry: Entry): boolean {
  return rightsOf(reader, entry).share || (holds(reader, entry) && entry.authorId === reader.user?.id)
}

const IS_OPENED = "id = ? AND is_open AND file_id IS NULL AND url = ''"

/** The reader reads a post that opens this item of the drive. */
function isPostedTo(reader: Reader, objectId: string): boolean {
  return readsAny(reader, `${IS_OPENED} AND type <> 'POLL_CARD'`, objectId)
}

/** The same for a poll. Pages choose the ids of their lessons, and one may have chosen a poll's. */
export function isPollPostedTo(reader: Reader, pollId: string): boolean {
  return readsAny(reader, `${IS_OPENED} AND type = 'POLL_CARD'`, pollId)
}

/** The feed's ground for a download. */
export function mayOpenPostFile(reader: Reader, fileId: string): boolean {
  return readsAny(reader, 'file_id = ?', fileId)
}

/** A deleted lesson that a class still sees is gone from posts. */
export const attachedToPost: Grant = (reader, entry) =>
  isPostedTo(reader, entry.objectId) &&
  !isLeftToSessions(reader, entry) && { copy: !entry.protected, answers: reader.user?.type === 'STAFF' }

function readsAny({ db, now, user }: Reader, attachments: string, id: string): boolean {
  if (!user) return false
  const posts = selectPosts(db, `seq IN (SELECT post_seq FROM post_attachment WHERE ${attachments})`, id)
  if (posts.length === 0) return false
  const viewer = viewerOf({ db, now, user })
  return posts.some((post) => mayRead(viewer, post))
}
