import { isLow } from '#common/shell/stripSizes.ts'
import type { Point, Rect } from '#host/types.ts'
import { movedOnto } from '#host/windowRules.ts'
import { clearPlace, coveredBy, type Taken } from './clearPlace.ts'

export interface Scene extends Taken {
  /** The window in front, and the page that it shows. */
  front?: string
  address?: string
}

interface Place extends Point {
  /** How much the strip can't help covering there. */
  covered: number
}

/**
 * Keeps the strip off the wheel and off the buttons of the window in front, as near as can be to where the teacher wants
 * it. Over one page it keeps its place, and leaves it only for as long as something such as a menu lies below it. Where it
 * was dragged it stays, whatever lies below.
 */
export class StripPlace {
  private last: Rect
  private home: Point
  /** What the teacher has chosen since this page came: the very place, or a side of the screen. */
  private chosen?: 'place' | 'side'
  /** Where it has stood over this page, the best first. */
  private places: Place[] = []
  private covered = 0
  private lastScene = ''
  private lastPage = ''

  constructor(strip: Rect) {
    this.last = strip
    this.home = strip
  }

  /** Where the strip, which stands here now, belongs. */
  next(strip: Rect, { front, address, wheel, buttons, card }: Scene, area: Rect): Point {
    this.notice(strip, area)
    const scene = JSON.stringify([front, address, wheel, strip.height, area])
    if (scene !== this.lastScene) this.beginAnew()
    this.lastScene = scene

    const page = JSON.stringify([front, address, wheel, buttons.length])
    const isAtRest = page === this.lastPage
    this.lastPage = page

    const taken = this.chosen === 'place' ? { wheel, buttons: [] } : { wheel, buttons, card }
    const coveredAt = ({ x, y }: Point) => coveredBy({ ...strip, x, y }, [...wheel, ...taken.buttons])
    // While a page changes, the strip only leaves what it covers.
    const known = isAtRest ? this.places : [{ ...movedOnto(strip, area), covered: this.covered }]
    let place = known.find((one) => coveredAt(one) <= one.covered)
    if (!place) {
      const home = movedOnto({ ...strip, x: this.home.x, y: this.home.y }, area)
      const found = clearPlace(strip, home, taken, this.chosen === 'side' ? halfOf(area, home) : area)
      place = { ...found, covered: coveredAt(found) }
      if (isAtRest) this.places.push(place)
    }
    const { x, y, covered } = place
    this.covered = covered
    this.last = { ...strip, x, y }
    return { x, y }
  }

  private notice(strip: Rect, area: Rect): void {
    const { home, last } = this
    // At the lower edge it grows upwards.
    const isResized = isLow(strip, area) && isLow(last, area)
    if (strip.x === last.x && (strip.y === last.y || isResized)) {
      if (home.x === last.x && home.y === last.y) this.home = strip
      return
    }
    // Its button sends it to a corner, and leaves the height as it is.
    const isInCorner = strip.x === area.x || strip.x + strip.width === area.x + area.width
    const isSent = isInCorner && strip.y === last.y
    this.home = { x: strip.x, y: isSent ? home.y : strip.y }
    this.beginAnew(isSent ? 'side' : 'place')
  }

  private beginAnew(chosen?: 'place' | 'side'): void {
    this.chosen = chosen
    this.places = []
    this.covered = 0
  }
}

function halfOf(area: Rect, { x }: Point): Rect {
  const width = Math.round(area.width / 2)
  return { ...area, x: x === area.x ? x : area.x + area.width - width, width }
}
