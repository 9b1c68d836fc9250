import type { Size } from '#foundation/utils/geometry.ts'
import { getCardSize } from '../../model/cardSizes.ts'
import type { Card } from '../../model/Lesson.ts'
import { boxAround } from './Point.ts'
import { transformOf } from './ShapePaths.ts'

interface Corner {
  left: number
  top: number
}

const GAP = 10
/** What takes such a share of the card is what others are put on. */
const GROUND = 0.7

/** The wished place if nothing is there, else the next one below what is there, else further right. None on a full card. */
export function findFreePlace(
  card: Pick<Card, 'components' | 'styles'>,
  { width, height }: Size,
  wished: Corner,
): Corner | undefined {
  const room = getCardSize(card)
  const taken = card.components
    .map((component) => boxAround(transformOf(component).corners))
    .filter((box) => box.width * box.height < GROUND * room.width * room.height)
    .map((box) => ({ ...box, right: box.left + box.width, bottom: box.top + box.height }))
  const isFree = ({ left, top }: Corner) =>
    taken.every((box) => left >= box.right || left + width <= box.left || top >= box.bottom || top + height <= box.top)
  const from = (start: number, edges: number[], end: number) =>
    [start, ...edges.map((edge) => edge + GAP).sort((a, b) => a - b)].filter((at) => at >= start && at <= end)

  const tops = from(
    wished.top,
    taken.map(({ bottom }) => bottom),
    room.height - height,
  )
  const lefts = from(
    wished.left,
    taken.map(({ right }) => right),
    room.width - width,
  )
  for (const left of lefts) for (const top of tops) if (isFree({ left, top })) return { left, top }
  return undefined
}
