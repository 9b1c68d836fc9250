import { LARGEST_ATTACHMENT } from '../../../contract/feed.ts'
import { LARGEST_UPLOAD } from '../../../contract/paths.ts'
import type { User } from '../../auth/users.ts'

interface BaseType {
  /** The bytes that one file may have. */
  limit: number
  mostFiles: number
  /** The media types that it takes; any by default. */
  types?: RegExp
  /** Who may upload for it; whoever is signed in by default. */
  mayUse?: (user: User, baseId: string) => boolean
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
