import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { hasExclusiveContent } from '../../model/cardKinds.ts'
import type { Card } from '../../model/Lesson.ts'
import { transformOf } from '../geometry/ShapePaths.ts'

/** A card's shape is of no use to who plays a game, or reads a document on which nothing is written. */
export function isShapeless(card: Card): boolean {
  const [only, ...others] = card.components
  const isDocument = only?.type === COMPONENT_TYPE.DOCUMENT && others.length === 0 && transformOf(only).rangle === 0
  return isDocument || hasExclusiveContent(card)
}

/**
 * The card in the shape of the place where it is used, as a wide one leaves most of an upright phone empty. It then counts in the
 * screen's pixels, so that its buttons are as large as others.
 */
export function fillRoom(card: Card, { width, height }: Size): Card {
  if (!isShapeless(card) || !(width > 0 && height > 0)) return card
  const components = card.components.map((component) => ({
    ...component,
    styles: { ...component.styles, left: 0, top: 0, width, height },
  }))
  return { ...card, styles: { ...card.styles, width, height }, components }
}
