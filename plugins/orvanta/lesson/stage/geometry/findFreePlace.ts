import type { Size } from '#foundation/utils/geometry.ts'
import { getCardSize } from '../../model/cardSizes.ts'
import type { Card } from '../../model/Lesson.ts'
import { boxAround } from './Point.ts'
import { transformOf } from './ShapePaths.ts'

type Holder = Pick<Card, 'components' | 'styles'>

interface Corner {
  left: number
  top: number
}

const GAP = 10
/** What takes such a share of the card is what others are put on. */
const GROUND = 0.7
/** Of its size, for what may shrink. */
const SHARES = [1, 0.9, 0.8, 0.7, 0.6, 0.5, 0.4, 0.3]

/**
 * The wished place if nothing is there, else the next one below what is there, else further right, else the first one from the
 * card's corner. None on a full card.
 */
export function findFreePlace(card: Holder, size: Size, wished: Corner): Corner | undefined {
  return placeFinder(card)(size, wished)
}

/** A place near the card's middle for as much of the size as there is room for. None on a full card. */
export function findRoom(card: Holder, { width, height }: Size): (Corner & Size) | undefined {
  const room = getCardSize(card)
  const find = placeFinder(card)
  for (const share of SHARES) {
    const size = { width: width * share, height: height * share }
    const middle = { left: (room.width - size.width) / 2, top: (room.height - size.height) / 2 }
    const place = find(size, middle)
    if (place) return { ...place, ...size }
  }
  return undefined
}

/** For what would fill an empty card: it takes the room that the others leave, and covers them only on a full one. */
export function fillCard(card: Holder): Corner & Size {
  const size = getCardSize(card)
  return findRoom(card, size) ?? { left: 0, top: 0, ...size }
}

function placeFinder(card: Holder): (size: Size, wished: Corner) => Corner | undefined {
  const room = getCardSize(card)
  const taken = card.components
    .map((component) => boxAround(transformOf(component).corners))
    .filter((box) => box.width * box.height < GROUND * room.width * room.height)
    .map((box) => ({ ...box, right: box.left + box.width, bottom: box.top + box.height }))
    .sort((one, other) => one.top - other.top)
  // In steps, as a card may hold hundreds of strokes.
  const stepsAfter = (edges: number[]) =>
    [...new Set(edges.map((edge) => GAP * Math.ceil(1 + edge / GAP)))].sort((a, b) => a - b)
  const tops = stepsAfter(taken.map(({ bottom }) => bottom))
  const lefts = stepsAfter(taken.map(({ right }) => right))
  const from = (start: number, steps: number[], end: number) =>
    [start, ...steps].filter((at) => at >= start && at <= end)

  return ({ width, height }, wished) => {
    /** Each box is looked at once on the way down: a card may hold thousands. */
    const findTop = (left: number, places: number[]): number | undefined => {
      let met = 0
      let reach = -Infinity
      for (const top of places) {
        for (; top >= reach && met < taken.length && taken[met]!.top < top + height; met++) {
          const box = taken[met]!
          if (left < box.right && left + width > box.left && box.bottom > reach) reach = box.bottom
        }
        if (top >= reach) return top
      }
      return undefined
    }
    for (const start of [wished, { left: GAP, top: GAP }]) {
      const places = from(start.top, tops, room.height - height)
      for (const left of from(start.left, lefts, room.width - width)) {
        const top = findTop(left, places)
        if (top !== undefined) return { left, top }
      }
    }
    return undefined
  }
}
