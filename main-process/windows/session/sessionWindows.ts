import { shellPageUrl } from '#common/shell/shellPageUrl.ts'
import { STRIP_WIDTH, stripShape, windowHeight } from '#common/shell/stripSizes.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import { wheelDisplay } from '#common/shell/windowUtils.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { Turns } from '#host/Turns.ts'
import type { Shell } from '../../shell.ts'
import { closeWindow } from '../closeWindow.ts'
import { guardSession } from '../guardSession.ts'
import { bridgeOptions } from '../orvanta/bridges.ts'
import { webAppAddress } from '../orvanta/webAppAddress.ts'
import { keepStripClear } from './keepStripClear.ts'

/** The two windows of a class session: the school's page that holds it, and the strip that shows its code. */
export interface SessionWindowsService {
  /** In place of the page that is open. `wish` is the route's last part: which session the page opens. */
  openSession(tenant: string, wish: string): Promise<void>
  closeSession(): Promise<void>
  openStrip(): Promise<void>
}

export function registerSessionWindows(shell: Shell): void {
  const { app, services, windows } = shell
  /** Of two quick wishes for one window, the second has to find what the first has done. */
  const turns = new Turns()

  async function closeSession(): Promise<void> {
    const window = windows.get(WINDOW_ID.SESSION)
    if (!window) return
    // Its page refuses to go otherwise.
    app.setFlag('changingUrl', true)
    windows.events.emit('session-url-changing')
    await closeWindow(window)
    app.setFlag('changingUrl', false)
  }

  async function openSession(tenant: string, wish: string): Promise<void> {
    await closeSession()
    const address = webAppAddress({ tenant, route: `${ROUTES.LESSON_PRESENTER_SESSION_MANAGER}/${wish}` })
    const window = await windows.open(WINDOW_ID.SESSION, address, {
      ...bridgeOptions(shell, 'session', tenant),
      ...wheelDisplay(windows).workArea,
      title: 'Orvanta',
      frame: false,
      hidden: true,
    })
    guardSession(shell, window)
  }

  async function openStrip(): Promise<void> {
    if (windows.get(WINDOW_ID.CONNECTION)) return
    const { workArea } = wheelDisplay(windows)
    const strip = await windows.open(WINDOW_ID.CONNECTION, shellPageUrl('connections'), {
      kind: 'shell',
      title: 'Connections',
      x: workArea.x + workArea.width - STRIP_WIDTH,
      y: workArea.y,
      width: STRIP_WIDTH,
      height: windowHeight,
      frame: false,
      alwaysOnTop: true,
      skipTaskbar: true,
      // Who presses its buttons goes on typing, or turning slides, where they were.
      focusable: false,
      shape: stripShape(windowHeight),
    })
    keepStripClear(shell, strip)
  }

  services.provide<SessionWindowsService>('session-windows', ['shell'], () => ({
    openSession: (tenant, wish) => turns.take(() => openSession(tenant, wish)),
    closeSession: () => turns.take(closeSession),
    openStrip: () => turns.take(openStrip),
  }))
}
