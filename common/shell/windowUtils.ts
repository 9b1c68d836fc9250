import type { Display, Home, ManagedWindow, Point, Rect } from '#host/types.ts'
import { displayOf, homeAmong, isFilling } from '#host/windowRules.ts'
import { application, type ShellWindowManager } from './application.ts'

/** Whether the user sees the window, on whichever display. */
export function isWindowVisible(id: string, manager: ShellWindowManager = application().windows): boolean {
  const window = manager.get(id)
  if (!window?.isVisible()) return false
  return displayOf(window.getBounds(), manager.screen.displays()) !== undefined
}

/** So far beyond the first display that a second one beside it, or a larger one in its place, doesn't show what is parked. */
const FAR_AWAY = 10_000

/** The display on which the wheel stands: what the teacher opens or captures there, comes there or is taken there. */
export function wheelDisplay(manager: ShellWindowManager = application().windows): Display {
  const wheel = manager.get('wheel')
  return wheel ? manager.screen.displayOf(placeOf(wheel, manager)) : manager.screen.primary()
}

/** Whether the window is where the teacher looks. */
export function isBesideWheel(id: string, manager: ShellWindowManager = application().windows): boolean {
  const window = manager.get(id)
  return window !== undefined && manager.screen.displayOf(window.getBounds()).id === wheelDisplay(manager).id
}

/** One that fills a display has no frame by which the teacher could bring it to another. */
export function bringToWheel(window: ManagedWindow, manager: ShellWindowManager = application().windows): void {
  const home = parkedFrom(window, manager) ?? window.getHome()
  if (isFilling(home)) window.setBounds(wheelDisplay(manager).workArea)
}

/** Parks the window out of sight, where its page keeps running. */
export function hideWindow(id: string, manager: ShellWindowManager = application().windows): void {
  if (isWindowVisible(id, manager)) parkWindow(id, manager)
}

/** The same wherever it stands: another display may show it, too. */
export function parkWindow(id: string, manager: ShellWindowManager = application().windows): void {
  const window = manager.get(id)
  if (!window || isParked(window)) return
  const { bounds } = manager.screen.primary()
  manager.shared.set(parkedKey(id), window.getHome())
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
  const isKept = Boolean(manager.shared.get(parkedKey(id)))
  const wasHidden = !window.isVisible()
  if (wasHidden) window.show()
  if (isKept) window.setBounds(placeOf(window, manager))
  else if (wasHidden && position?.x && position.y) window.setBounds({ x: position.x, y: position.y })
  else if (wasHidden && center) window.center()
  if (isKept || wasHidden) bringToWheel(window, manager)
  manager.shared.set(parkedKey(id), null)
  stampWindow(id, manager)
  window.restore()
  window.focus()
}

/** Whether the window is the one that was shown last among those the user sees. Windows that always float don't count. */
export function isWindowOnTop(id: string, manager: ShellWindowManager = application().windows): boolean {
  return findTopWindow(manager)?.id === id
}

/** Of all displays, or of this one. */
export function findTopWindow(manager: ShellWindowManager, display?: Display): ManagedWindow | undefined {
  const stamp = stampIn(manager)
  const isThere = (window: ManagedWindow) => !display || manager.screen.displayOf(window.getBounds()).id === display.id
  return manager
    .all()
    .filter((window) => !window.isAlwaysOnTop() && isWindowVisible(window.id, manager) && stamp(window) !== 0)
    .filter(isThere)
    .sort((one, other) => stamp(other) - stamp(one))[0]
}

export function toggleWindow(id: string, manager: ShellWindowManager = application().windows): void {
  if (isWindowOnTop(id, manager)) hideWindow(id, manager)
  else showWindow(id, manager)
}

/** Notes that the window is shown now, so that it counts as the one on top. */
export function stampWindow(id: string, manager: ShellWindowManager = application().windows): void {
  // Somebody may set the clock back.
  manager.shared.set(stampKey(id), Math.max(Date.now(), ...manager.all().map((window) => stampIn(manager)(window) + 1)))
}

/** Of a parked window, the place to which it comes back. */
export function placeOf(window: ManagedWindow, manager: ShellWindowManager = application().windows): Rect {
  const home = parkedFrom(window, manager)
  return home ? homeAmong(home, manager.screen.displays()).place : window.getBounds()
}

/** Where a parked window belongs. By the time that it comes back, there may be other displays. */
function parkedFrom(window: ManagedWindow, manager: ShellWindowManager): Home | undefined {
  return isParked(window) ? ((manager.shared.get(parkedKey(window.id)) as Home | null) ?? undefined) : undefined
}

const parkedKey = (id: string) => `${id}-parked`
const stampIn = (manager: ShellWindowManager) => (window: ManagedWindow) =>
  Number(manager.shared.get(stampKey(window.id)) ?? 0)
const stampKey = (id: string) => `${id}-showTS`
const isMac = () => application().info.platform === 'darwin'
