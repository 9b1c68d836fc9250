import type { Rect } from '../../types.ts'
import { isSameRect } from '../../windowRules.ts'
import type { BrowserPage } from '../browser/Browser.ts'
import type { DevToolsSession } from '../browser/DevTools.ts'
import { type Frame, frameAround } from './frameAround.ts'
import type { DressedWindow, Look, ScreenPictures, WindowDressing } from './WindowDressing.ts'

/** How often we look where the user has put a window: the browser doesn't tell. */
const lookEveryMs = 500

/** Ordinary windows, placed by the browser itself: for systems whose window manager can't be told more. */
export class PlainDressing implements WindowDressing {
  readonly pictures: ScreenPictures
  /** Those that should lie on top. All that they can do here is come to the front again. */
  private readonly floating = new Set<PlainWindow>()

  constructor(pictures: ScreenPictures) {
    this.pictures = pictures
  }

  async take(page: Promise<BrowserPage>): Promise<DressedWindow> {
    const { session } = await page
    const { windowId } = await session.send('Browser.getWindowForTarget')
    return new PlainWindow(session, windowId, this.floating)
  }

  onScreenChanged(): void {}

  end(): void {}
}

class PlainWindow implements DressedWindow {
  private readonly session: DevToolsSession
  private readonly windowId: number
  private bounds: Rect = { x: 0, y: 0, width: 0, height: 0 }
  private isHidden = false
  /** Until its frame is known it stays as it was opened: while its size changes, the page has another than its window. */
  private isMeasured = false
  /** Windows and macOS count it into a window's size. */
  private frame: Pick<Frame, 'width' | 'height'> = { width: 0, height: 0 }
  private readonly floating: Set<PlainWindow>

  constructor(session: DevToolsSession, windowId: number, floating: Set<PlainWindow>) {
    this.floating = floating
    this.session = session
    this.windowId = windowId
  }

  dress(look: Look, bounds: Rect, visible: boolean): void {
    if (look.alwaysOnTop) this.floating.add(this)
    this.bounds = bounds
    this.isHidden = !visible
    void this.measure()
    if (visible) this.raiseFloating()
  }

  place(bounds: Rect): void {
    this.bounds = bounds
    // The browser heeds no bounds of a window that is put away; `show` brings them.
    const { x, y, width, height } = bounds
    if (this.isHidden || !this.isMeasured) return
    this.tell({ left: x, top: y, width: width + this.frame.width, height: height + this.frame.height })
  }

  setShape(): void {}

  setSkipTaskbar(): void {}

  freeze(): void {}

  thaw(): void {}

  show(): void {
    this.isHidden = false
    this.tell({ windowState: 'normal' })
    this.place(this.bounds)
    this.raiseFloating()
  }

  hide(): void {
    this.isHidden = true
    if (this.isMeasured) this.tell({ windowState: 'minimized' })
  }

  restore(): void {
    this.show()
  }

  focus(): void {
    this.session.tell('Page.bringToFront')
  }

  blur(): void {}

  onMoved(listener: (bounds: Rect) => void): void {
    const looking = setInterval(() => {
      this.look(listener).catch(() => {
        clearInterval(looking)
        this.floating.delete(this)
      })
    }, lookEveryMs)
    looking.unref()
  }

  private async measure(): Promise<void> {
    try {
      this.frame = await frameAround(this.session)
    } catch (error) {
      console.warn('PlainDressing -> measure', error)
    }
    this.isMeasured = true
    if (this.isHidden) this.hide()
    else this.place(this.bounds)
  }

  private raiseFloating(): void {
    if (this.floating.has(this)) return
    for (const window of this.floating) if (!window.isHidden) window.focus()
  }

  /** Fails when the window has gone. */
  private async look(listener: (bounds: Rect) => void): Promise<void> {
    const known = this.bounds
    const { bounds } = await this.session.send('Browser.getWindowBounds', { windowId: this.windowId })
    const { left: x = 0, top: y = 0, width = 0, height = 0, windowState } = bounds
    const found = { x, y, width: width - this.frame.width, height: height - this.frame.height }
    // A place that we have given meanwhile is newer.
    if (
      this.isHidden ||
      !this.isMeasured ||
      windowState !== 'normal' ||
      known !== this.bounds ||
      isSameRect(found, known)
    )
      return
    this.bounds = found
    listener(found)
  }

  private tell(bounds: {
    left?: number
    top?: number
    width?: number
    height?: number
    windowState?: 'normal' | 'minimized'
  }) {
    this.session.tell('Browser.setWindowBounds', { windowId: this.windowId, bounds })
  }
}
