import type { KeyboardEvent, MouseEvent } from 'react'
import type { Card } from '#lesson/model/Lesson.ts'
import type { DropTarget } from './dropRules.ts'

export type LBAAction = 'START' | 'STOP' | 'PAUSE' | 'RESUME'

/** How all rows look. The carousel keeps one record while none of it changes, so that only changed rows are drawn. */
export interface RowSettings {
  mode?: number | null
  cardAspectRatio?: string
  coverCardId?: string
  readOnly?: boolean
  cardPreviewOnly?: boolean
  showStudentTrack?: boolean
  enableDnD?: boolean
  enableContextMenu?: boolean
  enableAddToLesson?: boolean
  enableCardLabel?: boolean
  enableDraggingPreview?: boolean
  enableLBAOption?: boolean
  enableRemoveLink?: boolean
  activeLBASectionId?: string
  sessionActivityStatus?: string
  /** Tab comes to the selected card alone, from which the arrows lead on; then it goes through the row that they came to. */
  isOneStop?: boolean
}

/** What rows and their cards ask of the carousel. */
export interface CarouselHost {
  canCardDrag(card: Card): boolean
  canCardReceiveDrop(dragged: Card, target: DropTarget): boolean
  handleCardDidDrop(dragged: Card, target: DropTarget | undefined, details: object): void
  handleCardDidClick(card: Card): void
  /** The focus has come to the card, or to a button in its row. */
  handleRowDidEnter(card: Card): void
  handleCardKeyDown(card: Card, event: KeyboardEvent): void
  handleEmptyTrackDidClick(teacherCard: Card): void
  handleContextMenuDidClick(card: Card, event: MouseEvent<HTMLElement>): void
  handleContextMenuItemDidSelect(source: unknown, card: Card, action: 'REMOVE_ITEM' | 'RENAME'): void
  handleSegmentDidRename(card: Card, name: string): void
  handleAddToLessonDidClick(card: Card): void
  handleLBADidClick(card: Card, action: LBAAction): void
}
