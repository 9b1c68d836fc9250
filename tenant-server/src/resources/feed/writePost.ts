import { z } from 'zod'
import { hasContent } from '#question-types/rules/plainText.ts'
import { FEED_REFUSALS, LONGEST_POST } from '../../../contract/feed.ts'
import { spendMessage } from '../../http/DailyAllowance.ts'
import { id, line } from '../../http/fields.ts'
import type { Read } from '../../http/readFields.ts'
import { recordIdFor } from '../../http/recordIdFor.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import { Turns } from '../../work/Turns.ts'
import { type Asking, denied } from '../classes/rights.ts'
import { cleanPostText } from './cleanPostText.ts'
import { mailParents } from './mailParents.ts'
import { listAddressees } from './members.ts'
import { readAttachments, SENT_ATTACHMENTS } from './readAttachments.ts'
import {
  type Attachment,
  findAttachments,
  findPost,
  insertPost,
  type Post,
  writeAttachments,
  writeRecipients,
} from './records.ts'
import { mayDelete, mayWriteOn, requirePost, type Viewer, viewerOf } from './rights.ts'
import { tellReaders } from './tellReaders.ts'

export const POST_CONTENT = {
  content: z.string().max(LONGEST_POST).default(''),
  attachments: SENT_ATTACHMENTS,
  correlationId: line.default(''),
}

export const NEW_POST = {
  ...POST_CONTENT,
  draftId: id.optional(),
  recipients: z.array(z.object({ id })).min(1).max(500),
}

type NewPost = Read<typeof NEW_POST>

interface Created {
  post: Post
  unreached?: readonly string[]
}

/** One after the other for each post: its author may send it anew from a reloaded page while the mails are leaving. */
const turns = new Turns(Number.POSITIVE_INFINITY, { ofEach: 1 })

/**
 * Parents get their mails first: a post that is refused for them leaves nothing behind. `unreached` names those whom no
 * mail has reached.
 */
export function createPost(call: Call & Asking, sent: NewPost): Promise<Created> {
  const postId = recordIdFor(call, sent.draftId, 'post')
  return turns.take(() => storePost(call, sent, postId), postId)
}

async function storePost(call: Call & Asking, sent: NewPost, postId: string): Promise<Created> {
  const { db, now, user } = call
  const author = viewerOf(call)
  const addressees = new Map(listAddressees(author).map((one) => [one.id, one]))
  const recipients = [...new Set(sent.recipients.map(({ id }) => id))].map((id) => {
    const recipient = addressees.get(id)
    if (!recipient) throw denied()
    return recipient
  })
  // Its author has had no answer, and may have corrected it since, or addressed it to others.
  const earlier = findPost(db, postId) && requirePost(author, postId)
  const { correlationId } = sent
  const attachments = readAttachments(author, sent.attachments, correlationId, earlier && findAttachments(db, earlier))
  const text = readText(sent.content, attachments)
  const newcomers = recipients.filter(({ id }) => !earlier?.recipients.some((one) => one.id === id))
  if (newcomers.length > 0) spendMessage(call)
  const unreached = await mailParents(call, newcomers, { html: text, attachments })
  if (earlier && findPost(db, postId)) return { post: sendAnew(call, { ...earlier, recipients }, sent), unreached }
  const start = { id: postId, authorId: user.id, postedAt: now, text, correlationId, recipients }
  return { post: insertPost(db, { ...start, verb: 'post' }, attachments), unreached }
}

/** Its new readers find it among the latest. Those who no longer get it are told, too. */
function sendAnew(call: Call & Asking, post: Post, sent: NewPost): Post {
  const { db, now } = call
  tellReaders(call, findPost(db, post.id)!)
  return db.together(() => {
    db.run('UPDATE post SET posted_at = ? WHERE seq = ?', now, post.seq)
    writeRecipients(db, { ...post, postedAt: now })
    return updatePost(viewerOf(call), post, sent)
  })
}

/** New words in an old message reach its readers too, so that only who could still write to them may change it. */
export function updatePost(author: Viewer, post: Post, sent: Read<typeof POST_CONTENT>): Post {
  const { db, now, user } = author
  if (post.authorId !== user.id || post.verb !== 'post' || !mayWriteOn(author, post)) throw denied()
  const attachments = readAttachments(author, sent.attachments, sent.correlationId, findAttachments(db, post))
  const text = readText(sent.content, attachments)
  db.together(() => {
    const values = [text, sent.correlationId || post.correlationId, now, post.seq]
    db.run('UPDATE post SET text = ?, correlation_id = ?, modified_at = ? WHERE seq = ?', ...values)
    writeAttachments(db, post, attachments)
  })
  return findPost(db, post.id)!
}

/** What a student takes back stays for the teachers. */
export function deletePost(viewer: Viewer, post: Post): void {
  const { db, now } = viewer
  if (!mayDelete(viewer, post)) throw denied()
  if (!viewer.isTeacher) {
    db.run('UPDATE post SET retracted = 1, modified_at = ? WHERE seq = ?', now, post.seq)
    return
  }
  db.together(() => {
    writeAttachments(db, post, [])
    db.run('DELETE FROM post WHERE seq = ?', post.seq)
  })
}

function readText(html: string, attachments: readonly Attachment[]): string {
  const text = cleanPostText(html)
  if (hasContent(text)) return text
  if (attachments.length === 0) throw refusal(400, FEED_REFUSALS.empty).at('content')
  return ''
}
