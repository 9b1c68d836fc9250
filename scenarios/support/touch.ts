import type { CDPSession, Locator, Page } from 'playwright-core'
import { expect } from 'vitest'

export interface Point {
  x: number
  y: number
}

/** The middle of an element, or a point of the window. */
export type Place = Locator | Point

/** As wide as a real finger is, in pixels to each side: the browser looks there for what it may be meant for. */
const WIDTH = { radiusX: 12, radiusY: 12 }

/** Real touches, which the browser scrolls with and makes its clicks of. The page is visited with `touch: true`. */
export class Fingers {
  private readonly session: CDPSession

  private constructor(session: CDPSession) {
    this.session = session
  }

  static async on(page: Page): Promise<Fingers> {
    return new Fingers(await page.context().newCDPSession(page))
  }

  /** A place for each finger. */
  readonly press = (...places: Place[]) => this.send('touchStart', places)
  readonly move = (...places: Place[]) => this.send('touchMove', places)
  readonly lift = () => this.send('touchEnd', [])
  readonly cancel = () => this.send('touchCancel', [])

  /** One finger that is down goes there in small steps. */
  async slide(from: Place, to: Place, steps = 8): Promise<void> {
    const [start, end] = [await pointOf(from), await pointOf(to)]
    for (let step = 1; step <= steps; step++) {
      const share = step / steps
      await this.move({ x: start.x + (end.x - start.x) * share, y: start.y + (end.y - start.y) * share })
    }
  }

  private async send(type: 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel', places: Place[]): Promise<void> {
    const points = await Promise.all(places.map(pointOf))
    const touchPoints = points.map((at, id) => ({ ...at, ...WIDTH, id }))
    await this.session.send('Input.dispatchTouchEvent', { type, touchPoints })
  }
}

export async function tap(page: Page, place: Place): Promise<void> {
  if (!('x' in place)) await place.scrollIntoViewIfNeeded()
  const at = await pointOf(place)
  const last = lastTaps.get(page)
  const isNear = last && Math.hypot(at.x - last.x, at.y - last.y) < DOUBLE_TAP.distance
  // No finger is as quick as a story, which means two single taps.
  if (isNear) await page.waitForTimeout(Math.max(0, last.end - Date.now()))
  if (!('x' in place))
    await expect.poll(() => place.evaluate(isFree), { message: `${place} is off, or covered` }).toBe(true)
  const fingers = await Fingers.on(page)
  await fingers.press(place)
  await fingers.lift()
  lastTaps.set(page, { ...at, end: Date.now() + DOUBLE_TAP.time })
}

/** A person waits until a thing is switched on, and what lay over it has gone. */
function isFree(element: Element): boolean {
  const { left, top, width, height } = element.getBoundingClientRect()
  const touched = document.elementFromPoint(left + width / 2, top + height / 2)
  return !element.matches(':disabled') && (element.closest('button, label') ?? element).contains(touched)
}

/** Two taps at nearly one place are a double one for the browser if so few milliseconds lie between them. */
const DOUBLE_TAP = { time: 450, distance: 40 }
const lastTaps = new WeakMap<Page, Point & { end: number }>()

/** Drags with one finger; with `holdUntil`, only once a long press has brought that up. */
export async function fingerDrag(page: Page, from: Place, to: Place, holdUntil?: Locator): Promise<void> {
  const fingers = await Fingers.on(page)
  const [start, end] = [await pointOf(from), await pointOf(to)]
  await fingers.press(start)
  await holdUntil?.waitFor()
  await fingers.slide(start, end)
  await fingers.lift()
}

export async function pointOf(place: Place): Promise<Point> {
  if ('x' in place) return place
  const box = await place.boundingBox()
  if (!box) throw new Error(`Nobody can touch ${place}: it isn't shown.`)
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 }
}
