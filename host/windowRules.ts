import type { Rect, Size } from './types.ts'
import type { ScreenState, WindowAction, WindowState } from './wire.ts'

/** What a window's state becomes by an action. Pages and main reckon alike, so that a page needn't wait for main. */
export function afterAction(state: WindowState, action: WindowAction, screen: ScreenState): WindowState {
  switch (action.do) {
    case 'setBounds':
      return { ...state, bounds: changedBounds(state.bounds, action.bounds) }
    case 'center':
      return { ...state, bounds: centred(state.bounds, screen.workArea) }
    case 'show':
      return { ...state, visible: true }
    case 'hide':
      return { ...state, visible: false }
    default:
      return state
  }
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

/** Over a window that is on one of the displays. One that is parked beside them would take the question with it, unseen. */
export function centredOver(size: Size, window: Rect | undefined, displays: readonly Rect[], workArea: Rect): Rect {
  const isSeen = window && displays.some((display) => !isOffScreen(window, display))
  return movedOnto(centred(size, isSeen ? window : workArea), workArea)
}

/**
 * Where a window belongs now that there are other displays than `before`. On one that has changed its size it keeps its
 * distance to the nearer edges, and so finds its place again when the size comes back. From one that has gone it comes to
 * the first. One that was on none is parked there.
 */
export function broughtAlong(window: Rect, displays: readonly Rect[], before: readonly Rect[]): Rect {
  const showing = (display: Rect) => !isOffScreen(window, display)
  const last = before.find(showing)
  const resized = displays.find(({ x, y }) => x === last?.x && y === last.y)
  const display = resized ?? displays.find(showing) ?? displays[0]
  if (!last || !display) return window
  return within(resized ? alongEdges(window, last, resized) : window, display)
}

/**
 * Whether the window was put there to fill this area. The window manager may have moved it at once from a display that
 * has gone; one that stands on another display has been carried there by its user.
 */
export function hasFilled(area: Rect, window: Rect, placed: Rect, otherDisplays: readonly Rect[]): boolean {
  const isCarried = otherDisplays.some((display) => !isOffScreen(window, display))
  return isSameRect(window, area) || (isSameRect(placed, area) && !isCarried)
}

function alongEdges(window: Rect, before: Rect, screen: Rect): Rect {
  const isRight = window.x + window.width / 2 > before.x + before.width / 2
  const isLow = window.y + window.height / 2 > before.y + before.height / 2
  return {
    ...window,
    x: window.x + (isRight ? screen.width - before.width : 0),
    y: window.y + (isLow ? screen.height - before.height : 0),
  }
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
