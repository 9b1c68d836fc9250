import type { Display, Home, Rect, Screen, Size } from './types.ts'
import type { WindowAction, WindowState } from './wire.ts'

/** While no display is lit, as between two resolutions, the browser makes one up, with this id. */
const MADE_UP = '0'

/** What a window's state becomes by an action. Pages and main reckon alike, so that a page needn't wait for main. */
export function afterAction(state: WindowState, action: WindowAction, screen: Screen): WindowState {
  switch (action.do) {
    case 'setBounds':
      return placedAt(state, changedBounds(state.bounds, action.bounds), screen)
    case 'center':
      return placedAt(state, centred(state.bounds, screen.displayOf(state.bounds).workArea), screen)
    case 'show':
      return { ...state, visible: true }
    case 'hide':
      return { ...state, visible: false }
    default:
      return state
  }
}

/** The window stands there by somebody's choice, and so belongs there from now on. */
export function placedAt(state: WindowState, bounds: Rect, screen: Screen): WindowState {
  return { ...state, bounds, home: homeAt(bounds, screen.displays()) }
}

export function centred(size: Size, area: Rect): Rect {
  return {
    x: Math.round(area.x + (area.width - size.width) / 2),
    y: Math.round(area.y + (area.height - size.height) / 2),
    width: size.width,
    height: size.height,
  }
}

export function isSameRect(a: Rect, b: Rect): boolean {
  return a.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height
}

/** Whether no part of the window lies on the screen. */
export function isOffScreen({ x, y, width, height }: Rect, screen: Rect): boolean {
  return (
    x >= screen.x + screen.width || y >= screen.y + screen.height || x + width <= screen.x || y + height <= screen.y
  )
}

/** A window that would reach over an edge of the screen moves onto it. One that lies wholly elsewhere has another display. */
export function movedOnto(window: Rect, screen: Rect): Rect {
  return isOffScreen(window, screen) ? window : within(window, screen)
}

/** Over a window that a display shows. One that is parked beside them all would take the question with it, unseen. */
export function centredOver(size: Size, window: Rect | undefined, screen: Screen, otherwise = screen.primary()): Rect {
  const display = window && displayOf(window, screen.displays())
  const { workArea } = display ?? otherwise
  return within(centred(size, display ? window : workArea), workArea)
}

/** The window at another height, about its middle or upwards from its place. Its head stays on the display. */
export function atHeight(window: Rect, height: number, display: Rect, isUpwards = false): Rect {
  const top = window.y + (window.height - height) / (isUpwards ? 1 : 2)
  return { ...window, y: Math.max(display.y, top), height }
}

/** The display that shows the most of what lies there, if any does. */
export function displayOf(place: Rect, displays: readonly Display[]): Display | undefined {
  const seen = displays.map(({ bounds }) => sharedArea(place, bounds))
  const most = Math.max(...seen)
  return most > 0 ? displays[seen.indexOf(most)] : undefined
}

/** What is put there belongs to the display that shows the most of it; what none shows is parked. */
export function homeAt(place: Rect, displays: readonly Display[]): Home {
  return { place, display: displayOf(place, displays) }
}

/** Whether the window was put to fill its display. */
export function isFilling({ place, display }: Home): boolean {
  return display !== undefined && isSameRect(place, display.workArea)
}

/**
 * Where a window belongs once the displays have changed: on its own, wherever that is arranged now; else on the one that
 * shows the most of it, `seen` where the window manager has pushed it; else on the first. If it filled its display, it
 * fills this one; else it keeps its distance to the nearer edges, and so finds its place again when a resolution comes back.
 */
export function homeAmong(home: Home, displays: readonly Display[], seen = home.place): Home {
  const { place, display: last } = home
  if (!last) return home
  const display = displays.find(({ id }) => id === last.id) ?? displayOf(seen, displays) ?? displays[0]!
  if (isFilling(home)) return { place: display.workArea, display }
  const isAlike = isSameRect(display.bounds, last.bounds) && isSameRect(display.workArea, last.workArea)
  return { place: isAlike ? place : within(alongEdges(place, last.bounds, display.bounds), display.bounds), display }
}

/** The window goes home after a change of the displays. On one that is made up it stands, but doesn't belong. */
export function broughtHome(state: WindowState, displays: readonly Display[]): WindowState {
  const home = homeAmong(state.home, displays, state.bounds)
  const isLit = displays.some(({ id }) => id !== MADE_UP)
  return { ...state, bounds: home.place, home: isLit ? home : state.home }
}

function alongEdges(window: Rect, before: Rect, screen: Rect): Rect {
  const isRight = window.x + window.width / 2 > before.x + before.width / 2
  const isLow = window.y + window.height / 2 > before.y + before.height / 2
  return {
    ...window,
    x: window.x + screen.x - before.x + (isRight ? screen.width - before.width : 0),
    y: window.y + screen.y - before.y + (isLow ? screen.height - before.height : 0),
  }
}

/** In whole pixels. */
export function sharedPart(one: Rect, other: Rect): Rect {
  const [x, y] = [Math.round(Math.max(one.x, other.x)), Math.round(Math.max(one.y, other.y))]
  const width = Math.round(Math.min(one.x + one.width, other.x + other.width)) - x
  const height = Math.round(Math.min(one.y + one.height, other.y + other.height)) - y
  return { x, y, width: Math.max(0, width), height: Math.max(0, height) }
}

function sharedArea(one: Rect, other: Rect): number {
  const { width, height } = sharedPart(one, other)
  return width * height
}

function within(window: Rect, screen: Rect): Rect {
  return {
    ...window,
    x: Math.max(screen.x, Math.min(window.x, screen.x + screen.width - window.width)),
    y: Math.max(screen.y, Math.min(window.y, screen.y + screen.height - window.height)),
  }
}

function changedBounds(bounds: Rect, change: Partial<Rect>): Rect {
  const member = (name: keyof Rect) => {
    const value = change[name]
    return typeof value === 'number' && Number.isFinite(value) ? Math.round(value) : bounds[name]
  }
  return { x: member('x'), y: member('y'), width: member('width'), height: member('height') }
}
