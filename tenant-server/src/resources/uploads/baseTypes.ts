import { LARGEST_ATTACHMENT } from '../../../contract/feed.ts'
import { LARGEST_UPLOAD } from '../../../contract/paths.ts'
import type { User } from '../../auth/users.ts'
import type { FileReader } from '../files/grounds.ts'
import type { StoredFile } from '../files/records.ts'

/** What files are uploaded for. */
export interface Base {
  type: string
  id: string
  ownerId: string
}

interface BaseType {
  /** The bytes that one file may have. */
  limit: number
  mostFiles: number
  /** The media types that it takes; any by default. */
  types?: RegExp
  /** Who may upload for it; whoever is signed in by default. */
  mayUse?: (user: User, baseId: string) => boolean
  /** Who reads its files beside its owner. */
  mayRead?: (reader: FileReader, base: Base) => boolean
}

const MEGABYTE = 1024 * 1024

/** A type without a row is refused. */
export const BASE_TYPES: Readonly<Record<string, BaseType>> = {
  // A post takes fewer, but its author may remove some and choose others. Only those that are posted open to others.
  FILE_GROUP: { limit: LARGEST_ATTACHMENT, mostFiles: 100 },
  // Others see it once a profile names it.
  PUBLISHER_BANNER: { limit: LARGEST_UPLOAD, mostFiles: 1, types: /^image\//, mayUse: (user) => user.userIsPublisher },
  USER: { limit: 10 * MEGABYTE, mostFiles: 100, types: /^image\// },
}

/** The ground on which others read a file that was uploaded for a base. */
export function mayReadBaseFile(reader: FileReader, file: StoredFile): boolean {
  const base = reader.db.one<Base>(
    `SELECT type, id, owner_id AS ownerId FROM base_file JOIN file_base ON id = base_id AND type = base_type
     WHERE file_id = ?`,
    file.id,
  )
  return Boolean(base && BASE_TYPES[base.type]?.mayRead?.(reader, base))
}
