/*
 * Requests for comments on drive items, and for two feeds drawn from posts. Item requests first
 * turn the path's pageId into an entry with requirePage, which also checks that the reader may
 * open it, and then work on item_comment rows through selectComments. Whether new comments are
 * accepted depends on closed_page, where a row means closed. The feed requests go through viewerOf
 * and cut their pages from lists held in memory.
 */
import { z } from 'zod'
import { FEED_REFUSALS, LONGEST_ITEM_COMMENT, type SocialComment } from '../../../contract/feed.ts'
import { page } from '../../http/envelope.ts'
import { id } from '../../http/fields.ts'
import { slicePage } from '../../http/paging.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { isGone } from '../../store/isGone.ts'
import type { Value } from '../../store/Store.ts'
import { denied } from '../classes/rights.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { pageDetailsOf } from '../drive/describeItem.ts'
import { LONGEST_PAGE, listPosts } from '../feed/listPosts.ts'
import { viewerOf } from '../feed/rights.ts'
import { postToWire } from '../feed/toWire.ts'
import { listClassComments } from './classComments.ts'
import { countPageComments, ownsPage, requirePage } from './rights.ts'

/** The older screens send what they don't know as an empty parameter. */
const count = (fallback: number, most: number) =>
  z
    .string()
    .default('')
    .transform((text) => Number(text) || fallback)
    .pipe(z.number().int().min(0).max(most))

/** Pages count from 0. */
const PAGING = { page: count(0, 100), pageSize: count(10, 1000) }

/**
 * Trimming comes first, so a text of blanks arrives empty and is refused by readContent, which
 * also sets the much lower limit for a comment.
 */
const CONTENT = z.string().trim().max(100_000)

const LIST = {
  access: 'signed-in',
  query: PAGING,
  answer: (call: Actor & { params: { pageId: string }; query: { page: number; pageSize: number } }) => {
    const entry = requirePage(call, call.params.pageId)
    const { page: pageNumber, pageSize } = call.query
    // Page 2 with a pageSize of 10 skips 20 comments and reads the next 10, newest first.
    const comments = selectComments(call, entry, 'ORDER BY seq DESC LIMIT ? OFFSET ?', pageSize, pageNumber * pageSize)
    return page(comments, { pageNumber, pageSize }, countPageComments(call, entry))
  },
} as const

/** Every item of the drive has a page, whose posts are the comments on it. They are plain text. */
export const social = resource({
  'GET /social/:pageId/findPosts': LIST,
  'GET /social/:pageId/findComments': LIST,
  'GET /social/:pageId/findPageDetails': {
    access: 'signed-in',
    answer: (call) => describePage(call, requirePage(call, call.params.pageId)),
  },
  'POST /social/:pageId': {
    access: 'signed-in',
    body: { commentsAllowed: z.boolean().optional() },
    answer: (call) => {
      const entry = requirePage(call, call.params.pageId)
      // requirePage asks only whether the page may be read; changing its setting takes ownership
      // too.
      if (!ownsPage(call, entry)) throw denied()
      if (call.body.commentsAllowed) call.db.run('DELETE FROM closed_page WHERE entry_id = ?', entry.id)
      // Leaving commentsAllowed out changes nothing, so only an explicit false closes the page.
      // Closing it twice leaves one row, given that entry_id is unique.
      if (call.body.commentsAllowed === false) call.db.run('INSERT OR IGNORE INTO closed_page VALUES (?)', entry.id)
      return describePage(call, entry)
    },
  },
  'POST /social/:pageId/post': {
    access: 'signed-in',
    body: { post: z.object({ content: CONTENT }) },
    answer: (call) => {
      const entry = requirePage(call, call.params.pageId)
      // A closed page turns down new comments, while updatePost and the delete request don't look
      // at closed_page.
      if (!describePage(call, entry).commentsAllowed) throw denied()
      const commentId = call.newId()
      call.db.run(
        'INSERT INTO item_comment (id, entry_id, author_id, created_at, content) VALUES (?, ?, ?, ?, ?)',
        ...[commentId, entry.id, call.user.id, call.now, readContent(call.body.post)],
      )
      // Reading the new row back adds the author's names and the deletable flag, which the insert
      // doesn't have.
      return requireComment(call, entry, commentId)
    },
  },
  'POST /social/:pageId/updatePost': {
    access: 'signed-in',
    body: { post: z.object({ id, content: CONTENT }) },
    answer: (call) => {
      // The comment is looked up within this page, so an id from another page is denied even to
      // its author.
      const comment = requireComment(call, requirePage(call, call.params.pageId), call.body.post.id)
      // Stricter than deletable: an item's owner may remove somebody else's comment but not change
      // its words.
      if (comment.authorId !== call.user.id) throw denied()
      const content = readContent(call.body.post)
      call.db.run('UPDATE item_comment SET content = ? WHERE id = ?', content, comment.id)
      // The comment was read before the update, so its content has to be replaced in the answer.
      return { ...comment, content }
    },
  },
  'DELETE /social/:pageId/post': {
    access: 'signed-in',
    body: { postId: id },
    answer: (call) => {
      // This comes before the page check, so deleting a comment that is already gone ends quietly
      // instead of being denied.
      if (isGone(call.db, 'item_comment', call.body.postId)) return
      const comment = requireComment(call, requirePage(call, call.params.pageId), call.body.postId)
      if (!comment.deletable) throw denied()
      call.db.run('DELETE FROM item_comment WHERE id = ?', comment.id)
    },
  },

  'GET /social/findStudentPostFeed': {
    access: 'student',
    query: PAGING,
    answer: (call) => {
      const student = viewerOf(call)
      const pageSize = Math.min(call.query.pageSize, LONGEST_PAGE)
      const start = call.query.page * pageSize
      // The list is read from its start up to the end of the wanted page: page 1 with a pageSize
      // of 2 asks for 4 posts and drops the first 2. Later pages therefore read more.
      const { posts } = listPosts(student, { pageSize: start + pageSize })
      return posts.slice(start).map((post) => postToWire(student, post))
    },
  },
  'GET /social/findOwnerCommentFeed': {
    access: 'staff',
    query: { ...PAGING, sectionId: id.optional() },
    answer: (call) => {
      const { page: pageNumber, pageSize, sectionId } = call.query
      const teacher = viewerOf(call)
      // A teacher may narrow the list only to a class of their own.
      if (sectionId && !teacher.classIds.has(sectionId)) throw denied()
      const { data, totalPages } = slicePage(listClassComments(teacher, sectionId), { pageNumber, pageSize }).envelope
      return { comments: data, totalPages }
    },
  },
})

function describePage(call: Actor, entry: Entry) {
  const commentsAllowed = !call.db.one('SELECT 1 FROM closed_page WHERE entry_id = ?', entry.id)
  // The last three fields stand after the spread so that they win over fields of the same name in
  // the details.
  return { ...pageDetailsOf(call, entry), id: entry.id, foundationObjectId: entry.objectId, commentsAllowed }
}

/**
 * The text in rest goes into the SQL as it stands, right after the entry_id condition, so it must
 * be fixed text. Anything from a request belongs in values, in the order of the question marks.
 */
function selectComments(call: Actor, entry: Entry, rest: string, ...values: Value[]): SocialComment[] {
  const isOwner = ownsPage(call, entry)
  const namesakeLogins = viewerOf(call).namesakeLogins()
  return call.db
    .all<SocialComment>(
      `SELECT item_comment.id, content, created_at AS createdOn, author_id AS authorId,
         first_name AS authorFirstName, last_name AS authorLastName
       FROM item_comment JOIN account ON account.id = author_id WHERE entry_id = ? ${rest}`,
      entry.id,
      ...values,
    )
    .map((comment) => ({
      ...comment,
      authorNamesakeLogin: namesakeLogins.get(comment.authorId),
      deletable: isOwner || comment.authorId === call.user.id,
    }))
}

/**
 * A comment that doesn't exist and one on another page are denied alike.
 */
function requireComment(call: Actor, entry: Entry, commentId: string): SocialComment {
  const [comment] = selectComments(call, entry, 'AND item_comment.id = ?', commentId)
  if (!comment) throw denied()
  return comment
}

function readContent({ content }: { content: string }): string {
  if (!content) throw refusal(400, FEED_REFUSALS.empty).at('content')
  if (content.length > LONGEST_ITEM_COMMENT) throw refusal(400, 'comment.error.tooLong').at('content')
  return content
}
