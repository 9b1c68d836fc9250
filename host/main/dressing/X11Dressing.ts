/*
 * Finds out which new window on the display belongs to which waiting `take`. Events of the root
 * window lead to new windows; each is listened to and considered again whenever its frame wish or
 * its size changes, until owner, wish and size fit an awaited entry. From then on its events go to
 * its `X11Window`, and the promise of `take` resolves once the window is mapped.
 */
import type { XEvent } from 'x11'
import type { Screen, Size } from '../../types.ts'
import type { BrowserPage } from '../browser/Browser.ts'
import { DisplayRefused, type DressedWindow, type ScreenPictures, type WindowDressing } from './WindowDressing.ts'
import { answer, X11Connection } from './X11Connection.ts'
import { X11Pictures } from './X11Pictures.ts'
import { X11Window } from './X11Window.ts'

/** Dresses the windows of one browser process on an X display. */
export class X11Dressing implements WindowDressing {
  readonly pictures: ScreenPictures
  private readonly x: X11Connection
  /**
   * True when no pictures were handed in; each `X11Window` gets it as its permission to freeze.
   */
  private readonly seesAll: boolean
  private readonly browserProcess: () => number
  private readonly screen: Screen
  private readonly windows = new Map<number, X11Window>()
  private readonly awaited: Array<{ size: Size | undefined; resolve(window: DressedWindow): void }> = []
  private screenChanged: () => void = () => {}

  /** `pictures` come from elsewhere where the display itself knows only a part of what is seen. */
  static async open(
    display: string,
    browserProcess: () => number,
    screen: Screen,
    pictures?: ScreenPictures,
  ): Promise<X11Dressing> {
    const x = await X11Connection.open(display).catch((cause: Error) => {
      throw new DisplayRefused(`No window can open on the display ${display}: ${cause.message}`, { cause })
    })
    return new X11Dressing(x, browserProcess, screen, pictures)
  }

  private constructor(x: X11Connection, browserProcess: () => number, screen: Screen, pictures?: ScreenPictures) {
    this.x = x
    this.browserProcess = browserProcess
    this.screen = screen
    this.pictures = pictures ?? new X11Pictures(x)
    this.seesAll = !pictures
    // Listening starts before the tree is asked for, so that no window slips through in between.
    // One that is found both ways is still dressed only once, as `dressIfAwaited` checks
    // `windows`.
    x.onEvent((event) => this.handle(event))
    x.listenTo(x.root, 'SubstructureNotify', 'StructureNotify', 'PropertyChange')
    // The browser is starting already.
    x.client.QueryTree(x.root, (_, { children }) => {
      for (const id of children) this.notice(id)
    })
  }

  /**
   * Stays pending until a window fits, and without a size the first one to come does. Windows are
   * looked at only when something happens to them, so call this before the browser shows its
   * window.
   */
  take(_page: Promise<BrowserPage>, size?: Size): Promise<DressedWindow> {
    return new Promise((resolve) => this.awaited.push({ size, resolve }))
  }

  onScreenChanged(listener: () => void): void {
    this.screenChanged = listener
  }

  end(): void {
    this.x.end()
  }

  private handle(event: XEvent): void {
    const { root } = this.x
    const isNewShape = event.name === 'ShapeNotify'
    const window = this.windows.get(isNewShape ? event.window : event.wid)
    if (window) {
      window.handle(event)
      if (event.name === 'DestroyNotify') this.windows.delete(event.wid)
    } else if (event.name === 'CreateNotify' && event.parent === root && !event.overrideRedirect) {
      this.notice(event.wid)
    } else if (event.wid === root) {
      if (event.name === 'ConfigureNotify' || event.atom === this.x.atom('_NET_WORKAREA')) this.screenChanged()
    } else if (event.name === 'ConfigureNotify' || event.atom === this.x.atom('_MOTIF_WM_HINTS')) {
      this.consider(event.wid)
    }
  }

  private notice(id: number): void {
    // Listening comes before reading; a property written between the two would otherwise go
    // unnoticed.
    this.x.listenTo(id, 'PropertyChange', 'StructureNotify')
    this.consider(id)
  }

  private consider(id: number): void {
    // A window that has closed meanwhile is nobody's.
    this.dressIfAwaited(id).catch(() => {})
  }

  /** The browser tells its wish for a frame, then a size, just before it shows a new window: the last moment to hide it. */
  private async dressIfAwaited(id: number): Promise<void> {
    if (this.awaited.length === 0) return
    const [[owner], wish, { width, height }] = await Promise.all([
      this.x.numbers(id, '_NET_WM_PID'),
      this.x.numbers(id, '_MOTIF_WM_HINTS'),
      answer<Size>((reply) => this.x.client.GetGeometry(id, reply)),
    ])
    // This check must follow the requests, as two runs for one window may overlap. Nothing is
    // awaited from here to `windows.set`, so only the first run dresses it. A missing wish isn't
    // final: its arrival brings the window here again.
    if (owner !== this.browserProcess() || wish.length === 0 || this.windows.has(id)) return
    const scale = this.screen.primary().scaleFactor
    // One pixel of leeway covers rounding: 301 at a scale of 1.5 is 451.5, and both 451 and 452
    // fit.
    const isAbout = (wanted: number, found: number) => Math.abs(wanted * scale - found) <= 1
    // The first fit wins, so takes of equal size are served in the order they came.
    const index = this.awaited.findIndex(
      ({ size }) => !size || (isAbout(size.width, width) && isAbout(size.height, height)),
    )
    if (index < 0) return
    const [awaited] = this.awaited.splice(index, 1)
    const window = new X11Window(this.x, id, this.screen, this.seesAll)
    this.windows.set(id, window)
    // The window must be in `windows` by now, for `handle` passes it the `MapNotify` that settles
    // this promise.
    await window.mapped
    awaited?.resolve(window)
  }
}
