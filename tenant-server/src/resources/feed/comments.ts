import { hasContent } from '#question-types/rules/plainText.ts'
import { FEED_REFUSALS } from '../../../contract/feed.ts'
import { spendMessage } from '../../http/DailyAllowance.ts'
import { refusal } from '../../http/refusal.ts'
import { denied } from '../classes/rights.ts'
import { cleanPostText } from './cleanPostText.ts'
import { authorOf } from './members.ts'
import { AUTHOR, type Post, selectPosts, type Written } from './records.ts'
import { admits, isShared, isToNamedPeople, mayComment, mayDelete, mayRead, type Viewer } from './rights.ts'

export interface Comment extends Written {
  seq: number
  id: string
  text: string
  createdOn: number
  retracted: number
}

const COLUMNS = `seq, id, ${AUTHOR}, text, created_at AS createdOn, retracted`

/** By the reader, by a teacher, or by somebody who has the post by way of the same class or group. */
const HEARD = `author_id = ? OR coalesce((SELECT type FROM account WHERE id = author_id), 'STAFF') = 'STAFF'
  OR EXISTS (SELECT 1 FROM class_student
    WHERE account_id = author_id AND class_id IN (SELECT value FROM json_each(?)))
  OR EXISTS (SELECT 1 FROM student_group_member
    WHERE account_id = author_id AND group_id IN (SELECT value FROM json_each(?)))
  OR EXISTS (SELECT 1 FROM post_group_member
    WHERE account_id = author_id AND post_seq = post_comment.post_seq AND group_id IN (SELECT value FROM json_each(?)))`

/** The comments of a post that the viewer may see, as a clause with its values. */
function visibleTo(viewer: Viewer, post: Post): [string, ...(string | number)[]] {
  const { user, isTeacher } = viewer
  const comments = 'FROM post_comment WHERE post_seq = ?'
  if (isTeacher) return [comments, post.seq]
  if (!isToNamedPeople(post)) return [`${comments} AND NOT retracted`, post.seq]
  const shared = JSON.stringify(
    post.recipients.filter((to) => isShared(to) && admits(viewer, post, to)).map(({ id }) => id),
  )
  return [`${comments} AND NOT retracted AND (${HEARD})`, post.seq, user.id, shared, shared, shared]
}

export function countComments(viewer: Viewer, post: Post): number {
  const [from, ...values] = visibleTo(viewer, post)
  return viewer.db.value<number>(`SELECT count(*) ${from}`, ...values)!
}

export interface CommentWish {
  /** The most that are told. */
  size: number
  /** Cursors: from the one on, and older than the other. */
  from?: number
  before?: number
}

/** The newest comments of those that are wished for, the newest first. From the cursor on, the reader then has them all. */
export function listComments(viewer: Viewer, post: Post, wish: CommentWish) {
  const { size, from = 0, before = Number.MAX_SAFE_INTEGER } = wish
  const [clause, ...values] = visibleTo(viewer, post)
  const sql = `SELECT ${COLUMNS} ${clause} AND seq >= ? AND seq < ? ORDER BY seq DESC LIMIT ?`
  const comments = viewer.db.all<Comment>(sql, ...values, from, before, size)
  return {
    comments: comments.map((comment) => commentToWire(viewer, post, comment)),
    cursor: String(comments.length === size ? comments.at(-1)!.seq : from),
  }
}

export function addComment(viewer: Viewer, post: Post, id: string, html: string) {
  const { db, now, user } = viewer
  if (!mayComment(viewer, post)) throw denied()
  const text = cleanPostText(html)
  if (!hasContent(text)) throw refusal(400, FEED_REFUSALS.empty).at('text')
  spendMessage(viewer)
  const sql = `INSERT INTO post_comment (id, post_seq, author_id, text, created_at) VALUES (?, ?, ?, ?, ?) RETURNING ${COLUMNS}`
  return commentToWire(viewer, post, db.one<Comment>(sql, id, post.seq, user.id, text, now)!)
}

/** What a student takes back stays for the teachers. Gives the post. */
export function deleteComment(viewer: Viewer, id: string): Post {
  const { db, isTeacher } = viewer
  const [post] = selectPosts(db, 'seq = (SELECT post_seq FROM post_comment WHERE id = ?)', id)
  const comment = db.one<Comment>(`SELECT ${COLUMNS} FROM post_comment WHERE id = ?`, id)
  if (!post || !comment || !mayRead(viewer, post) || !mayDelete(viewer, comment)) throw denied()
  db.run(isTeacher ? 'DELETE FROM post_comment WHERE id = ?' : 'UPDATE post_comment SET retracted = 1 WHERE id = ?', id)
  return post
}

function commentToWire(viewer: Viewer, post: Post, { id, text, createdOn, retracted, ...written }: Comment) {
  const author = authorOf(viewer, written)
  return { id, activityId: post.id, author, text, createdOn, modifiedOn: createdOn, retracted: retracted === 1 }
}
