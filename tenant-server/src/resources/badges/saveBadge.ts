/*
 * Checks the fields of a sent badge and saves it, as a new drive entry or over an existing one.
 * BADGE_FIELDS describes what a request may hold; saveBadge then settles the entry, stores the
 * picture as a file and writes the row that ties them together. The checks on picture and look
 * stand apart from saving, so saveBadge relies on values that have already passed them.
 */
import { z } from 'zod'
import { isShowableData } from '#foundation/richText/pictureData.ts'
import { LARGEST_PICTURE, MOST_POINTS } from '../../../contract/badges.ts'
import { loadedOn } from '../../http/fields.ts'
import type { Read } from '../../http/readFields.ts'
import { addEntry } from '../drive/core/addEntry.ts'
import { requireFolder } from '../drive/core/destination.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { nameFiles } from '../drive/core/files.ts'
import { PROPERTY_FIELDS, readProperties } from '../drive/core/properties.ts'
import { updateEntry } from '../drive/core/updateEntry.ts'
import { entryName } from '../drive/fields.ts'
import type { FileStore } from '../files/FileStore.ts'
import { BADGE, requireBadge, writeBadge } from './records.ts'

const PNG_ADDRESS = 'data:image/png;base64,'
/** The signature, and the name of the first chunk. */
const PNG_START = Buffer.from('89504e470d0a1a0a0000000d49484452', 'hex')

const anyId = z.string().max(100).optional()

export const BADGE_FIELDS = {
  ...PROPERTY_FIELDS,
  /** Empty for a new badge. */
  id: anyId,
  lastUpdatedOn: loadedOn,
  parentCategoryObjectId: anyId,
  name: entryName,
  points: z.number().int().min(-MOST_POINTS).max(MOST_POINTS).default(0),
  badgeMetadata: z.string().max(2000).refine(isJsonRecord),
  badgeImageData: z.string().refine(isSmallPng),
}

export function saveBadge(actor: Actor, files: FileStore, sent: Read<typeof BADGE_FIELDS>): Entry {
  const { db, user } = actor
  // A thumbnail that came with the properties is dropped; badgeKind.summarize takes it from the
  // badge's own file.
  const described = { name: sent.name, properties: { ...readProperties(sent), thumbnailResource: undefined } }
  return db.together(() => {
    // Both branches settle the rights before a file is added: 'edit' on the existing badge, or the
    // folder through requireFolder.
    const entry = sent.id
      ? updateEntry(actor, requireBadge(actor, sent.id, 'edit'), { ...described, lastUpdatedOn: sent.lastUpdatedOn })
      : addEntry(actor, {
          ...described,
          objectType: BADGE,
          objectId: actor.newId(),
          folderId: requireFolder(actor, sent.parentCategoryObjectId).id,
        })
    // A new file each time: awards keep the earlier one.
    const file = files.add(bytesOf(sent.badgeImageData), { type: 'image/png', name: 'badge.png', ownerId: user.id })
    writeBadge(db, entry.objectId, { points: sent.points, metadata: sent.badgeMetadata, fileId: file.id })
    nameFiles(actor, entry, [file.id])
    return entry
  })
}

const bytesOf = (address: string) => Buffer.from(address.slice(PNG_ADDRESS.length), 'base64')

function isSmallPng(address: string): boolean {
  const bytes = bytesOf(address)
  // The prefix is only a claim, so the first 16 bytes must also be those of a PNG. An SVG under
  // this prefix fails here.
  const isPng = address.startsWith(PNG_ADDRESS) && bytes.indexOf(PNG_START) === 0
  // The limit counts decoded bytes: 280,000 base64 characters make 210,000. A small PNG that
  // claims 60,000 pixels a side gets past it, and isShowableData has to refuse that one.
  return isPng && bytes.length <= LARGEST_PICTURE && isShowableData(address)
}

function isJsonRecord(text: string): boolean {
  try {
    // A list gives Array, a number gives Number, and null stops at the ?. with undefined; a text
    // like {"a":1} gives Object and passes.
    return JSON.parse(text)?.constructor === Object
  } catch {
    return false
  }
}
