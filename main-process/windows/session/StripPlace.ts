import { isLow } from '#common/shell/stripSizes.ts'
import type { Point, Rect } from '#host/types.ts'
import { movedOnto } from '#host/windowRules.ts'
import { clearPlace, coveredBy, type Taken } from './clearPlace.ts'

export interface Scene extends Taken {
  /** The window in front, and the page that it shows. */
  front?: string
  address?: string
}

/**
 * Keeps the strip off the wheel and off the buttons of the window in front, as near as can be to where the teacher wants
 * it. While that page is in front it moves only if something comes below it, and doesn't go back. Where it was dragged it
 * stays, whatever lies below.
 */
export class StripPlace {
  private last: Rect
  private home: Point
  /** What the teacher has chosen since this page came: the very place, or a side of the screen. */
  private chosen?: 'place' | 'side'
  private isSettled = false
  /** How much the strip can't help covering. */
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
    const scene = JSON.stringify([front, address, wheel, strip.height])
    if (scene !== this.lastScene) this.beginAnew()
    this.lastScene = scene

    const page = JSON.stringify([front, address, wheel, buttons.length])
    const isAtRest = page === this.lastPage
    this.lastPage = page

    const taken = this.chosen === 'place' ? { wheel, buttons: [] } : { wheel, buttons, card }
    const covered = (place: Point) => coveredBy({ ...strip, ...place }, [...wheel, ...taken.buttons])
    const here = movedOnto(strip, area)
    // While a page changes, the strip only leaves what it covers.
    const stays = (this.isSettled || !isAtRest) && covered(here) <= this.covered
    const home = movedOnto({ ...strip, x: this.home.x, y: this.home.y }, area)
    const { x, y } = stays ? here : clearPlace(strip, home, taken, this.chosen === 'side' ? halfOf(area, home) : area)
    if (!stays) {
      this.isSettled = isAtRest
      this.covered = covered({ x, y })
    }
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
    this.isSettled = false
    this.covered = 0
  }
}

function halfOf(area: Rect, { x }: Point): Rect {
  const width = Math.round(area.width / 2)
  return { ...area, x: x === area.x ? x : area.x + area.width - width, width }
}
