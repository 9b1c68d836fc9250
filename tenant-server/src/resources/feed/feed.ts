/*
 * Serves the feed over HTTP: pages of posts, single posts, addressees, comments, attached files
 * and avatars. The three listing routes differ only in the wish they hand to `feedPage`, which
 * leaves ordering and filtering to `listPosts`. Routes that act on one post take it from
 * `requirePost`, and work with the viewer that `viewerOf` makes of the call. Whatever changes a
 * post or its comments calls `tellReaders` afterwards, so a step that throws before leaves the
 * readers untold.
 */
import { z } from 'zod'
import { isShowableData } from '#foundation/richText/pictureData.ts'
import { FEED_REFUSALS, LONGEST_POST } from '../../../contract/feed.ts'
import { answer } from '../../http/envelope.ts'
import { FileAnswer } from '../../http/FileAnswer.ts'
import { id } from '../../http/fields.ts'
import type { Read } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import { type Call, resource } from '../../http/resource.ts'
import { isGone } from '../../store/isGone.ts'
import { type Asking, denied } from '../classes/rights.ts'
import { webAddress } from '../drive/fields.ts'
import { toRow } from '../drive/listEntries.ts'
import { findFileIds } from '../files/findFileIds.ts'
import { findFile } from '../files/records.ts'
import { noteSave } from '../saves/lastSaves.ts'
import { addToResources } from './addToResources.ts'
import { addComment, deleteComment, listComments } from './comments.ts'
import { type FeedWish, feedFilter, LONGEST_PAGE, listPosts } from './listPosts.ts'
import { countWithoutSignIn, listAddressees, sharesClass, toMember } from './members.ts'
import { previewLink } from './previewLink.ts'
import { findAttachments, findPost } from './records.ts'
import { mayOpenPostFile, requirePost, type Viewer, viewerOf } from './rights.ts'
import { tellReaders } from './tellReaders.ts'
import { isShareable, postToWire } from './toWire.ts'
import { createPost, deletePost, NEW_POST, POST_CONTENT, updatePost } from './writePost.ts'

const OLDER_COMMENTS = 10
/** Of one post, on a page that has been open in a lively talk. */
const MOST_COMMENTS = 300

/**
 * The cursor is empty for the first page, or `postedAt-seq` as `feedPage` wrote it. The pattern
 * admits digits only, so both halves can be turned into numbers without a further check.
 */
const PAGE = {
  cursor: z
    .string()
    .regex(/^(\d{1,16}-\d{1,16})?$/)
    .default(''),
  pageSize: z.number().int().min(1).max(LONGEST_PAGE).default(10),
}

/** The posts of classes, with their comments and attachments. */
export const feed = resource({
  'POST /feed/getFeed': { access: 'signed-in', body: PAGE, answer: (call) => feedPage(viewerOf(call), call.body) },
  'POST /feed/getClassFeed': {
    access: 'signed-in',
    body: { ...PAGE, classId: id },
    answer: (call) => feedPage(viewerOf(call), call.body),
  },
  'POST /feed/searchPosts': {
    access: 'signed-in',
    body: { ...PAGE, classId: id.optional(), memberId: id },
    answer: (call) => feedPage(viewerOf(call), call.body),
  },
  /** A single one, if the user reads it in that feed now; with all comments from that on with which the page begins. */
  'POST /feed/findPost': {
    access: 'signed-in',
    body: {
      id,
      classId: id.optional(),
      memberId: id.optional(),
      shown: z.object({ from: z.number().int() }).optional(),
    },
    answer: (call) => {
      const viewer = viewerOf(call)
      const { shown, ...wish } = call.body
      // A post that doesn't exist and one outside this feed both give null, so the caller can't
      // tell which it was. `feedFilter` takes only `classId` and `memberId` from the wish.
      const post = findPost(call.db, wish.id)
      if (!post || !feedFilter(viewer, wish)(post)) return null
      return postToWire(viewer, post, shown && { ...shown, size: MOST_COMMENTS })
    },
  },
  /** Those of one class, or all whom the user may write to. */
  'POST /feed/findRecipients': {
    access: 'signed-in',
    body: { classId: id.optional() },
    answer: (call) => {
      const { classId } = call.body
      // Classes stay in the list even when one class is asked for; groups and people stay only if
      // the user meets them in it. A student taught in classes A and B has `classIds` [A, B], and
      // is found by either.
      return listAddressees(viewerOf(call))
        .filter(({ type, classIds }) => !classId || type === 'SECTION' || classIds.includes(classId))
        .map((addressee) => ({
          ...toMember(call.db, addressee),
          displayName: addressee.displayName,
          namesakeLogin: addressee.namesakeLogin,
          withoutSignIn: countWithoutSignIn(call.db, addressee),
        }))
    },
  },

  'POST /feed/createPost': {
    access: 'signed-in',
    body: NEW_POST,
    answer: async (call) => {
      // `createPost` may leave out `unreached`; the default makes the answer carry a list in
      // either case.
      const { post, unreached = [] } = await createPost(call, call.body)
      tellReaders(call, post)
      return { ...postToWire(viewerOf(call), post), unreached }
    },
  },
  'POST /feed/updatePost': {
    access: 'signed-in',
    body: { ...POST_CONTENT, id, lastUpdatedOn: z.number().optional() },
    answer: (call) => {
      const author = viewerOf(call)
      // Read ahead of the update, because `noteSave` needs the `modifiedAt` that the post had
      // until now, beside the time that the client sent.
      const before = requirePost(author, call.body.id)
      const post = call.db.together(() => {
        const changed = updatePost(author, before, call.body)
        noteSave(call, before.id, call.body.lastUpdatedOn, before.modifiedAt)
        return changed
      })
      tellReaders(call, post)
      return postToWire(author, post)
    },
  },
  'POST /feed/deletePost': {
    access: 'signed-in',
    body: { id },
    answer: (call) => {
      // Deleting a post a second time ends here, without an error and without telling the readers
      // again.
      if (isGone(call.db, 'post', call.body.id)) return
      const viewer = viewerOf(call)
      // The post is fetched before it is deleted, since `tellReaders` still needs it afterwards.
      const post = requirePost(viewer, call.body.id)
      deletePost(viewer, post)
      tellReaders(call, post)
    },
  },
  'POST /feed/shareActivity': {
    access: 'staff',
    body: { id },
    answer: (call) => setPrivate(call, call.body.id, false),
  },
  'POST /feed/unshareActivity': {
    access: 'staff',
    body: { id },
    answer: (call) => setPrivate(call, call.body.id, true),
  },

  'POST /feed/getPostComments': {
    access: 'signed-in',
    body: { activityId: id, cursor: z.number().int().optional() },
    answer: (call) => {
      const viewer = viewerOf(call)
      const { activityId, cursor: before } = call.body
      return listComments(viewer, requirePost(viewer, activityId), { size: OLDER_COMMENTS, before })
    },
  },
  'POST /feed/addComment': {
    access: 'signed-in',
    body: { activityId: id, text: z.string().max(LONGEST_POST) },
    answer: (call) => {
      const viewer = viewerOf(call)
      const post = requirePost(viewer, call.body.activityId)
      const comment = addComment(viewer, post, call.newId(), call.body.text)
      tellReaders(call, post)
      return comment
    },
  },
  'POST /feed/deleteComment': {
    access: 'signed-in',
    body: { commentId: id },
    answer: (call) => {
      if (isGone(call.db, 'post_comment', call.body.commentId)) return
      // The argument is evaluated first: the comment is deleted, and what that returns says whose
      // readers to tell.
      tellReaders(call, deleteComment(viewerOf(call), call.body.commentId))
    },
  },

  'POST /feed/getIframe': {
    access: 'signed-in',
    body: { url: webAddress },
    answer: (call) => previewLink(call, call.body.url),
  },
  /** The address only names a file of a post: nothing is fetched from it. */
  'POST /feed/directDownload': {
    access: 'signed-in',
    body: { url: z.string().max(4000) },
    answer: (call) => {
      // Only the first file id found in the text counts. An unknown file and one that the user may
      // not open get the same refusal.
      const file = findFile(call.db, findFileIds(call.body.url)[0] ?? '')
      if (!file || !mayOpenPostFile(call, file.id)) throw denied()
      return call.files.answer(file, { name: file.name })
    },
  },
  /** `baseId` is the post. */
  'POST /feed/addToResources': {
    access: 'signed-in',
    body: { baseId: id, fileId: id },
    answer: async (call) =>
      toRow(call, await addToResources(call, requirePost(viewerOf(call), call.body.baseId), call.body.fileId)),
  },
  /** People see the pictures of those with whom they have a class. */
  'GET /feed/avatar/:id': {
    access: 'signed-in',
    answer: (call) => {
      const { db, user, params } = call
      // Sharing a class is judged as of now, so a former classmate's picture is refused once no
      // class is shared.
      const isKnown = params.id === user.id || sharesClass(viewerOf(call), params.id)
      const avatar = db.value<string | null>('SELECT avatar FROM account WHERE id = ?', params.id)
      // Only an uploaded picture matches: `data:image/png;base64,iVBO` gives the type `image/png`
      // and the bytes `iVBO`. A stock picture is stored as a short address, leaves both undefined
      // and is refused below.
      const [, type, bytes] = /^data:(image\/[\w.+-]+);base64,(.*)$/s.exec(avatar ?? '') ?? []
      if (!isKnown || !type || !bytes || !isShowableData(avatar!)) throw denied()
      // An hour in the browser's cache suits the addresses from `findPerson`, which contain the
      // picture's size: a new picture of another size is fetched at once.
      return new FileAnswer(type, Buffer.from(bytes, 'base64'), {
        headers: { 'Cache-Control': 'private, max-age=3600' },
      })
    },
  },
})

/** The cursor names the page's last post, so that newer posts move nothing. There is none after the last page. */
function feedPage(viewer: Viewer, { cursor, ...wish }: Read<typeof PAGE> & FeedWish) {
  // A foreign class is refused outright instead of giving an empty page.
  if (wish.classId && !viewer.classIds.has(wish.classId)) throw denied()
  // The cursor `1700000000000-42` asks for posts before that time, or of that very time with a
  // `seq` below 42. With an empty cursor `after` stays undefined and `readFeed` starts at `TOP`;
  // the zeros would ask for posts older than time 0.
  const [postedAt = 0, seq = 0] = cursor.split('-').map(Number)
  const { posts, hasMore } = listPosts(viewer, { ...wish, after: cursor ? { postedAt, seq } : undefined })
  // With a `pageSize` of 10, `listPosts` reports more once it meets an 11th post. The cursor names
  // the 10th, and as the comparison is strict, the next page begins with the 11th.
  const last = hasMore ? posts.at(-1) : undefined
  return answer(null, {
    activities: posts.map((post) => postToWire(viewer, post)),
    cursor: last ? `${last.postedAt}-${last.seq}` : '',
  })
}

/**
 * Does the work of both sharing and unsharing, so the check for shareable posts applies in either
 * direction.
 */
function setPrivate(call: Call & Asking, postId: string, isPrivate: boolean) {
  const teacher = viewerOf(call)
  const post = requirePost(teacher, postId)
  if (!isShareable(post, findAttachments(teacher.db, post))) throw refusal(403, FEED_REFUSALS.notShareable)
  teacher.db.run('UPDATE post SET is_private = ? WHERE seq = ?', Number(isPrivate), post.seq)
  tellReaders(call, post)
  // `post` was read before the update and still has the old flag, so the new one is laid over it
  // for the answer.
  return postToWire(teacher, { ...post, isPrivate })
}
