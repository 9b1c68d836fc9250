import type { SentFromBoard } from '#tenant-server/contract/lessons.ts'
import type { Changes } from '../applyChanges.ts'
import type { ComponentStyles, NewComponent } from '../Component.ts'
import type { LessonTheme, NewCard } from '../Lesson.ts'
import type { OrdinalChange } from '../operations/placeCards.ts'

interface Restyled {
  id: string
  styles: Changes
}

interface Rewritten {
  id: string
  blob: Changes
}

/** The data of the messages that change a lesson, by their type on the wire. There each also has `lessonId`. */
export interface EditData {
  lessonCardsSort: { order: readonly OrdinalChange[] }
  lessonThemeUpdate: {
    /** None for the plain cards that a lesson begins with. */
    themeId?: string
    theme?: LessonTheme
    cardChanges?: readonly Restyled[]
    componentStyleChanges?: readonly Restyled[]
    componentBlobChanges?: readonly Rewritten[]
  }
  lessonMetaUpdate: {
    properties: Record<string, unknown>
    /** The description and the notes that their writer had seen. */
    old?: Record<string, unknown>
  }
  lessonShareUpdate: { openCollaboration: boolean }
  lessonAspectRatioUpdate: { styles: { cardAspectRatio: string } }
  lessonCoverCardUpdate: { id?: string }
  cardCreate: { id?: string; card: NewCard; afterId?: string }
  /** The page chooses the copy's id, to know it even when the answer was lost. */
  cardClone: { id: string; cloneId?: string }
  cardRemove: { id: string }
  cardUpdate: { id: string; properties: Changes }
  cardComponentsSort: { id: string; order: readonly { id: string; ordinal?: number }[] }
  cardStylesUpdate: Restyled
  cardNoteUpdate: {
    id: string
    notes: string
    /** The notes that its writer had seen, as a component's text names them. */
    old?: string
  }
  cardClearAnnotations: { cardId: string; components: readonly string[] }
  cardAddAnnotations: { cardId: string; components: readonly NewComponent[]; index?: number }
  studentCardMove: { cardId: string; from?: string; to: string }
  swapTeacherToStudent: { cardId: string; to: string }
  swapStudentToTeacher: { cardId: string; from?: string; to: string; order?: readonly OrdinalChange[] }
  componentCreate: { cardId: string; component: NewComponent; index?: number }
  componentBatchCreate: { cardId?: string; componentId?: string; components: readonly NewComponent[] }
  componentRemove: { id: string }
  componentBatchRemove: { components?: readonly (string | { id: string })[]; componentIds?: readonly string[] }
  componentStylesUpdate: Restyled
  componentBatchStylesUpdate: { componentStyles: readonly Restyled[] }
  componentUpdate: Rewritten
  componentBatchUpdate: { components: readonly Rewritten[] }
  componentGroupCreate: {
    cardId: string
    id: string
    components: readonly string[]
    styles?: ComponentStyles
    component?: NewComponent
  }
  componentGroupRemove: { id: string }
}

/** The data of the messages that tell who is where. They are never stored. */
export interface PresenceData {
  cardSelect: {
    id: string
    sync?: boolean
    replaceSelection?: boolean
    selected?: boolean
    userToken?: string
    /** The page has gone where its user's other device is, and nobody goes after it. */
    isFollowing?: boolean
  }
  componentSelect: { cardId?: string; components: readonly string[]; selected: boolean }
  cardNoteSelect: { id: string; selected: boolean }
  cardBackgroundSelect: { id: string; selected: boolean }
  lessonThemeSelect: { selected: boolean }
  lessonMetaSelect: { selected: boolean }
  lessonCardSetupSelect: { selected: boolean }
}

export type EditType = keyof EditData
export type PresenceType = keyof PresenceData

interface Beside extends Partial<SentFromBoard> {
  /** The copy that a `cardClone` has made, in the school's answer and on the page that asks for it. */
  clonedCard?: NewCard
  /** In the answer to a removal: some of it stays, as others have written on it since. */
  isSpared?: boolean
}

export type LessonMessage = { [Type in EditType]: { type: Type; data: EditData[Type] } & Beside }[EditType]
export type PresenceMessage = { [Type in PresenceType]: { type: Type; data: PresenceData[Type] } }[PresenceType]

export const LESSON_SERVER = 'lesson.server'

export const LESSON_MESSAGE_TYPE = Object.freeze({
  LESSON_JOIN: 'lessonJoin',
  LESSON_LEAVE: 'lessonLeave',
  LESSON_THEME_SELECT: 'lessonThemeSelect',
  LESSON_META_SELECT: 'lessonMetaSelect',
  LESSON_CARDS_SORT: 'lessonCardsSort',
  LESSON_THEME_UPDATE: 'lessonThemeUpdate',
  LESSON_META_UPDATE: 'lessonMetaUpdate',
  LESSON_SHARE_UPDATE: 'lessonShareUpdate',
  LESSON_ASPECT_RATIO_UPDATE: 'lessonAspectRatioUpdate',
  LESSON_COVER_CARD_UPDATE: 'lessonCoverCardUpdate',
  LESSON_CARD_SETUP_SELECT: 'lessonCardSetupSelect',
  CARD_SELECT: 'cardSelect',
  CARD_CREATE: 'cardCreate',
  CARD_CLONE: 'cardClone',
  CARD_REMOVE: 'cardRemove',
  CARD_UPDATE: 'cardUpdate',
  CARD_COMPONENTS_SORT: 'cardComponentsSort',
  CARD_STYLES_UPDATE: 'cardStylesUpdate',
  CARD_NOTE_UPDATE: 'cardNoteUpdate',
  CARD_NOTE_SELECT: 'cardNoteSelect',
  CARD_BACKGROUND_SELECT: 'cardBackgroundSelect',
  CARD_CLEAR_ANNOTATIONS: 'cardClearAnnotations',
  CARD_ADD_ANNOTATIONS: 'cardAddAnnotations',
  STUDENT_CARD_MOVE: 'studentCardMove',
  SWAP_TEACHER_TO_STUDENT: 'swapTeacherToStudent',
  SWAP_STUDENT_TO_TEACHER: 'swapStudentToTeacher',
  COMPONENT_CREATE: 'componentCreate',
  COMPONENT_BATCH_CREATE: 'componentBatchCreate',
  COMPONENT_REMOVE: 'componentRemove',
  COMPONENT_BATCH_REMOVE: 'componentBatchRemove',
  COMPONENT_STYLES_UPDATE: 'componentStylesUpdate',
  COMPONENT_BATCH_STYLES_UPDATE: 'componentBatchStylesUpdate',
  COMPONENT_UPDATE: 'componentUpdate',
  COMPONENT_BATCH_UPDATE: 'componentBatchUpdate',
  COMPONENT_SELECT: 'componentSelect',
  COMPONENT_GROUP_CREATE: 'componentGroupCreate',
  COMPONENT_GROUP_REMOVE: 'componentGroupRemove',
} as const)

export function isPresenceType(type: string | undefined): type is PresenceType {
  return type?.endsWith('Select') ?? false
}
