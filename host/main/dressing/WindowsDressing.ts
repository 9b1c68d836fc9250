/*
 * Finds the system window behind a new browser page and hands out a `WindowsWindow` that dresses
 * it. The window is told from its siblings by resizing it through the browser and seeing which one
 * changed. Found windows go into a map, which keeps later searches away from them and lets one
 * timer follow them, the foreground window and the desktop. A page whose window can't be found
 * gets the plain dressing instead.
 */
import { randomInt } from 'node:crypto'
import { setTimeout as wait } from 'node:timers/promises'
import type { Rect, Screen } from '../../types.ts'
import { isSameRect } from '../../windowRules.ts'
import type { BrowserPage } from '../browser/Browser.ts'
import type { DevToolsSession } from '../browser/DevTools.ts'
import { PlainDressing } from './PlainDressing.ts'
import type { DressedWindow, WindowDressing } from './WindowDressing.ts'
import { type Handle, openWindowsCalls, type WindowsCalls } from './WindowsCalls.ts'
import { WindowsPictures } from './WindowsPictures.ts'
import { WindowsWindow } from './WindowsWindow.ts'

const lookEveryMs = 100

/** Dresses the windows of one browser process on Windows. One that can't be found there gets the plain dressing. */
export class WindowsDressing implements WindowDressing {
  readonly pictures: WindowsPictures
  private readonly calls: WindowsCalls
  private readonly browserProcess: () => number
  private readonly screen: Screen
  private readonly plain: PlainDressing
  private readonly windows = new Map<Handle, WindowsWindow>()
  private readonly looking: NodeJS.Timeout
  private screenChanged: () => void = () => {}
  private desktop: Rect[]
  /** The window of another program in which the user has typed last. */
  private typedInto: Handle = 0

  static async open(browserProcess: () => number, screen: Screen): Promise<WindowsDressing> {
    return new WindowsDressing(await openWindowsCalls(), browserProcess, screen)
  }

  private constructor(calls: WindowsCalls, browserProcess: () => number, screen: Screen) {
    this.calls = calls
    this.browserProcess = browserProcess
    this.screen = screen
    this.pictures = new WindowsPictures(calls)
    this.plain = new PlainDressing(this.pictures)
    this.desktop = this.readDesktop()
    this.looking = setInterval(() => this.look(), lookEveryMs)
    // The timer alone doesn't keep the program running.
    this.looking.unref()
  }

  async take(page: Promise<BrowserPage>): Promise<DressedWindow> {
    const { session } = await page
    // A page that fails to open has already rejected to the caller by now; only a failed search or
    // dressing falls back.
    try {
      const id = await this.find(session)
      const window = new WindowsWindow(this.calls, id, session, this.screen, () => this.typedInto)
      // Once in the map it is left out by `unknownWindows`, so a later page can't be given the
      // same window.
      this.windows.set(id, window)
      return window
    } catch (error) {
      console.error('WindowsDressing -> take: a window stays plain', error)
      return this.plain.take(page)
    }
  }

  onScreenChanged(listener: () => void): void {
    this.screenChanged = listener
  }

  displays(): Rect[] {
    return this.calls.displays()
  }

  end(): void {
    clearInterval(this.looking)
  }

  /** The browser doesn't tell which window of the system is whose, but changes the size of the one that is meant. */
  private async find(session: DevToolsSession): Promise<Handle> {
    const { windowId } = await session.send('Browser.getWindowForTarget')
    for (let tries = 0; tries < 20; tries++) {
      const before = this.unknownWindows()
      // A new random size on each try, since a window that already had the size would show no
      // change.
      const bounds = { width: randomInt(400, 600), height: randomInt(400, 600) }
      await session.send('Browser.setWindowBounds', { windowId, bounds })
      const after = this.unknownWindows()
      // Only windows listed both times count, so one that opened in between isn't taken for a
      // resized one. Two pages searching at once can give two changes; then another try follows
      // after 50 ms.
      const changed = [...after.keys()].filter((id) => before.has(id) && !isSameRect(before.get(id)!, after.get(id)!))
      if (changed.length === 1) return changed[0]!
      await wait(50)
    }
    throw new Error('Windows does not list it')
  }

  private unknownWindows(): Map<Handle, Rect> {
    const { calls } = this
    const unknown = calls.all().filter((id) => !this.windows.has(id) && calls.processOf(id) === this.browserProcess())
    return new Map(
      unknown.flatMap((id) => {
        const place = calls.placeOf(id)
        return place ? [[id, place]] : []
      }),
    )
  }

  /** Windows tells other programs nothing of what happens to a window. */
  private look(): void {
    const { calls } = this
    for (const [id, window] of this.windows) {
      // Windows may give the number of a closed window to a new one, which `find` would overlook
      // while it stood in the map.
      if (calls.IsWindow(id)) window.look()
      else this.windows.delete(id)
    }
    const front = calls.GetForegroundWindow()
    // With nothing in front the last window stays. Floating ones are left out, so that `blur` has
    // another window to give the keyboard to.
    if (front && !this.windows.get(front)?.isFloating) this.typedInto = front
    const desktop = this.readDesktop()
    // Both lists hold the screen, then the work area. A task bar of 40 pixels coming at the bottom
    // of 1080 changes only the second height, to 1040.
    if (desktop.every((part, index) => isSameRect(part, this.desktop[index]!))) return
    this.desktop = desktop
    this.screenChanged()
  }

  private readDesktop(): Rect[] {
    const { calls } = this
    return [calls.screen(), calls.workArea()]
  }
}
