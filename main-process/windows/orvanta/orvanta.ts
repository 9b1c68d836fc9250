import { logService } from '#common/LogService.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import { OWN_PAGES } from '#host/main/ownPages.ts'
import type { PageKind } from '#host/types.ts'
import type { Shell } from '../../shell.ts'
import type { Desk } from '../Desk.ts'
import { relayBuilderCommands } from './builderCommands.ts'
import { PrintWindow } from './PrintWindow.ts'
import { type OpenOrvantaOptions, WebAppWindows } from './WebAppWindows.ts'

/** What the shell's own pages may open. */
export interface WebAppWindowService {
  openOrvanta(options: OpenOrvantaOptions): Promise<void>
  closeOrvanta(): Promise<boolean>
  closeAll(): Promise<boolean>
}

const webPages: PageKind[] = ['offline', 'whiteboard', 'session', 'provider', 'online']

/** Opens the web application's windows for the pages, and ends them. */
export function registerOrvanta(shell: Shell, desk: Desk): void {
  const { messages, services, system, windows } = shell
  const webApp = new WebAppWindows(shell)
  services.provide<WebAppWindowService>('web-app-windows', ['shell'], () => ({
    openOrvanta: (options) => webApp.openOrvanta(options),
    closeOrvanta: () => webApp.closeOrvanta(),
    closeAll: () => webApp.closeAll(),
  }))
  // A school's page could name any address, and the window would trust it.
  messages.on('entity-open', (_, request) => webApp.openEntity(request).catch(logFailure), OWN_PAGES)
  relayBuilderCommands(shell)
  desk.closeWebApp = (isMeant) => webApp.closeAll(isMeant)
  messages.on('signed-in', () => webApp.closeSignInPage(), ['shell'])
  messages.on(
    'web-app-close',
    ({ kind, windowId }) => {
      if (kind === 'online' && windowId === WINDOW_ID.ORVANTA) webApp.closeOrvanta().catch(logFailure)
      else windows.get(windowId)?.close()
    },
    webPages,
  )
  messages.on('provider-login-result', (sender, { code, error }) => {
    const window = windows.get(WINDOW_ID.ORVANTA)
    // No other window knows how the sign-in at a provider has ended.
    if (!window || sender.windowId !== window.id || sender.kind !== 'provider') return
    const state = new URL(sender.url()).searchParams.get('state') ?? undefined
    window.close()
    windows.get('wheel')?.page.send('provider-login-finish', { code, error, providerId: webApp.lastProvider, state })
  })
  messages.on('video-play', (_, { url }) => system.openExternal(url), ['online'])
  messages.on(
    'assessment-print',
    ({ windowId }, { hash }) => PrintWindow.handlePrint(shell, hash, windowId).catch(logFailure),
    OWN_PAGES,
  )
}

/** Pages that send a message hear no answer. */
function logFailure(error: unknown): void {
  logService.error('orvanta -> a window could not be opened', error)
}
