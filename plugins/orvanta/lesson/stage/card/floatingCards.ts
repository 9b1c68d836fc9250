import type { MouseEvent, TouchEvent } from 'react'
import type { Size } from '#foundation/utils/geometry.ts'
import { getCardSize } from '../../model/cardSizes.ts'
import { findCardById } from '../../model/findCardById.ts'
import { getCardDisplaySize } from '../../model/getCardDisplaySize.ts'
import type { Card, Lesson } from '../../model/Lesson.ts'
import type { Box, Point } from '../geometry/Point.ts'
import { CARD_VIEW_MODE, type CardMode } from './modes.ts'

/** Where the teacher has put a card on a zoomed stage, and how large. */
export type FloatingState = Partial<Box>

export interface StageLayout {
  mode: CardMode
  stage: Size
  padding: number
  readOnly?: boolean
  toggleZoom?: boolean
}

/** The room that a card's renderer gets on the stage. */
export function cardRoom(card: Card, layout: StageLayout, chosen: FloatingState = {}): Size {
  const { mode, stage, padding, readOnly, toggleZoom } = layout
  const size = getCardSize(card)
  const fitInto = (room: Size) => getCardDisplaySize(room, size.width / size.height)
  if (mode === CARD_VIEW_MODE.STATIC || readOnly) return fitInto(stage)
  if (mode !== CARD_VIEW_MODE.PRESENTER) return stage
  const margin = padding + 10 + (toggleZoom ? Math.min(stage.width / 2 - 100, 200) : 0)
  const { width = stage.width - margin, height = stage.height - margin } = toggleZoom ? chosen : {}
  return fitInto({ width: Math.max(width, 0), height: Math.max(height, 0) })
}

/** A card lies where it was moved to, else where it was dropped, else in the middle. */
export function cardPlace(
  card: Card,
  size: Size,
  stage: Box,
  chosen: FloatingState = {},
): { left: number; top: number } {
  if (chosen.left !== undefined && chosen.top !== undefined) return { left: chosen.left, top: chosen.top }
  const dropped = (card.dropEvent as { dragOffset?: Point } | undefined)?.dragOffset
  if (dropped) return { left: dropped.x - stage.left, top: dropped.y - stage.top }
  return { left: (stage.width - size.width) / 2, top: (stage.height - size.height) / 2 }
}

/** The cards of a zoomed stage once others are given: those that are there stay, and the new ones come on top. */
export function withGivenCards(floating: readonly Card[], given: readonly Card[], before: readonly Card[]): Card[] {
  const find = (cards: readonly Card[], id: string) => cards.find((card) => card.id === id)
  const arrived = given.filter(({ id }) => !find(before, id))
  const staying = floating.filter(({ id }) => !find(arrived, id))
  return [...staying.map((card) => find(given, card.id) ?? card), ...arrived]
}

/** A card that is no longer given stays on a zoomed stage as the lesson has it now. */
export function asItIsNow(card: Card, given: readonly Card[], lesson?: Pick<Lesson, 'cards'>): Card | undefined {
  return given.includes(card) || !lesson ? card : findCardById(lesson, card.id)
}

export function clientPointOf(event: MouseEvent | TouchEvent): Point {
  const { clientX = 0, clientY = 0 } = ('changedTouches' in event ? event.changedTouches[0] : event) ?? {}
  return { x: clientX, y: clientY }
}
