import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { LocaleStore } from '#foundation/locale/LocaleStore.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import type { NewComponent } from '#lesson/model/Component.ts'
import { getCardSize } from '#lesson/model/cardSizes.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { findFreePlace } from '#lesson/stage/geometry/findFreePlace.ts'

const BOX = { width: 460, height: 60 }
const MARGIN = 50

/**
 * An empty text box where a page begins or below what the card has, which opens for typing. Where there is no room it
 * lies on a picture rather than on a text, and on a card full of texts it only avoids their corners.
 */
export function newTextBox(card: Card): NewComponent {
  const box = boxOn(card)
  const left = LocaleStore.isRTL() ? getCardSize(card).width - box.width - MARGIN : MARGIN
  const texts = card.components.filter(({ type }) => type === COMPONENT_TYPE.TEXT)
  const place =
    findFreePlace(card, box, { top: MARGIN, left }) ??
    findFreePlace({ ...card, components: texts }, box, { top: MARGIN, left }) ??
    findNextPosition(card, MARGIN, left, 0.1, 0.5)
  const styles = { ...place, ...box }
  return { type: COMPONENT_TYPE.TEXT, blob: { content: '' }, styles, _focusOnCreate: true }
}

/** A card that fills an upright phone is narrower than the usual box. */
function boxOn(card: Card): Size {
  return { ...BOX, width: Math.min(BOX.width, getCardSize(card).width - 2 * MARGIN) }
}

/**
 * Steps down and to the right until no text stands exactly there. At an edge it starts again at a share of the card,
 * `down` of its height and `across` of its free width, which get smaller each time until they are used up.
 */
export function findNextPosition(
  card: Card,
  top: number,
  left: number,
  down: number,
  across: number,
): { top: number; left: number } {
  const isTaken = card.components.some(
    ({ type, styles }) => type === COMPONENT_TYPE.TEXT && styles.top === top && styles.left === left,
  )
  if (!isTaken) return { top, left }

  const { width, height } = getCardSize(card)
  const box = boxOn(card)
  const [isLow, isFar] = [top + 60 + box.height > height, left + 20 + box.width > width]
  const nextTop = isLow ? Math.round(height * down) : top + 60
  const nextLeft = isFar ? Math.round((width - box.width) * across) : left + 20
  const [nextDown, nextAcross] = [isLow ? down - 0.05 : down, isFar ? across - 0.1 : across]
  if (nextDown <= 0 && nextAcross <= 0) return { top, left }
  return findNextPosition(card, nextDown > 0 ? nextTop : top, nextAcross > 0 ? nextLeft : left, nextDown, nextAcross)
}
