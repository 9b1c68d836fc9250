import { logService } from '#common/LogService.ts'
import type { SessionState } from '#common/shell/messages.ts'
import { STRIP_WIDTH, stripShape, windowHeight } from '#common/shell/stripSizes.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import { isParked, parkWindow, placeOf, wheelDisplay } from '#common/shell/windowUtils.ts'
import type { Display, ManagedWindow, Point, Rect } from '#host/types.ts'
import { displayOf } from '#host/windowRules.ts'
import { host } from '../../host.ts'
import { sessionWindows } from '../session/sessionWindows.ts'

export const WINDOW_POSITION = { TOP_LEFT: 'top-left', TOP_RIGHT: 'top-right' } as const
export type WindowPosition = (typeof WINDOW_POSITION)[keyof typeof WINDOW_POSITION]

const HEIGHT = 'CONNECTION_WINDOW_HEIGHT'

/** The strip at the top of the screen that shows a running session. */
export const ConnectionWindow = {
  handleSessionStateUpdated(state: SessionState | null): void {
    if (state?.sessionToken && state.sessionCode) ConnectionWindow.show()
    else ConnectionWindow.hide()
  },

  show(): void {
    if (findWindow()) ConnectionWindow.restore()
    else sessionWindows.openStrip().catch((error) => logService.error('ConnectionWindow -> show', error))
  },

  hide(): void {
    parkWindow(WINDOW_ID.CONNECTION)
  },

  /** Brings it back as it was. One that is seen stays as it is, and takes nobody's focus. */
  restore(): void {
    const window = findWindow()
    if (!window || ConnectionWindow.isVisible()) return
    const { screen, shared } = host.windows
    const height = Number(shared.get(HEIGHT) ?? windowHeight)
    const parkedFrom = placeOf(window)
    const place = displayOf(parkedFrom, screen.displays()) ? parkedFrom : inCorner(wheelDisplay())
    window.setBounds(place)
    setHeight(window, height)
    window.show()
    window.restore()
  },

  close(): void {
    host.windows.shared.set(HEIGHT, null)
    findWindow()?.close()
  },

  isVisible(): boolean {
    const window = findWindow()
    return window !== undefined && !isParked(window)
  },

  /** One that is out of sight gets the height when it comes back. */
  resize(_width: number, height: number): void {
    host.windows.shared.set(HEIGHT, height)
    const window = ConnectionWindow.isVisible() && findWindow()
    if (window) setHeight(window, height)
  },

  moveTo(goal: Point | WindowPosition): void {
    const window = findWindow()
    if (!window) return
    if (typeof goal === 'object') {
      window.setBounds({ x: Math.floor(goal.x), y: Math.floor(goal.y) })
      return
    }
    const display = host.windows.screen.displayOf(window.getBounds())
    window.setBounds({ x: goal === WINDOW_POSITION.TOP_LEFT ? display.workArea.x : inCorner(display).x })
  },
}

function findWindow(): ManagedWindow | undefined {
  return host.windows.get(WINDOW_ID.CONNECTION)
}

function inCorner({ workArea }: Display): Rect {
  return { x: workArea.x + workArea.width - STRIP_WIDTH, y: workArea.y, width: STRIP_WIDTH, height: windowHeight }
}

/** Its upper edge stays untold: the wheel may have put the strip out of sight just now. */
function setHeight(window: ManagedWindow, height: number): void {
  window.setBounds({ width: STRIP_WIDTH, height })
  window.setShape(stripShape(height))
}
