import { isLow } from '#common/shell/stripSizes.ts'
import type { Point, Rect } from '#host/types.ts'
import { movedOnto } from '#host/windowRules.ts'
import { clearPlace, harmAt, type Taken } from './clearPlace.ts'

export interface Scene extends Omit<Taken, 'behind'> {
  /** The window in front, and the page that it shows. */
  front?: string
  address?: string
  /** A dialog or a menu lies over it for a while. */
  isCovered?: boolean
}

/**
 * Keeps the strip off the wheel and off the buttons of the window in front, as near as can be to where the teacher wants
 * it. Over one page it keeps its place for as long as that is free, and comes back to it once a menu or dialog has closed.
 * Where it was dragged it stays, whatever lies below.
 */
export class StripPlace {
  private last: Rect
  private home: Point
  /** What the teacher has chosen since this page came: the very place, or a side of the screen. */
  private chosen?: 'place' | 'side'
  /** Where it has stood over this page, the best first. */
  private places: Point[] = []
  /** The page's own buttons, which are there again once a dialog or menu has closed. */
  private standing: Rect[] = []
  private lastPage = ''
  private lastScene = ''
  private lastLook = ''

  constructor(strip: Rect) {
    this.last = strip
    this.home = strip
  }

  /** Where the strip, which stands here now, belongs. */
  next(strip: Rect, { front, address, isCovered, ...seen }: Scene, area: Rect): Point {
    this.notice(strip, area)
    const page = JSON.stringify([front, address, area])
    if (page !== this.lastPage) this.beginAnew()
    this.lastPage = page
    const scene = JSON.stringify([page, seen.wheel, strip.height])
    if (scene !== this.lastScene) this.places = []
    this.lastScene = scene
    const look = JSON.stringify([page, seen.wheel, isCovered, seen.buttons.length])
    // A page without a button is still to come.
    const isAtRest = look === this.lastLook && (!front || seen.buttons.length > 0)
    this.lastLook = look

    if (!isCovered) this.standing = seen.buttons
    const behind = isCovered ? this.standing : []
    const taken: Taken = this.chosen === 'place' ? { wheel: seen.wheel, buttons: [] } : { ...seen, behind }
    const harm = (place: Point) => harmAt({ ...strip, ...place }, taken)

    // While a page changes, the strip only leaves what it covers.
    const known = isAtRest ? this.places : [pointOf(movedOnto(strip, area)), ...this.places]
    let place = known.find((one) => !harm(one))
    if (!place) {
      const home = movedOnto({ ...strip, ...pointOf(this.home) }, area)
      const found = clearPlace(strip, home, taken, this.chosen === 'side' ? halfOf(area, home) : area)
      // Where nothing is free, it doesn't wander for a little. In a dialog or menu every button counts.
      const patience = isCovered ? 1 : 2
      place = known.find((one) => harm(one) <= patience * harm(found)) ?? found
      if (isAtRest && place === found) this.places.push(found)
    }
    this.last = { ...strip, ...place }
    return place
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
    this.chosen = isSent ? 'side' : 'place'
    this.places = []
  }

  private beginAnew(): void {
    this.chosen = undefined
    this.places = []
    this.standing = []
  }
}

function halfOf(area: Rect, { x }: Point): Rect {
  const width = Math.round(area.width / 2)
  return { ...area, x: x === area.x ? x : area.x + area.width - width, width }
}

const pointOf = ({ x, y }: Point): Point => ({ x, y })
