import type { EditHandler } from '../../commands/sendEdit.ts'
import type { Component } from '../../model/Component.ts'
import type { Card } from '../../model/Lesson.ts'
import type { Point } from '../geometry/Point.ts'
import type { OpenPages } from '../ink/openPages.ts'
import type { CardMode } from './modes.ts'

/** What all views of a card are told alike. It stays the same from edit to edit, so that they needn't draw again. */
export interface ViewSettings {
  cardId: string
  mode: CardMode
  /** The card's size, in card pixels. */
  width: number
  height: number
  scaleFactor: number
  editable?: boolean
  textEditable?: boolean
  /** The content is live: media play, pages take input. */
  interactiveEnable?: boolean
  sneakPeekEnable?: boolean
  actionIndicatorEnable?: boolean
  /** Only there does what a view finds out by showing its component, such as a size, go into the lesson. */
  isOnStage?: boolean
  changeNotifyDelay?: number
  /** "marketplace" when the lesson is shown there. */
  context?: string
  /** Where the card's resources come from, if not from this school. */
  urlPrefix?: string
  onComponentEvent: EditHandler
  /** Which page each document shows, and how often one was turned. */
  pages?: OpenPages
  pageTurns?: number
  /** A document shows another page. */
  onPageDidTurn?(document: Component, page: number): void
}

export interface ViewProps extends ViewSettings {
  model: Component
  /** It alone is selected. */
  isSelected?: boolean
  /** Only for views that depend on other components. */
  cardModel?: Card
}

/** What every layer of a card is told. */
export interface LayerProps {
  model: Card
  /** In card pixels. */
  width: number
  height: number
  scaleFactor: number
  context?: string
  getRelativePoint(pointer: { clientX: number; clientY: number }): Point
}

/** A view that can put a picture of its present state into its component. */
export interface Photographable {
  requestScreenshot?(): Promise<unknown>
}
