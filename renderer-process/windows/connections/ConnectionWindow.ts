import { logService } from '#common/LogService.ts'
import type { SessionState } from '#common/shell/messages.ts'
import { isLow, STRIP_WIDTH, stripShape, windowHeight } from '#common/shell/stripSizes.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import { isParked, parkWindow } from '#common/shell/windowUtils.ts'
import type { ManagedWindow, Point } from '#host/types.ts'
import { isOffScreen } from '#host/windowRules.ts'
import { host } from '../../host.ts'
import { sessionWindows } from '../session/sessionWindows.ts'

export const WINDOW_POSITION = { TOP_LEFT: 'top-left', TOP_RIGHT: 'top-right' } as const
export type WindowPosition = (typeof WINDOW_POSITION)[keyof typeof WINDOW_POSITION]

const DIMENSION = 'CONNECTION_WINDOW_DIMENSION'

type Dimension = Partial<Record<'currentLeft' | 'currentTop' | 'currentWidth' | 'currentHeight', number>>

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
    notePlace()
    parkWindow(WINDOW_ID.CONNECTION)
  },

  /** Brings it back as it was. One that is seen stays as it is, and takes nobody's focus. */
  restore(): void {
    const window = findWindow()
    if (!window || ConnectionWindow.isVisible()) return
    const { workArea } = host.windows.screen.primary()
    const {
      currentLeft: x = rightCorner(),
      currentTop: y = workArea.y,
      currentHeight: height = windowHeight,
    } = readDimension()
    const bounds = { x, y, width: STRIP_WIDTH, height }
    window.setBounds(bounds)
    window.setShape(stripShape(height, isLow(bounds, workArea)))
    window.show()
    window.restore()
  },

  close(): void {
    host.windows.shared.set(DIMENSION, null)
    findWindow()?.close()
  },

  /** On another display, too, where the teacher may have put it. */
  isVisible(): boolean {
    const window = findWindow()
    return window !== undefined && !isParked(window)
  },

  /** One that is out of sight gets the height when it comes back. */
  resize(_width: number, height: number): void {
    writeDimension({ currentWidth: STRIP_WIDTH, currentHeight: height })
    const window = ConnectionWindow.isVisible() && findWindow()
    if (!window) return
    const { workArea } = host.windows.screen.primary()
    const isAtLowerEdge = isLow(window.getBounds(), workArea)
    // Its upper edge stays untold where it stays: the wheel may have put the strip out of sight just now.
    const place = isAtLowerEdge && { y: workArea.y + workArea.height - height }
    window.setBounds({ ...place, width: STRIP_WIDTH, height })
    window.setShape(stripShape(height, isAtLowerEdge))
  },

  moveTo(goal: Point | WindowPosition): void {
    if (typeof goal === 'object') findWindow()?.setBounds({ x: Math.floor(goal.x), y: Math.floor(goal.y) })
    else
      findWindow()?.setBounds({
        x: goal === WINDOW_POSITION.TOP_LEFT ? host.windows.screen.primary().workArea.x : rightCorner(),
      })
    notePlace()
  },
}

function findWindow(): ManagedWindow | undefined {
  return host.windows.get(WINDOW_ID.CONNECTION)
}

function rightCorner(): number {
  const { workArea } = host.windows.screen.primary()
  return workArea.x + workArea.width - STRIP_WIDTH
}

/** Another display may have gone by the time that the strip comes back. */
function notePlace(): void {
  const bounds = ConnectionWindow.isVisible() && findWindow()?.getBounds()
  if (bounds && !isOffScreen(bounds, host.windows.screen.primary().bounds))
    writeDimension({ currentLeft: bounds.x, currentTop: bounds.y })
}

function readDimension(): Dimension {
  return (host.windows.shared.get(DIMENSION) as Dimension | null | undefined) ?? {}
}

function writeDimension(changes: Dimension): void {
  host.windows.shared.set(DIMENSION, { ...readDimension(), ...changes })
}
