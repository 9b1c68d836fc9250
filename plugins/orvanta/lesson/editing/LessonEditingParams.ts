import type { Component } from '../model/Component.ts'
import type { Card, Lesson, NewLesson } from '../model/Lesson.ts'
import type { EditData } from './EditEvent.ts'
import type { Transport } from './link/Link.ts'

export interface LessonEditingParams extends Partial<Transport> {
  /** Without one no session starts. With `editAccess` false, what is done to it stays on this page. */
  lesson?: NewLesson | null
  mode?: number | string
  driveDirectory?: unknown
  /** No server keeps the lesson. */
  isLocalApp?: boolean
  isWhiteboard?: boolean
  /** Follows the card that the same user chooses on another device. */
  isPresenter?: boolean
  /** A presenter beside the board: back from a break, it goes to the presented card and doesn't bring its own. */
  isRemote?: boolean
  onChange?(lesson: Lesson): unknown
  /** Opens a tool's panel, or with null closes the open one. Some panels get their card's id in place of the card. */
  onActiveToolChanged?(toolName: string | null, card?: Card | string, component?: Component): unknown
  /** The controller has gone to the card already. */
  onNavigate?(card: Card, request: EditData): unknown
  onPick?(component: Component): unknown
  /** Gets 1 for each change that leaves, and -1 when it is confirmed or refused. */
  onPendingSavesDidChange?(by: number): unknown
  /** Whether the latest words are too many to be saved. */
  onTextsRefused?(isTooLong: boolean): unknown
}
