/** What the shell reads and writes of a lesson. Everything else passes through untouched. */
export interface LessonDocument {
  id: string | null
  name?: string
  title?: string
  lessonContainerFolder?: string
  coverCard?: { id: string }
  sourceCoverCardId?: string | null
  cards?: LessonCard[]
  [member: string]: unknown
}

export interface LessonCard {
  id: string | null
  type?: string
  segment?: { id?: string | null } | null
  isTeacherCard?: boolean
  teacherCard?: { id: string | null } | null
  /** The students' versions of a teacher's card. */
  tracks?: LessonCard[]
  styles?: { backgroundImage?: string; [style: string]: unknown } | null
  components?: LessonComponent[]
  transientId?: string | null
  clonedSourceCardId?: string | null
  /** The address of a background that was set from a file. */
  _bgLocalPath?: string
  [member: string]: unknown
}

export interface LessonComponent {
  id?: string | null
  type?: string
  group?: unknown
  resource?: { id?: string | null; [member: string]: unknown } | null
  blob?: {
    url?: string
    thumbnail?: string
    resourceId?: string
    originalDownloadResourcePageURL?: string
    originalResourcePageThumbURL?: string
    content?: unknown
    _originalContent?: unknown
    [member: string]: unknown
  } | null
  childComponents?: LessonComponent[] | null
  [member: string]: unknown
}

/** Every card with the students' versions of it. */
export function allCards({ cards = [] }: LessonDocument): LessonCard[] {
  return cards.flatMap((card) => [card, ...(card.tracks ?? [])])
}
