import { logService } from '#common/LogService.ts'
import type { Messages } from '#common/shell/messages.ts'
import { boundsOf, hubOf, shapeOf, type View } from '#common/shell/wheel/views.ts'
import { isParked } from '#common/shell/windowUtils.ts'
import type { Display, Rect } from '#host/types.ts'
import { isOffScreen } from '#host/windowRules.ts'
import { host } from '../../host.ts'
import { painted } from '../../utils/painted.ts'

/** Gives the wheel's window the size, place and shape of what it shows, about the hub. */
export class WindowFollower {
  /** Unknown to a page that loads again in a window which an earlier one has unfolded. */
  private shown: View | undefined = isReloaded() ? undefined : { name: 'hub' }
  private wanted: View = { name: 'hub' }
  /** For which the window has been measured. */
  private display: Display | undefined = ownDisplay()
  private isMoving = false
  private readonly moving: (isMoving: boolean) => void
  /** Where the hub stood before ring or panel had to push it away, as long as nobody moves the window. */
  private pushed: { from: { x: number; y: number }; bounds: Rect } | undefined

  /** `moving` hears when the window begins to change and when it stands. */
  constructor(moving: (isMoving: boolean) => void) {
    this.moving = moving
    const refit = () => void this.follow(this.wanted)
    host.onScreenChanged(refit)
    // It may have been dragged to another display.
    addEventListener('pointerup', refit)
  }

  /** A panel takes what its display has room for; the hub fits everywhere. */
  private get isFitting(): boolean {
    return isSame(this.shown, this.wanted) && (this.wanted.name === 'hub' || this.isMeasured)
  }

  /** While it is put away for a picture it has no display, and comes back as it was. */
  private get isMeasured(): boolean {
    const wheel = host.windows.get(host.windowId)
    return (wheel !== undefined && isParked(wheel)) || isSame(this.display, ownDisplay())
  }

  /** Views may follow each other faster than the window does; those in between are left out. */
  async follow(view: View): Promise<void> {
    this.wanted = view
    if (this.isMoving || this.isFitting) return
    this.isMoving = true
    this.moving(true)
    while (!this.isFitting) {
      const next = this.wanted
      // Main may be bringing it along to where its display is now.
      if (!this.shown || !this.isMeasured) await hearOfWindow()
      await this.resizeWheelWindow(next)
      this.shown = next
    }
    this.isMoving = false
    this.moving(false)
    if (this.wanted.name === 'hub') host.windows.get(host.windowId)?.blur()
  }

  private async resizeWheelWindow(view: View): Promise<void> {
    const wheel = host.windows.get(host.windowId)
    this.display = ownDisplay()
    if (!wheel) return
    try {
      const current = wheel.getBounds()
      const { workArea, bounds: screen } = host.windows.screen.displayOf(current)
      const hub = this.pushed && isSame(this.pushed.bounds, current) ? this.pushed.from : hubOf(current)
      const bounds = rounded(boundsOf(view, hub, workArea, screen))
      // A place that was left with a display, or a higher screen, is none to go back to.
      const isSeen = !isOffScreen(boundsOf({ name: 'hub' }, hub, workArea), screen)
      this.pushed = isSeen && !isSame(hubOf(bounds), hub) ? { from: hub, bounds } : undefined
      wheel.freeze(around(current, bounds))
      wheel.setShape(shapeOf(view, bounds))
      await setboundWheelWindow(bounds)
      await painted(bounds)
    } catch (error) {
      logService.error('renderer-process/windows/wheel/wheel -> exception getBounds', error)
    }
    wheel.thaw()
  }
}

function isReloaded(): boolean {
  return performance.getEntriesByType('navigation').some((entry) => 'type' in entry && entry.type === 'reload')
}

function ownDisplay(): Display | undefined {
  const wheel = host.windows.get(host.windowId)
  return wheel && host.windows.screen.displayOf(wheel.getBounds())
}

/** A reloaded page begins with the window's bounds as they were at its first load; main's next answer follows the true ones. */
function hearOfWindow(): Promise<void> {
  host.send('wheel-setbound')
  return nextMessage('wheel-setbound-done')
}

function setboundWheelWindow({ x, y, width, height }: Rect): Promise<void> {
  // Main takes a 0 for no place at all.
  host.send('wheel-setbound', [width, height], { x: x || 0.4, y: y || 0.4 })
  return nextMessage('wheel-setbound-done')
}

/** The smallest area that holds both. */
function around(one: Rect, other: Rect): Rect {
  const x = Math.min(one.x, other.x)
  const y = Math.min(one.y, other.y)
  return {
    x,
    y,
    width: Math.max(one.x + one.width, other.x + other.width) - x,
    height: Math.max(one.y + one.height, other.y + other.height) - y,
  }
}

function nextMessage(name: keyof Messages): Promise<void> {
  return new Promise((resolve) => {
    const listener = () => {
      host.off(name, listener)
      resolve()
    }
    host.on(name, listener)
  })
}

function rounded({ x, y, width, height }: Rect): Rect {
  return { x: Math.round(x), y: Math.round(y), width, height }
}

function isSame(one: object | undefined, other: object | undefined): boolean {
  return JSON.stringify(one) === JSON.stringify(other)
}
