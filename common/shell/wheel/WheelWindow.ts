/*
 * Opens the wheel's window hidden and passes the paths of files to its page. Paths that come
 * before the page has loaded for the first time wait in a queue; after that they go straight to
 * the page as messages. Showing, hiding, moving and sizing keep no reference to the window but
 * look it up by its id at each call, and do nothing while there is none.
 */
import type { HostWindow } from '#host/main/types.ts'
import type { ManagedWindow, Point } from '#host/types.ts'
import type { Shell } from '#main-process/shell.ts'
import { logService } from '../../LogService.ts'
import { application, type ShellWindowManager } from '../application.ts'
import { beforeUsersClose } from '../beforeUsersClose.ts'
import type { Messages } from '../messages.ts'
import { shellPageUrl } from '../shellPageUrl.ts'
import { hideWindow, showWindow } from '../windowUtils.ts'
import { COLLAPSED_SIZE, EXPANDED_SIZE } from './sizes.ts'
import { shapeOf } from './views.ts'

const id = 'wheel'

type MainWindows = Pick<Shell['windows'], 'get'>

/** The wheel's window: made by main, moved and sized by the pages too. */
class WheelWindowController {
  /** Those that were opened before there was a wheel to take them. */
  private readonly waiting: string[] = []
  /**
   * Once true it stays true, also while the page loads again, so the queue is used only before the
   * first load.
   */
  private isReady = false

  async init(shell: Shell, filePath: string): Promise<HostWindow<Messages>> {
    const { app, windows } = shell
    const existing = windows.get(id)
    if (existing) return existing
    logService.info('WheelWindow -> init')
    const { bounds, workArea } = windows.screen.primary()
    // The window is only 90 wide but starts 250 from the right and lower edges of the work area,
    // so its ring has room. With a work area 1920 wide from 0, x is 1670 and the centre 1715;
    // expanded, it reaches from 1590 to 1840.
    const wheel = await windows.open(id, shellPageUrl('wheel'), {
      kind: 'shell',
      title: 'Orvanta',
      width: COLLAPSED_SIZE,
      height: COLLAPSED_SIZE,
      x: bounds.x + workArea.width - EXPANDED_SIZE,
      y: bounds.y + workArea.height - EXPANDED_SIZE,
      frame: false,
      alwaysOnTop: true,
      shape: shapeOf({ name: 'hub' }, { width: COLLAPSED_SIZE, height: COLLAPSED_SIZE }),
      hidden: true,
    })
    // The path from the start goes first, then the waiting ones in the order of their arrival. The
    // queue isn't emptied, which does no harm because this listener runs only once.
    onFirstLoad(wheel, () => {
      for (const path of [filePath, ...this.waiting]) wheel.page.send('user-selected-file', path)
      this.isReady = true
    })
    beforeUsersClose(shell, wheel, () => wheel.page.send('quit-wish'))
    wheel.onClosed(() => app.quit())
    return wheel
  }

  /** Opens a file that a later start of the application names, or the system. */
  handleFileOpen(windows: MainWindows, path: string): void {
    if (!path) return
    logService.info('Opening file', path)
    if (this.isReady) windows.get(id)?.page.send('user-selected-file', path)
    else this.waiting.push(path)
  }

  /**
   * The position counts only if the window was hidden rather than parked, and neither coordinate
   * is 0. A hidden window shown without one is centred.
   */
  show(manager?: ShellWindowManager, position?: Point): void {
    showWindow(id, manager, position)
  }

  hide(manager?: ShellWindowManager): void {
    hideWindow(id, manager)
  }

  collapse({ width, height } = { width: COLLAPSED_SIZE, height: COLLAPSED_SIZE }): void {
    this.resize(width, height)
  }

  expandWheel({ width, height } = { width: EXPANDED_SIZE, height: EXPANDED_SIZE }): void {
    this.resize(width, height)
  }

  /** Sets the size around the window's centre. */
  resize(width: number, height: number): void {
    // Expanding from 90 to 250 moves an x of 100 to 100 + 45 - 125 = 20, and collapsing brings it
    // back to 100, so the hub stays under the pointer.
    const wheel = this.getHandler()
    if (!wheel) return
    const bounds = wheel.getBounds()
    wheel.setBounds({
      x: bounds.x + bounds.width / 2 - width / 2,
      y: bounds.y + bounds.height / 2 - height / 2,
      width,
      height,
    })
  }

  move(x: number, y: number): void {
    this.getHandler()?.setBounds({ x, y })
  }

  getHandler(): ManagedWindow | undefined {
    return application().windows.get(id)
  }
}

export const WheelWindow = new WheelWindowController()

/** A page that comes back after a crash goes on where it was. */
export function onFirstLoad(window: HostWindow<Messages>, listener: () => void): void {
  let isLoaded = false
  window.page.onLoaded(() => {
    if (!isLoaded) listener()
    isLoaded = true
  })
}
