/*
 * Turns the attachments a client sends with a post into ones that can be stored. SENT_ATTACHMENTS
 * bounds the shape of the input; readAttachments then hands each new one by its type to readLink,
 * readItem or readFile, which look up the files, drive entries and rights in the database. A bad
 * attachment throws instead of being dropped, so it stops the whole call.
 */
import { z } from 'zod'
import { isOfKind } from '#drive/services/componentTypes.ts'
import { toWebAddress } from '#drive/services/toWebAddress.ts'
import { ATTACHMENT_FILE_DATA, FEED_REFUSALS, kindOfFileName, LARGEST_ATTACHMENT } from '../../../contract/feed.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { id, line } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import { denied } from '../classes/rights.ts'
import { realEntry } from '../drive/core/findEntry.ts'
import { requireRight } from '../drive/core/rightsOf.ts'
import { findFileIds } from '../files/findFileIds.ts'
import { findFile } from '../files/records.ts'
import { type Attachment, PLAIN_ATTACHMENT } from './records.ts'
import { mayAttach, type Viewer } from './rights.ts'

const address = z.string().max(4000).default('')

export const SENT_ATTACHMENTS = z
  .array(
    z.object({
      id,
      type: line,
      title: line.default(''),
      description: z.string().max(20_000).default(''),
      url: address,
      thumbnailUrl: address,
    }),
  )
  .max(100)
  .default([])

type Sent = z.infer<typeof SENT_ATTACHMENTS>[number]

/** Builds a post's attachments from the school's own records. Those that it has already stay as they are. */
export function readAttachments(
  author: Viewer,
  sent: readonly Sent[],
  correlationId: string,
  stored: readonly Attachment[] = [],
): Attachment[] {
  // Duplicates count towards the limit, as they are merged only at the end.
  if (sent.length > ATTACHMENT_FILE_DATA.MAX_UPLOAD_COUNT) throw refusal(400, 'error.file.too.many').at('attachments')
  // Whatever is neither a link nor an item of the drive is read as a file, and readFile works out
  // its kind by itself.
  const read = (one: Sent) => {
    if (one.type === 'URL') return readLink(author, one)
    return isOfKind(one.type, 'LESSON', 'LEARNING_ACTIVITY')
      ? readItem(author, one)
      : readFile(author, one, correlationId)
  }
  // For an id in stored, the stored attachment is taken whole: what was sent for it is ignored and
  // no right is asked again. An edit thus passes even if the author has since lost the right to a
  // lesson.
  const attachments = sent.map((one) => stored.find(({ id }) => id === one.id) ?? read(one))
  // Of two with one id the later wins, in the place of the earlier: a, b, a becomes a, b with the
  // values of the second a.
  return [...new Map(attachments.map((one) => [one.id, one])).values()]
}

function readLink({ db, user }: Viewer, { id, title, description, ...sent }: Sent): Attachment {
  const url = toWebAddress(sent.url)
  if (!url) throw refusal(400, 'error.invalid.request').at('url')
  const picture = findFile(db, findFileIds(sent.thumbnailUrl)[0] ?? '')
  // A thumbnail that isn't the author's own image is left out, and the link is posted without it.
  const fileId = picture?.ownerId === user.id && picture.type.startsWith('image/') ? picture.id : null
  return { ...PLAIN_ATTACHMENT, id, type: 'URL', title: title || new URL(url).host, description, url, fileId }
}

function readItem(author: Viewer, { id }: Sent): Attachment {
  const entry = realEntry(author.db, requireRight(author, id, 'read'))
  // The sent type only led here; the entry's own kind decides.
  if (!isOfKind(entry.objectType, 'LESSON', 'LEARNING_ACTIVITY')) throw denied()
  // Reading isn't enough: mayAttach wants the right to share, or the author's own item.
  if (!mayAttach(author, entry)) throw refusal(403, FEED_REFUSALS.notShareable)
  const type = entry.objectType === 'LESSON' ? 'LESSON' : 'LEARNINGACTIVITY'
  return { ...PLAIN_ATTACHMENT, id: entry.objectId, type, title: entry.name }
}

function readFile({ db, user }: Viewer, { id, title }: Sent, correlationId: string): Attachment {
  // The file must have been uploaded under this correlationId and belong to the author. An unknown
  // id and somebody else's file get the same refusal.
  const isUploaded = db.one(
    "SELECT 1 FROM base_file WHERE file_id = ? AND base_type = 'FILE_GROUP' AND base_id = ?",
    id,
    correlationId,
  )
  const file = findFile(db, id)
  if (!isUploaded || file?.ownerId !== user.id) throw denied()
  const type = kindOfFileName(file.name)
  // The kind comes from the file's name, so a name that counts as an image must also have an image
  // type on record.
  if (!type || (type === 'IMAGE' && !file.type.startsWith('image/'))) throw refusal(400, MESSAGE_KEYS.fileOfWrongType)
  if (file.size > LARGEST_ATTACHMENT) throw refusal(400, MESSAGE_KEYS.fileTooLarge)
  return { ...PLAIN_ATTACHMENT, id, type, title: title || file.name, fileId: id }
}
