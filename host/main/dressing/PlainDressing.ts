import type { Rect } from '../../types.ts'
import type { DevToolsSession } from '../browser/DevTools.ts'
import type { DressedWindow, Look, WindowDressing } from './WindowDressing.ts'

/** Ordinary windows, placed by the browser itself: for systems whose window manager can't be told more. */
export class PlainDressing implements WindowDressing {
  readonly pictures = undefined

  async takeNext(page: Promise<DevToolsSession>): Promise<DressedWindow> {
    const session = await page
    const { windowId } = await session.send('Browser.getWindowForTarget')
    return new PlainWindow(session, windowId)
  }

  onScreenChanged(): void {}

  end(): void {}
}

class PlainWindow implements DressedWindow {
  private readonly session: DevToolsSession
  private readonly windowId: number

  constructor(session: DevToolsSession, windowId: number) {
    this.session = session
    this.windowId = windowId
  }

  dress(_look: Look, bounds: Rect, visible: boolean): void {
    this.place(bounds)
    if (!visible) this.hide()
  }

  place({ x, y, width, height }: Rect): void {
    this.tell({ left: x, top: y, width, height })
  }

  setShape(): void {}

  setSkipTaskbar(): void {}

  show(): void {
    this.tell({ windowState: 'normal' })
  }

  hide(): void {
    this.tell({ windowState: 'minimized' })
  }

  restore(): void {
    this.show()
  }

  focus(): void {
    this.session.tell('Page.bringToFront')
  }

  onMoved(): void {}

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
