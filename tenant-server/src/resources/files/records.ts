import { createHash } from 'node:crypto'
import { ResourceConstants } from '#drive/services/ResourceConstants.ts'
import type { Store } from '../../store/Store.ts'
import { withFlags } from '../../store/withFlags.ts'

/** Bytes on disk, and what they are. */
export interface Content {
  hash: string
  /** The media type, such as "image/png". */
  type: string
}

/** The hash of an empty file, which is always there: what is still to come begins with it. */
export const NO_BYTES = createHash('sha256').digest('hex')

export interface StoredFile extends Content {
  id: string
  size: number
  name: string
  ownerId: string | null
  isPublic: boolean
  createdAt: number
}

export function findFile(db: Store, id: string): StoredFile | undefined {
  const row = db.one<object>(
    `SELECT id, hash, type, size, name, owner_id AS ownerId, is_public AS isPublic, created_at AS createdAt
     FROM resource_file WHERE id = ?`,
    id,
  )
  return row && withFlags<StoredFile>(row, 'isPublic')
}

export function insertFile(db: Store, given: StoredFile): StoredFile {
  const file = { ...given, name: nameWithEnding(given) }
  db.save(
    `INSERT INTO resource_file (id, hash, type, size, name, owner_id, is_public, created_at)
     VALUES (@id, @hash, @type, @size, @name, @ownerId, @isPublic, @createdAt)`,
    file,
  )
  return file
}

/** Posts, mails and other programs go by the ending, which a picture from the web or the clipboard may lack. */
function nameWithEnding({ name, type }: Pick<StoredFile, 'name' | 'type'>): string {
  const isKnown = (one: string) => ResourceConstants.fileToObjectType(one) !== 'UNKNOWN'
  const named = `${name}.${/^image\/(\w+)/.exec(type)?.[1]}`
  return !isKnown(name) && isKnown(named) ? named : name
}

/** A file of its own with the same bytes. The caller has asked whether the original may be read. */
export function copyFile(
  db: Store,
  id: string,
  copy: Pick<StoredFile, 'id' | 'ownerId'> & { createdAt?: number },
): StoredFile {
  const original = findFile(db, id)
  if (!original) throw new Error(`There is no file ${id} to copy`)
  return insertFile(db, { ...original, ...copy, isPublic: false })
}

/** What was made from these bytes: their "THUMBNAIL", their "CONVERTED" form, or another kind. */
export function findVariant(db: Store, source: Content, kind: string): Content | undefined {
  return db.one<Content>('SELECT hash, type FROM file_variant WHERE source_hash = ? AND kind = ?', source.hash, kind)
}
