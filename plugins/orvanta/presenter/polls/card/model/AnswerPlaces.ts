import type { Point } from '#lesson/model/Component.ts'
import type { Anchor } from './BubbleRecord.ts'
import { listGridPositions, slotSizeOf } from './grid.ts'
import { boxOf, isInSight } from './spreadBubbles.ts'

/** More than a board shows. */
const AHEAD = 150

/** The places for a poll's answers in their order, of which some in sight can be left to those who will take them later. */
export class AnswerPlaces {
  private readonly places: Iterator<Point, never>
  private readonly ahead: Point[]
  private readonly inSight: ReadonlySet<Point>

  constructor(typeId: string | undefined, anchor: Anchor) {
    this.places = listGridPositions(typeId, anchor)
    this.ahead = Array.from({ length: AHEAD }, () => this.places.next().value)
    const size = slotSizeOf(typeId)
    this.inSight = new Set(this.ahead.filter((place) => isInSight(boxOf(place, size), anchor)))
  }

  /** The next one, but none of the last so many in sight. */
  take(left = 0): Point {
    const isLeft = new Set(left > 0 ? this.ahead.filter((place) => this.inSight.has(place)).slice(-left) : [])
    const index = this.ahead.findIndex((place) => !isLeft.has(place))
    this.ahead.push(this.places.next().value)
    return this.ahead.splice(index, 1)[0]!
  }
}
