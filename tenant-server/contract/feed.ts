import { objectTypesOf } from '#drive/services/componentTypes.ts'
import { ResourceConstants } from '#drive/services/ResourceConstants.ts'
import { namesOf } from '#foundation/constants/namesOf.ts'

/** Sizes are in kilobytes. */
export const ATTACHMENT_FILE_DATA = { MAX_UPLOAD_COUNT: 10, MAX_UPLOAD_SIZE: 25_000, KILOBYTE: 1000 } as const

export const LARGEST_ATTACHMENT = ATTACHMENT_FILE_DATA.MAX_UPLOAD_SIZE * ATTACHMENT_FILE_DATA.KILOBYTE

/** Of all files that a mail to parents carries. Mail servers take 25 MB at most, and a mail makes files a third larger. */
export const MOST_MAILED_BYTES = 15_000_000

/** The characters of a post or of a comment on it, with their markup. */
export const LONGEST_POST = 10_000

/** The characters of a comment on an item of the drive. */
export const LONGEST_ITEM_COMMENT = 1000

export const ATTACHMENT_KINDS = namesOf(
  'ASSESSMENT',
  'ASSESSMENT_TRACKER',
  'ASSIGNMENT',
  'ASSIGNMENT_TRACKER',
  'AUDIO',
  'FILE',
  'FLIPCHART',
  'IMAGE',
  'LEARNINGACTIVITY',
  'LESSON',
  'LOADING',
  'PDF',
  'POLL_CARD',
  'POWERPOINT',
  'SPREADSHEET',
  'UNKNOWN',
  'URL',
  'VIDEO',
  'WORD',
)

export type AttachmentKind = keyof typeof ATTACHMENT_KINDS

/** The files that a post takes, by their object types. The first kind that holds a type names it. */
const FILE_KINDS: [AttachmentKind, string[]][] = [
  ['IMAGE', objectTypesOf('IMAGE')],
  ['AUDIO', objectTypesOf('AUDIO')],
  ['VIDEO', objectTypesOf('VIDEO')],
  ['PDF', objectTypesOf('PDF')],
  ['FLIPCHART', objectTypesOf('FLIPCHART')],
  ['SPREADSHEET', objectTypesOf('EXCEL')],
  ['POWERPOINT', objectTypesOf('POWERPOINT')],
  ['WORD', objectTypesOf('WORD')],
  ['FILE', objectTypesOf('DOCUMENT')],
]

export const ATTACHABLE_FILE_TYPES = FILE_KINDS.flatMap(([, types]) => types)

/** None for a file that no post takes. */
export function kindOfFileType(objectType: string): AttachmentKind | undefined {
  return FILE_KINDS.find(([, types]) => types.includes(objectType))?.[0]
}

export function kindOfFileName(name: string): AttachmentKind | undefined {
  return kindOfFileType(ResourceConstants.fileToObjectType(name))
}

export type MemberType = 'SECTION' | 'GROUP' | 'STUDENT' | 'PARENT' | 'STAFF'

export type Verb = 'post' | 'deliver' | 'assign'

export const FEED_REFUSALS = {
  empty: 'error.feed.post.empty',
  notShareable: 'error.feed.attachment.not.shareable',
  noMail: 'error.feed.no.mail',
  nothingForParent: 'error.feed.parent.needs.text',
  tooLargeForParent: 'error.feed.parent.files.too.large',
} as const

/** A comment on an item of the drive, or the words of one in a class's feed. */
export interface SocialComment {
  id: string
  /** Plain text. */
  content: string
  createdOn: number
  authorId: string
  authorFirstName: string
  authorLastName: string
  /** For teachers, of an author who shares the name with another. */
  authorNamesakeLogin?: string | null
  authorName?: string
  /** Only of a comment in a feed. */
  authorAvatarPath?: string
  deletable?: boolean
}
