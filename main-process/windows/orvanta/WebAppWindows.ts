import { logService } from '#common/LogService.ts'
import { ASSESSMENT_PLAYER_ROUTE, BUILDER_ROUTE_OF } from '#common/shell/BUILDER_ROUTES.ts'
import { beforeUsersClose } from '#common/shell/beforeUsersClose.ts'
import { i18n } from '#common/shell/i18n.ts'
import type { EntityOpenRequest, Messages } from '#common/shell/messages.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import { bringToWheel, isBesideWheel, isWindowOnTop, stampWindow, wheelDisplay } from '#common/shell/windowUtils.ts'
import type { HostPage, HostWindow } from '#host/main/types.ts'
import { NotificationService } from '../../services/NotificationService.ts'
import type { Shell } from '../../shell.ts'
import { replaceWindow } from '../replaceWindow.ts'
import { bridgeOptions } from './bridges.ts'
import { type WebAppPlace, webAppAddress } from './webAppAddress.ts'

export interface OpenOrvantaOptions extends WebAppPlace {
  windowId?: string
  /** Replaces an open window instead of hiding or showing it. */
  reload?: boolean
  /** Never hides an open window. */
  staysShown?: boolean
  /** The id of the outside provider whose sign-in the window shows. */
  provider?: string
  frame?: boolean
  width?: number
  height?: number
  alwaysOnTop?: boolean
  /** Lets the page open windows as it likes. */
  ignoreNavigation?: boolean
}

const offlineRoutes = [...Object.values(BUILDER_ROUTE_OF), ASSESSMENT_PLAYER_ROUTE]

const entityRoutes: Record<string, string> = { ...BUILDER_ROUTE_OF, 'play-assessment': ASSESSMENT_PLAYER_ROUTE }

/** Milliseconds. A slow board is busy for a while with a large lesson, whose page still has its question to ask. */
const PATIENCE = 20_000

/** The windows that show the web application: the school's, or the copy on this computer. */
export class WebAppWindows {
  /** The id of the provider whose sign-in was opened last. */
  lastProvider: string | undefined
  private readonly shell: Shell

  constructor(shell: Shell) {
    this.shell = shell
  }

  /** Opens a window, or hides or shows the one that is open. */
  async openOrvanta(options: OpenOrvantaOptions): Promise<void> {
    const { windows } = this.shell
    const { windowId = WINDOW_ID.ORVANTA, reload = false, staysShown = false } = options
    // One that lies under the whiteboard isn't seen, nor one on another display.
    const isOnTop = isWindowOnTop(windowId, windows) && isBesideWheel(windowId, windows)
    stampWindow(windowId, windows)
    const window = windows.get(windowId)
    // What was typed there is somebody's, also when its place is needed for a sign-in.
    if (reload && windowId === WINDOW_ID.ORVANTA && !isSignInPage(window) && !(await this.closeOrvanta())) return
    if (reload || window?.isClosing || isSignInPage(window))
      await replaceWindow(this.shell, windowId, () => this.open(windowId, options))
    else if (!window) await this.open(windowId, options)
    else if (isOnTop && !staysShown && !(await isMinimised(window))) window.hide()
    else {
      bringToWheel(window, windows)
      window.show()
      window.restore()
      window.focus()
    }
  }

  /** What was opened to get a password or an account has served, or was given up. */
  closeSignInPage(): void {
    const window = this.shell.windows.get(WINDOW_ID.ORVANTA)
    if (isSignInPage(window)) window?.close()
  }

  /** Its page may first ask what to do with what was typed. False when the teacher stays with it. */
  async closeOrvanta(): Promise<boolean> {
    const window = this.shell.windows.get(WINDOW_ID.ORVANTA)
    return !window || this.leave(window)
  }

  /** The same for all windows that it has opened beside its own, or for those that are meant. */
  async closeAll(isMeant: (window: object) => boolean = () => true): Promise<boolean> {
    const { windows } = this.shell
    const others = windows.all().filter(({ id, page }) => page.kind === 'online' && id !== WINDOW_ID.ORVANTA)
    for (const window of [...others, windows.get(WINDOW_ID.ORVANTA)])
      if (window && isMeant(window) && !(await this.leave(window))) return false
    return true
  }

  private async leave(window: HostWindow<Messages>): Promise<boolean> {
    stampWindow(window.id, this.shell.windows)
    window.show()
    window.restore()
    window.focus()
    const ask = () => window.page.evaluate<boolean>('globalThis.mayLeavePage?.() ?? true')
    // A page that has gone meanwhile asks nothing.
    const mayGo = !(await answers(window)) || (await ask().catch(() => true))
    if (mayGo) window.close()
    return mayGo
  }

  /** The school's web application, or one of the offline builders for an entity that was unpacked on this computer. */
  openEntity({ isOnline, type = '', tenant, containerFolder, staysShown }: EntityOpenRequest): Promise<void> {
    if (isOnline) return this.openOrvanta({ tenant, route: '', staysShown })
    const route = `${entityRoutes[type] ?? BUILDER_ROUTE_OF.lesson}/${containerFolder}`
    return this.openOrvanta({ route, windowId: WINDOW_ID.BUILDER, reload: true })
  }

  private async open(windowId: string, options: OpenOrvantaOptions): Promise<HostWindow<Messages>> {
    const { provider, route, tenant, frame = false, alwaysOnTop = false, ignoreNavigation = false } = options
    const { windows } = this.shell
    const { workArea } = wheelDisplay(windows)
    const { width = workArea.width, height = workArea.height } = options
    const address = webAppAddress(options)
    if (provider) this.lastProvider = provider
    const isOffline = offlineRoutes.some((name) => route.includes(name))
    const window = await windows.open(windowId, address, {
      ...bridgeOptions(this.shell, provider ? 'provider' : isOffline ? 'offline' : 'online', tenant),
      title: 'Orvanta',
      x: workArea.x,
      y: workArea.y,
      width: Math.min(width, workArea.width),
      height: Math.min(height, workArea.height),
      frame,
      alwaysOnTop,
    })
    if (windowId === WINDOW_ID.BUILDER) {
      beforeUsersClose(this.shell, window, () => windows.get('wheel')?.page.send('builder-closing'))
      window.onClosed(() => windows.get('wheel')?.page.send('builder-closed'))
    }
    if (windowId === WINDOW_ID.ORVANTA) {
      const tellWheel = () => windows.get('wheel')?.page.send('web-app-changed')
      tellWheel()
      window.page.onLoaded(tellWheel)
      window.onClosed(tellWheel)
    }
    if (window.page.kind === 'online') {
      const logFailure = (error: unknown) => logService.error('WebAppWindows -> closeOrvanta', error)
      beforeUsersClose(this.shell, window, () => this.closeOrvanta().catch(logFailure))
    }
    // No bar of a browser's tells of it here.
    window.page.onDownload(({ fileName, state }) => {
      const { downloaded, notDownloaded } = i18n.notifications
      if (state === 'completed') this.shell.system.notify({ title: downloaded, message: fileName })
      else new NotificationService(this.shell).notify({ ...notDownloaded, subtitle: fileName })
    })
    if (!ignoreNavigation) window.page.onNewWindow((url) => this.decideNewWindow(window.page, address, url))
    return window
  }

  /** Files are downloaded, and other sites belong to the user's own browser. */
  private decideNewWindow(page: HostPage<Messages>, address: string, url: string): 'allow' | 'deny' {
    if (/isDownloadable=true|forceSave=true/.test(url)) {
      page.download(url).catch((error) => logService.error('WebAppWindows -> download', error))
      return 'deny'
    }
    // An empty one is led on by the page, as to a cloud's sign-in.
    if (url === 'about:blank' || hostName(url) === hostName(address)) return 'allow'
    this.shell.system.openExternal(url)
    return 'deny'
  }
}

/** A page that hangs can ask nothing, and must not keep its window open: what it is busy with is ended. */
export async function answers(window: HostWindow<Messages>): Promise<boolean> {
  const isAnswered = await isTrue(window, 'true', PATIENCE)
  if (!isAnswered) window.page.interrupt()
  return isAnswered
}

/** Only the page knows what the user has done by the task bar. */
const isMinimised = (window: HostWindow<Messages>) => isTrue(window, 'document.hidden', 500)

/** Not for a page that doesn't answer in time. */
function isTrue({ page }: HostWindow<Messages>, expression: string, patience: number): Promise<boolean> {
  const late = new Promise<false>((resolve) => setTimeout(resolve, patience, false).unref())
  return Promise.race([page.evaluate<boolean>(expression).catch(() => false), late])
}

function isSignInPage(window: HostWindow<Messages> | undefined): boolean {
  return window?.page.kind === 'provider'
}

function hostName(address: string): string {
  return URL.canParse(address) ? new URL(address).hostname : ''
}
