/*
 * Copies an attachment into the caller's drive in one of three ways: a link becomes a new URL
 * entry, an attachment without a file is copied as a drive entry, and a file gets a new record
 * with its own entry.
 */
import type { Call } from '../../http/resource.ts'
import { denied } from '../classes/rights.ts'
import { formatOf } from '../conversions/formats.ts'
import { countPages } from '../conversions/openPages.ts'
import { copyEntries } from '../drive/copyEntries.ts'
import { addEntry } from '../drive/core/addEntry.ts'
import { addFileEntry } from '../drive/core/addFileEntry.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { copyFile } from '../files/records.ts'
import { findAttachments, type Post } from './records.ts'

/** Copies an attachment of a post that the user reads into the top folder of their drive. */
export async function addToResources(call: Call & Actor, post: Post, attachmentId: string): Promise<Entry> {
  const { db } = call
  const attachment = findAttachments(db, post).find(({ id }) => id === attachmentId)
  // The search covers this post's attachments alone, so an id from elsewhere is refused.
  if (!attachment) throw denied()
  const { id, type, title: name, description, url, fileId } = attachment
  if (type === 'URL') return addEntry(call, { objectType: 'URL', name, properties: { url, description } })
  if (!fileId) return (await copyEntries(call, [id]))[0]!
  const { file, entry } = db.together(() => {
    const file = copyFile(db, fileId, { id: call.newId(), ownerId: null })
    return { file, entry: addFileEntry(call, file, { name }) }
  })
  // Stands outside the block above because it has to be awaited, while that callback is
  // synchronous.
  if (formatOf(file)) await countPages(call, file)
  return entry
}
