import type { CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { Auditable, Component, NewComponent } from './Component.ts'

export type CardType = keyof typeof CARD_TYPE

/** An open lesson. What the controller has handed out is never changed: an edit copies lesson, card and component. */
export interface Lesson extends Auditable {
  id: string
  cards: Card[]
  name?: string
  description?: string
  notes?: string
  tags?: string
  type?: string
  assessment?: { id: string }
  coverCard?: Partial<Card> & { id: string }
  theme?: LessonTheme
  styles?: LessonStyles
  subject?: { id: string; name?: string; title?: string }
  language?: { id: string; name?: string }
  gradeLevels?: { id: string; name?: string }[]
  regions?: { id: string; name?: string }[]
  learningStandardItems?: { id: string; code?: string }[]
  authorId?: string
  userFullName?: string
  authorAndOwner?: boolean
  editAccess?: boolean
  collaborationAccess?: boolean
  openCollaboration?: boolean
  protectedObject?: boolean
  sharedOn?: number
  deleted?: boolean
  /** It was deleted while this user presents it, and stays for that alone. */
  isLastShowing?: boolean
  /** How many changes the school's server has stored. */
  revision?: number
  /** Made for one presentation, and in no folder of the drive. */
  temporary?: boolean
  /** The stored lesson of which a temporary one is a copy. */
  sourceLessonId?: string
  /** The class that has seen a temporary one last. */
  presentedTo?: string | null
  /** Names what stood on that copy before anybody wrote on it. */
  contentAtFirst?: string
  /** The teacher had added something to a temporary one before it was loaded. */
  isWrittenOn?: boolean
  /** The teacher has said that a temporary one isn't to be kept. */
  discarded?: boolean
  /** The folder for the first save. */
  driveDirectory?: unknown
  /** The card that a preview opens first. */
  cardNumber?: number
  serverDomain?: string
  /** What the desktop shell knows its own lessons by. */
  originalLessonId?: string
  lessonContainerFolder?: string
  [field: string]: unknown
}

export interface LessonStyles {
  cardAspectRatio?: string
  /** The screen's size, on a whiteboard. */
  width?: number
  height?: number
}

export interface LessonTheme {
  id: string
  name?: string
  /** The templates by name, or their JSON text. */
  content?: unknown
}

export interface Card extends Auditable {
  id: string
  styles: CardStyles
  components: Component[]
  type?: CardType
  /** The place in the lesson's cards; 0 for a student card. */
  ordinal?: number
  name?: string
  notes?: string | null
  visible?: boolean
  autoSend?: boolean
  active?: boolean
  isTeacherCard?: boolean
  segment?: { id?: string } | null
  /** A teacher card's student card: at most one. */
  tracks?: Card[]
  teacherCard?: { id: string } | null
  assessmentSection?: { id: string } | null
  /** The questions of its assessment section. */
  activityCount?: number
  annotationData?: string
  layoutName?: string
  layoutType?: string
  cardLabel?: string
  transientId?: string
  flattenedCardUrl?: string
  /** Changes whenever what the card shows has changed. Known to this page only. */
  lastModified?: number
  /** When this page added the poll card. */
  tempCreatedOn?: number
  /** The class session in which a poll card's first poll was asked; the empty text once that was deleted. */
  askedIn?: string
  [field: string]: unknown
}

export interface CardStyles {
  backgroundColor?: string
  /** In the style form: url(address). */
  backgroundImage?: string
  backgroundSize?: string
  width?: number
  height?: number
  /** What go-to-card actions call the card. */
  targetId?: string
  [style: string]: unknown
}

/** The declared fields of a record, without the room for undeclared ones. */
type Declared<Record> = { [Field in keyof Record as string extends Field ? never : Field]: Record[Field] }

/** A card before it is in a lesson, or as it is stored: anything may be missing. */
export type NewCard = Partial<Omit<Declared<Card>, 'components' | 'tracks'>> & {
  components?: NewComponent[]
  tracks?: NewCard[]
  [field: string]: unknown
}

export type NewLesson = Partial<Omit<Declared<Lesson>, 'cards'>> & { cards?: NewCard[]; [field: string]: unknown }
