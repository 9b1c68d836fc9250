import type { Component, NewComponent, Point } from '../model/Component.ts'
import type { Card, CardStyles, CardType, NewCard } from '../model/Lesson.ts'
import type { PropertyChange } from '../model/PropertyChange.ts'

/** What a view raises for every edit. Views never change the lesson themselves. */
export interface EditEvent {
  /** A value of `CARD_EVENT`, `COMPONENT_EVENT` or `LESSON_EVENT`. */
  type: string
  data?: EditData
  /** The view that raised it. */
  src?: unknown
  /** The change is made without a call of `onChange`. */
  ignoreChangeNotification?: boolean
  /** The teacher didn't ask for it (a measured size): it is stored, but is no step to undo. */
  skipHistory?: boolean
  /**
   * A hand on the card or an action of the lesson's own has done it, as happens before a class. `false` for what stays
   * even there; without it the type decides.
   */
  isPlayed?: boolean
  /** The id of the component whose text was typed: what is typed there without a pause is one step to undo. */
  typedInto?: string
  /** The id of the component that has grown with its text: its size goes back together with what was typed. */
  grownText?: string
  /** Of `OPEN_COLLAB_CHANGED`. */
  openCollaboration?: boolean
}

export interface Named {
  id: string
}

export interface LayerOrder {
  id: string
  ordinal?: number
}

/** One component's share of a batch update. */
export interface ChangeEntry {
  component?: Named
  componentId?: string
  changes: ComponentChanges
}

export interface ComponentChanges {
  blob?: readonly PropertyChange[]
  /** Bare, or as the only element of a list. */
  styles?: readonly PropertyChange[] | readonly (readonly PropertyChange[])[]
}

/** Each type of event reads a few of these. */
export interface EditData {
  lessonId?: string
  cardId?: string
  card?: Card | NewCard
  component?: NewComponent | Named | readonly (NewComponent | Named)[]
  components?: readonly (NewComponent | Named | ChangeEntry | string)[]
  /** Of a component; for `LESSON_PROPERTIES_CHANGED` the lesson's new properties. */
  changes?: ComponentChanges | Record<string, unknown>
  annotations?: readonly Component[]
  order?: readonly LayerOrder[]
  oldOrder?: readonly LayerOrder[]

  cardType?: CardType
  index?: number
  parentId?: string
  templateName?: string
  properties?: Record<string, unknown>
  styles?: CardStyles
  oldStyles?: CardStyles
  notes?: string
  /** What the notes were made from. */
  seenNotes?: string
  /** Of the changed properties of the lesson, as they were when their change was begun. */
  seenProperties?: Record<string, unknown>
  from?: string
  to?: string
  width?: number
  height?: number

  sync?: boolean
  replaceSelection?: boolean
  isUnchosen?: boolean
  userToken?: string
  /** Of `NAVIGATE`: a value of `CARD_NAVIGATION`. The desktop shell sends `cardID` instead. */
  type?: string
  cardID?: string
  isRedo?: boolean

  pollId?: string
  /** What strips of cards call the poll's card. */
  pollName?: string
  position?: Point
  /** The poll stands on no other poll's card. */
  hasOwnCard?: boolean
  item?: object
  copyAssessment?: boolean
  toolName?: string
  toolCard?: Card | NewCard
  themeId?: string | CustomTheme
  cardAspectRatio?: string
  [field: string]: unknown
}

/** The teacher's own background on every template of a blank theme. */
export interface CustomTheme {
  blankThemeId?: string
  backgroundImage?: string
  backgroundColor?: string
}

/** Tells the stage what the last change did to a card. */
export interface CardUpdateMessage {
  type: string
  cardId?: string
  componentId?: string
  component?: NewComponent | Named
  components?: readonly unknown[]
  card?: Card
  remote?: boolean
  [field: string]: unknown
}
