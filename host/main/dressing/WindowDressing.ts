import type { Rect, Shape, Size } from '../../types.ts'
import type { BrowserPage } from '../browser/Browser.ts'

/** Nobody answers there, or not to this user. */
export class DisplayRefused extends Error {}

/** How a window looks to the window manager. */
export interface Look {
  frame: boolean
  alwaysOnTop: boolean
  skipTaskbar: boolean
  focusable: boolean
  shape: Shape | null
  /** Seen until the page has drawn, such as "#6b568e"; white without it. */
  background?: string | undefined
}

/**
 * Gives the browser's windows the looks that a stock browser can't give: without a frame, round, always on top.
 * Where the system offers no way to it, the same calls give ordinary windows.
 */
export interface WindowDressing {
  /**
   * Takes the window that the browser is about to open for this page and keeps it out of sight until it is dressed. The
   * size tells it from those that pages open at the same time; without one it is the next.
   */
  take(page: Promise<BrowserPage>, size?: Size): Promise<DressedWindow>
  /** Pictures of the screen and its windows. */
  readonly pictures: ScreenPictures
  /** Another resolution, another display, or a task bar that came or went. */
  onScreenChanged(listener: () => void): void
  /** The displays in real pixels. Only where each may have a density of its own. */
  displays?(): Rect[]
  end(): void
}

export interface DressedWindow {
  dress(look: Look, bounds: Rect, visible: boolean): void
  place(bounds: Rect): void
  setShape(shape: Shape | null): void
  setSkipTaskbar(skip: boolean): void
  freeze(area: Rect): void
  thaw(): void
  show(): void
  hide(): void
  /** From the taskbar, where the user has put it. */
  restore(): void
  focus(): void
  /** Gives the keyboard back to whoever had it before, where the system leaves that to us. */
  blur(): void
  /** The user, or the window manager, has moved or resized the window. */
  onMoved(listener: (bounds: Rect) => void): void
}

export interface Picture extends Size {
  /** Four bytes a pixel: red, green, blue, opacity. */
  pixels: Uint8Array
}

export interface ScreenPictures {
  /** All displays, or this part of them in pixels. */
  screen(area?: Rect): Promise<Picture>
  windows(): Promise<Array<{ id: number; title: string }>>
  window(id: number): Promise<Picture>
}
