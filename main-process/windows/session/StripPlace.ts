import { isLow } from '#common/shell/stripSizes.ts'
import type { Point, Rect } from '#host/types.ts'
import { movedOnto } from '#host/windowRules.ts'
import { clearPlace, coveredBy } from './clearPlace.ts'

export interface Scene {
  /** The window in front. */
  front?: string
  wheel: Rect[]
  /** What is read first and pressed in the window in front. */
  page: Rect[]
}

/**
 * Keeps the strip off the wheel and off the buttons of the window in front, as near as can be to where the teacher has put
 * it. Right after that it stays there, whatever lies below, until the screen changes.
 */
export class StripPlace {
  private last: Rect
  private home: Point
  private isPut = false
  private lastScene = ''

  constructor(strip: Rect) {
    this.last = strip
    this.home = strip
  }

  /** Where the strip, which stands here now, belongs. */
  next(strip: Rect, { front, wheel, page }: Scene, area: Rect): Point {
    this.notice(strip, area)
    // What comes and goes in the middle of a page, such as a lesson's own parts, makes it no other one.
    const nearEdges = page.filter(
      ({ y, height }) => y <= area.y + strip.height || y + height >= area.y + area.height - strip.height,
    )
    const scene = JSON.stringify([front, wheel, nearEdges.length])
    const isNew = scene !== this.lastScene
    this.lastScene = scene
    if (isNew) this.isPut = false
    const taken = this.isPut ? wheel : [...wheel, ...page]
    // While a page changes, the strip only leaves what it covers.
    const stays = isNew && !coveredBy(strip, taken)
    const home = movedOnto({ ...strip, x: this.home.x, y: this.home.y }, area)
    const { x, y } = stays ? strip : clearPlace(strip, home, taken, area)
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
    this.home = { x: strip.x, y: isInCorner && strip.y === last.y ? home.y : strip.y }
    this.isPut = true
  }
}
