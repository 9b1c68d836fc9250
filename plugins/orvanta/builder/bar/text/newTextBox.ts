import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { LocaleStore } from '#foundation/locale/LocaleStore.ts'
import type { NewComponent } from '#lesson/model/Component.ts'
import { getCardSize } from '#lesson/model/cardSizes.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { findFreePlace } from '#lesson/stage/geometry/findFreePlace.ts'

const BOX = { width: 460, height: 60 }

/**
 * An empty text box where a page begins or below what the card has, which opens for typing. Where there is no room it
 * lies on a picture rather than on a text, and on a card full of texts it only avoids their corners.
 */
export function newTextBox(card: Card): NewComponent {
  const left = LocaleStore.isRTL() ? getCardSize(card).width - BOX.width - 50 : 50
  const texts = card.components.filter(({ type }) => type === COMPONENT_TYPE.TEXT)
  const place =
    findFreePlace(card, BOX, { top: 50, left }) ??
    findFreePlace({ ...card, components: texts }, BOX, { top: 50, left }) ??
    findNextPosition(card, 50, left, 0.1, 0.5)
  const styles = { ...place, ...BOX }
  return { type: COMPONENT_TYPE.TEXT, blob: { content: '' }, styles, _focusOnCreate: true }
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
  const [isLow, isFar] = [top + 60 + BOX.height > height, left + 20 + BOX.width > width]
  const nextTop = isLow ? Math.round(height * down) : top + 60
  const nextLeft = isFar ? Math.round((width - BOX.width) * across) : left + 20
  const [nextDown, nextAcross] = [isLow ? down - 0.05 : down, isFar ? across - 0.1 : across]
  if (nextDown <= 0 && nextAcross <= 0) return { top, left }
  return findNextPosition(card, nextDown > 0 ? nextTop : top, nextAcross > 0 ? nextLeft : left, nextDown, nextAcross)
}
