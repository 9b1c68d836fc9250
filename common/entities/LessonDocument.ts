import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { refCodeService } from './refCodeService.ts'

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
  /** In the form for schools, the id by which groups and joined lines name it. */
  clonedSourceComponentId?: string | null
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
    actions?: unknown
    desktopLessonFolder?: string
    [member: string]: unknown
  } | null
  childComponents?: LessonComponent[] | null
  [member: string]: unknown
}

/** An open lesson calls a component's type by name, a stored one by id. */
const POLL_TYPES: unknown[] = [COMPONENT_TYPE.POLL, refCodeService.getComponentTypeId(COMPONENT_TYPE.POLL)]

/** Whether anything is on any of its cards but polls, which the school keeps with their answers. */
export function hasOwnContent({ cards = [] }: { cards?: readonly Pick<LessonCard, 'components'>[] }): boolean {
  return cards.some(({ components }) => components?.some(({ type }) => !POLL_TYPES.includes(type)))
}

/** Calls `change` with each record in a component's actions, at any depth. Sounds stand in several places there. */
export function forEachInActions(value: unknown, change: (record: Record<string, unknown>) => void): void {
  if (typeof value !== 'object' || !value) return
  change(value as Record<string, unknown>)
  for (const inner of Object.values(value)) forEachInActions(inner, change)
}

/** Every card with the students' versions of it. */
export function allCards({ cards = [] }: LessonDocument): LessonCard[] {
  return cards.flatMap((card) => [card, ...(card.tracks ?? [])])
}
