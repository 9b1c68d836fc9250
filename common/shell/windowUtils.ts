import type { ManagedWindow, Point, Rect } from '#host/types.ts'
import { isSameRect } from '#host/windowRules.ts'
import { application, type ShellWindowManager } from './application.ts'

/** Whether the user sees the window. On a second display only a window at the very top counts as seen. */
export function isWindowVisible(id: string, manager: ShellWindowManager = application().windows): boolean {
  const window = manager.get(id)
  if (!window?.isVisible()) return false
  const { x, y, width, height } = window.getBounds()
  const { bounds, workArea } = manager.screen.primary()
  const fromLeft = x - bounds.x
  return ((fromLeft >= 0 && fromLeft < workArea.width) || y === 0) && width !== 0 && height !== 0
}

/** So far beyond the first display that a second one beside it, or a larger one in its place, doesn't show what is parked. */
const FAR_AWAY = 10_000

/** In place of bounds: by the time that it comes back, the screen may have another size. */
const WHOLE_SCREEN = 'whole screen'

/** Parks the window out of sight, where its page keeps running. */
export function hideWindow(id: string, manager: ShellWindowManager = application().windows): void {
  if (isWindowVisible(id, manager)) parkWindow(id, manager)
}

/** The same wherever it stands: another display may show it, too. */
export function parkWindow(id: string, manager: ShellWindowManager = application().windows): void {
  const window = manager.get(id)
  if (!window || isParked(window)) return
  const { bounds, workArea } = manager.screen.primary()
  const place = window.getBounds()
  manager.shared.set(boundsKey(id), isSameRect(place, workArea) ? WHOLE_SCREEN : place)
  if (isMac()) {
    window.hide()
    return
  }
  window.setBounds({ x: bounds.width + FAR_AWAY, y: bounds.height + FAR_AWAY })
}

/** Whether no display shows it. */
export function isParked(window: ManagedWindow): boolean {
  return !window.isVisible() || window.getBounds().x >= FAR_AWAY
}

/**
 * Brings a parked or hidden window back to its place, and notes when. One that was neither stays where it is: it may
 * lie at an edge or on another display.
 */
export function showWindow(
  id: string,
  manager: ShellWindowManager = application().windows,
  position?: Point,
  center = true,
): void {
  const window = manager.get(id)
  if (!window) return
  const parked = manager.shared.get(boundsKey(id)) as Rect | typeof WHOLE_SCREEN | null | undefined
  const wasHidden = !window.isVisible()
  if (wasHidden) window.show()
  if (parked) window.setBounds(parked === WHOLE_SCREEN ? manager.screen.primary().workArea : parked)
  else if (wasHidden && position?.x && position.y) window.setBounds({ x: position.x, y: position.y })
  else if (wasHidden && center) window.center()
  manager.shared.set(boundsKey(id), null)
  stampWindow(id, manager)
  window.restore()
  window.focus()
}

/** Whether the window is the one that was shown last among those the user sees. Windows that always float don't count. */
export function isWindowOnTop(id: string, manager: ShellWindowManager = application().windows): boolean {
  const stamp = (windowId: string) => Number(manager.shared.get(stampKey(windowId)) ?? 0)
  const [top] = manager
    .all()
    .filter((window) => !window.isAlwaysOnTop() && isWindowVisible(window.id, manager) && stamp(window.id) !== 0)
    .sort((one, other) => stamp(other.id) - stamp(one.id))
  return top !== undefined && top.id === id
}

export function toggleWindow(id: string, manager: ShellWindowManager = application().windows): void {
  if (isWindowOnTop(id, manager)) hideWindow(id, manager)
  else showWindow(id, manager)
}

/** Notes that the window is shown now, so that it counts as the one on top. */
export function stampWindow(id: string, manager: ShellWindowManager = application().windows): void {
  manager.shared.set(stampKey(id), Date.now())
}

const boundsKey = (id: string) => `${id}-bounds`
const stampKey = (id: string) => `${id}-showTS`
const isMac = () => application().info.platform === 'darwin'
