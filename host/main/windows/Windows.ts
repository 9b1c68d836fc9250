import { randomInt, randomUUID } from 'node:crypto'
import { readFile } from 'node:fs/promises'
import { createScreen } from '../../createScreen.ts'
import { Listeners } from '../../Listeners.ts'
import { withCorners } from '../../pixels.ts'
import { Turns } from '../../Turns.ts'
import type {
  AppInfo,
  Display,
  Emitter,
  PageKind,
  Screen,
  SharedData,
  Size,
  Table,
  WindowOptions,
} from '../../types.ts'
import { centred, centredOver, homeAt } from '../../windowRules.ts'
import { type FromPage, jsonArguments, type WindowState } from '../../wire.ts'
import type { Browser, BrowserPage } from '../browser/Browser.ts'
import { ConnectionEnded, type DevToolsSession } from '../browser/DevTools.ts'
import type { DressedWindow, WindowDressing } from '../dressing/WindowDressing.ts'
import { OWN_PAGES } from '../ownPages.ts'
import type { SharedState } from '../SharedState.ts'
import type { MainWindowManager } from '../types.ts'
import { Page } from './Page.ts'
import { PageLink } from './PageLink.ts'
import { isAllowed, worldName } from './pageScript.ts'
import { setOffline } from './setOffline.ts'
import { Window } from './Window.ts'
import { watchLinks } from './watchLinks.ts'
import { withoutBrowserHabits } from './withoutBrowserHabits.ts'

/** What the windows need of the rest of the host. */
export interface WindowsOptions {
  info: AppInfo
  state: SharedState
  /** The application's own files, as a `file:` address. */
  appFiles: string
  /** Names of shared values that only pages of ours change. */
  ownValues: readonly string[]
  /** What the others may say and move beside their own window. */
  foreignRights: ForeignRights
  /** A new page, before its first document loads. */
  prepare(page: Page): void
  /** A message or a call from a page. */
  receive(page: Page, message: FromPage & { type: 'message' | 'call' }): void
  /** Hands an address that no window can show to the user's own programs. */
  openExternal(url: string): void
  /** The user has dropped a file on a page. */
  fileGiven(path: string): void
  allClosed(): void
  /** The browser has ended while windows were open. */
  browserLost(): void
}

/** What pages from elsewhere may do to ours. */
export interface ForeignRights {
  /** Names of events, and of messages to other pages. */
  names: readonly string[]
  /** Ids of windows that they may show, place and hide. */
  windows: readonly string[]
}

const usualSize: Size = { width: 800, height: 600 }

/** On this computer; the browser goes by the ending of its name. */
const scriptlessFile = /^file:\/\/\/[^/?#][^?#]*\.(pdf|png|jpe?g|gif|webp)([?#]|$)/i

/** All windows of the application, with the values and events that they share. */
export class Windows implements MainWindowManager<Table, Table> {
  readonly shared: SharedData
  readonly events: Emitter<Table>
  readonly screen: Screen
  private readonly options: WindowsOptions
  private readonly windows = new Map<string, Window>()
  /** By their sessions; those of pop-ups too, which are no windows of the application. */
  private readonly pages = new Map<string, Page>()
  private readonly opening = new Map<string, Promise<Window>>()
  private readonly listeners = new Listeners()
  private browser: Browser | undefined
  private dressing: WindowDressing | undefined
  /** The browser starts with an empty window; the first that is opened takes it. */
  private spare: Promise<[BrowserPage, DressedWindow]> | undefined
  private readonly turns = new Turns()

  constructor(options: WindowsOptions) {
    this.options = options
    const { state } = options
    this.shared = {
      get: (key) => state.get(`shared:${key}`),
      set: (key, value) => state.set(`shared:${key}`, value),
    }
    this.screen = createScreen(() => state.displays)
    this.events = {
      on: (name, listener) => this.listeners.on(name, listener),
      once: (name, listener) => this.listeners.once(name, listener),
      off: (name, listener) => this.listeners.off(name, listener),
      emit: (name, ...args) => this.emit(String(name), args),
    }
  }

  /** From now on windows can open. */
  async use(browser: Browser, dressing: WindowDressing): Promise<void> {
    this.browser = browser
    this.dressing = dressing
    const page = browser.firstPage
    this.spare = Promise.all([page, dressing.take(page)])
    browser.onPopUp((popUp) => this.takePopUp(popUp))
    browser.devTools.browser.on('Target.detachedFromTarget', ({ sessionId }) => this.forget(sessionId))
    browser.devTools.closed.then(() => this.loseBrowser())
    // With the permission a page learns whether there is a microphone.
    const permission = { permission: { name: 'microphone' }, setting: 'granted' as const, origin: 'file:///' }
    browser.devTools.browser.tell('Browser.setPermission', permission)
    // The window manager tells once it has moved what it found in the way: also when the browser knew the displays before.
    dressing.onScreenChanged(() => this.followScreen().then(() => this.bringHome()))
    await untilEnd(browser, Promise.race([page, browser.untilRefused()]))
    await this.readScreen()
  }

  get(id: string): Window | undefined {
    return this.windows.get(id)
  }

  all(): Window[] {
    return [...this.windows.values()]
  }

  open(id: string, url: string, options: WindowOptions): Promise<Window> {
    const known = this.windows.get(id)
    if (known) return Promise.resolve(known)
    const onItsWay = this.opening.get(id)
    if (onItsWay) return onItsWay
    const opening = this.create(id, url, options).finally(() => this.opening.delete(id))
    this.opening.set(id, opening)
    return opening
  }

  /** The page that holds the frame, pop-ups included. */
  pageOfFrame(frameId: string): Page | undefined {
    return [...this.pages.values()].find((page) => page.holdsFrame(frameId))
  }

  /** Cuts all pages from the network, or connects them again. */
  setOffline(offline: boolean): void {
    for (const page of this.pages.values()) page.setOffline(offline)
  }

  /**
   * A page from a file may read all of the user's files, and so may the empty one on which the browser would run a
   * script's address. Lessons and schools can name either, so of foreign files only those without scripts are shown.
   */
  private canShow(url: string): boolean {
    if (/^(https?|blob|data|about):/i.test(url)) return true
    if (!URL.canParse(url)) return false
    return isAllowed(url, [this.options.appFiles]) || scriptlessFile.test(new URL(url).href)
  }

  private async create(id: string, url: string, options: WindowOptions): Promise<Window> {
    if (!this.canShow(url)) throw new Error(`No window may show ${url}`)
    const bridge = options.bridge === undefined ? undefined : await readFile(options.bridge, 'utf8')
    const [browserPage, dressed] = await this.takeWindow(options.kind)
    const state = this.firstState(options)
    const page = this.createPage(id, browserPage, options, bridge)
    if (options.backgroundColor) await page.drawBackground(options.backgroundColor)
    const window = new Window(page, dressed, state, this.options.state, this.screen, options.frame ?? false)
    this.windows.set(id, window)
    dressed.dress(
      {
        frame: options.frame ?? false,
        alwaysOnTop: state.alwaysOnTop,
        skipTaskbar: options.skipTaskbar ?? false,
        focusable: options.focusable ?? true,
        shape: options.shape ?? null,
        background: options.backgroundColor,
      },
      state.bounds,
      state.visible,
    )
    // The caller adds its listeners first; then the page loads.
    setImmediate(() => {
      page.load(url).catch((error) => {
        // The window may have been closed at once.
        if (!(error instanceof ConnectionEnded)) console.error(`Windows -> open "${id}"`, error)
      })
    })
    return window
  }

  /** One after the other, for the display can't tell apart the windows of several starts of the browser. */
  private takeWindow(kind: PageKind): Promise<[BrowserPage, DressedWindow]> {
    return this.turns.take(() => {
      const { browser, dressing, spare } = this
      if (!browser || !dressing) throw new Error('No window can open before the host is ready')
      this.spare = undefined
      return untilEnd(browser, spare ?? this.openWindow(browser, dressing, kind))
    })
  }

  /** By way of a page of ours, and once more when that page was just going or changing: nobody has heard the question. */
  private async openWindow(
    browser: Browser,
    dressing: WindowDressing,
    kind: PageKind,
  ): Promise<[BrowserPage, DressedWindow]> {
    const opener = this.all().find((window) => isOurs(window.page) && !window.isClosing)?.page
    const size = unusualSize()
    // The small pages of the shell share one process; those that work hard have one each.
    const page = browser.openWindow(opener?.session, size, kind === 'shell' && opener?.kind === 'shell')
    try {
      return await Promise.all([page, dressing.take(page, opener && size)])
    } catch (error) {
      // With its last window, or as a whole, the browser has ended too.
      const isOpenerGone = opener && !this.pages.has(opener.sessionId) && this.windows.size > 0
      if (error instanceof ConnectionEnded && !isOpenerGone) throw error
      return this.openWindow(browser, dressing, kind)
    }
  }

  private firstState(options: WindowOptions): WindowState {
    const { workArea } = this.screen.primary()
    const { width = usualSize.width, height = usualSize.height, x, y } = options
    const middle = centred({ width, height }, workArea)
    const bounds = options.center ? middle : { ...middle, x: x ?? middle.x, y: y ?? middle.y }
    const home = homeAt(bounds, this.screen.displays())
    return { bounds, home, visible: !options.hidden, alwaysOnTop: options.alwaysOnTop ?? false }
  }

  private createPage(id: string, browserPage: BrowserPage, options: WindowOptions, bridge: string | undefined): Page {
    const { info, state, appFiles } = this.options
    const isApart = options.kind === 'online'
    const link = new PageLink(
      browserPage.session,
      {
        mainFrameId: browserPage.targetId,
        allowed: [appFiles, ...(options.bridgeOrigins ?? [])],
        bridge,
        port: () => ({ windowId: id, kind: options.kind, info, values: isApart ? state.basics() : state.all() }),
      },
      (message) => this.receive(page, message),
    )
    const page = new Page(id, options.kind, browserPage, link)
    if (isOurs(page) || page.kind === 'session') {
      const source = withoutBrowserHabits({ keepsTools: info.isDevelopment })
      page.session.tell('Page.addScriptToEvaluateOnNewDocument', { source, worldName })
    }
    if (options.title) page.setDefaultTitle(options.title)
    if (!isApart) state.add(link)
    this.pages.set(page.sessionId, page)
    const watchNewWindows = (session: DevToolsSession) => {
      page.watchAskedWindows(session)
      watchLinks(session, (url) => page.decideNewWindow(url) === 'allow' && this.openPopUp(page, url))
    }
    watchNewWindows(page.session)
    page.session.on('Target.attachedToTarget', ({ sessionId, targetInfo }) => {
      if (targetInfo.type !== 'iframe') return
      // A frame from elsewhere runs on its own.
      const frame = page.session.child(sessionId)
      frame.tell('Page.enable')
      frame.tell('Runtime.enable')
      watchNewWindows(frame)
    })
    this.options.prepare(page)
    page.session.tell('Runtime.runIfWaitingForDebugger')
    return page
  }

  private receive(page: Page, message: FromPage): void {
    const { state, foreignRights } = this.options
    if (page.kind === 'online' && !isForMain(message)) return
    if (!isOurs(page) && !mayTell(page, message, foreignRights)) {
      console.warn(`Windows -> receive: the page of "${page.windowId}" may not do this`, message.type)
      // The page has changed its own copy already.
      if (message.type === 'window') state.confirm(`window:${message.id}`, { by: page.link, number: message.write })
      return
    }
    switch (message.type) {
      case 'event':
        this.emit(message.name, message.args, page)
        break
      case 'share': {
        const write = { by: page.link, number: message.write }
        if (isOurs(page) || !this.options.ownValues.includes(message.key))
          state.set(`shared:${message.key}`, message.value, write)
        else state.confirm(`shared:${message.key}`, write)
        break
      }
      case 'window':
        this.windows.get(message.id)?.act(message.action)
        state.confirm(`window:${message.id}`, { by: page.link, number: message.write })
        break
      case 'screen':
        this.followScreen()
        break
      case 'path':
        page.answer(message.call, this.takeFile(page, message.file))
        break
      case 'message':
        if (message.to === undefined) this.options.receive(page, message)
        else this.windows.get(message.to)?.page.send(message.name, ...message.args)
        break
      case 'call':
        this.options.receive(page, message)
    }
  }

  private async takeFile(page: Page, file: number): Promise<string> {
    const path = await page.link.pathOfFile(file)
    this.options.fileGiven(path)
    return path
  }

  private emit(name: string, args: unknown[], from?: Page): void {
    for (const { page } of this.all()) {
      if (page !== from && page.kind !== 'online') page.link.tell({ type: 'event', name, args: jsonArguments(args) })
    }
    this.listeners.emit(name, ...args)
  }

  /** A page has opened a window by itself; until it is decided on, it stands still. */
  private takePopUp(popUp: BrowserPage): void {
    const opener = this.pageOfFrame(popUp.openerId ?? '')
    const asked = opener?.takeAskedWindow()
    const isAllowed = asked !== undefined && opener?.decideNewWindow(asked.url) === 'allow'
    if (isAllowed && asked.isPopUp) {
      this.createPage(`pop-up-${popUp.targetId}`, popUp, { kind: 'online' }, undefined).opener = opener
      return
    }
    // It can close only when it runs. Its request must fail, for some addresses serve only once; one that is merely held
    // would go on its way when the window closes.
    popUp.session.tell('Network.enable', {})
    setOffline(popUp.session, true)
    popUp.session.tell('Runtime.runIfWaitingForDebugger')
    this.browser?.devTools.browser.tell('Target.closeTarget', { targetId: popUp.targetId })
    // The browser would show it as a tab among all its own bars.
    if (isAllowed) this.openPopUp(opener, asked.url)
  }

  private openPopUp(opener: Page, url: string): void {
    if (!this.canShow(url)) {
      this.options.openExternal(url)
      return
    }
    const over = this.windows.get(opener.windowId)?.getBounds()
    const bounds = centredOver(usualSize, over, this.screen)
    this.open(`pop-up-${randomUUID()}`, url, { ...bounds, kind: 'online', frame: true }).then(
      ({ page }) => (page.opener = opener),
      (error) => console.error('Windows -> openPopUp', error),
    )
  }

  private forget(sessionId: string): void {
    const page = this.pages.get(sessionId)
    if (!page) return
    this.pages.delete(sessionId)
    this.options.state.remove(page.link)
    const window = this.windows.get(page.windowId)
    if (window?.page !== page) return
    this.windows.delete(window.id)
    this.options.state.set(`window:${window.id}`, undefined)
    window.closed()
    if (this.windows.size === 0 && this.opening.size === 0) this.options.allClosed()
  }

  /** The browser has ended. Windows that it didn't close before are gone all the same. */
  private loseBrowser(): void {
    if (this.windows.size > 0) this.options.browserLost()
    for (const sessionId of [...this.pages.keys()]) this.forget(sessionId)
  }

  /** The display may tell before the browser has heard of it, so that pages tell too. */
  private followScreen(): Promise<void> {
    return this.readScreen().catch((error) => console.error('Windows -> readScreen', error))
  }

  private async readScreen(): Promise<void> {
    // Any page can tell; one that is just closing leaves it to the next.
    for (const { session } of [...this.pages.values(), ...(await this.sparePage())]) {
      try {
        this.takeDisplays(withCorners(await displaysOf(session), this.dressing?.displays?.() ?? []))
        return
      } catch (error) {
        if (!(error instanceof ConnectionEnded)) throw error
      }
    }
  }

  private takeDisplays(displays: Display[]): void {
    const { state } = this.options
    if (JSON.stringify(displays) === JSON.stringify(state.displays)) return
    state.set('displays', displays)
    this.bringHome()
  }

  private bringHome(): void {
    for (const window of this.all()) window.goHome()
  }

  private async sparePage(): Promise<BrowserPage[]> {
    return this.spare ? [(await this.spare)[0]] : []
  }
}

/** What the browser is to bring, unless it ends before. */
function untilEnd<Result>(browser: Browser, awaited: Promise<Result>): Promise<Result> {
  const end = browser.ended.then(() => {
    throw new Error(`The browser ${browser.program} has ended before it showed a window. Start it by hand to see why.`)
  })
  return Promise.race([awaited, end])
}

/** By which the display tells a window of ours from those that pages open. The browser shrinks what a screen can't hold. */
function unusualSize(): Size {
  return { width: randomInt(120, 400), height: randomInt(120, 400) }
}

/** The first display, then the others. */
async function displaysOf(session: DevToolsSession): Promise<Display[]> {
  const { screenInfos } = await session.send('Emulation.getScreenInfos')
  const firstOnes = screenInfos.filter(({ isPrimary }) => isPrimary)
  return [...new Set([...firstOnes, ...screenInfos])].map((screen) => ({
    id: screen.id,
    bounds: { x: screen.left, y: screen.top, width: screen.width, height: screen.height },
    workArea: { x: screen.availLeft, y: screen.availTop, width: screen.availWidth, height: screen.availHeight },
    scaleFactor: screen.devicePixelRatio,
  }))
}

/** Pages that may open a window for main: none whose scripts come from elsewhere. */
function isOurs(page: Page): boolean {
  return OWN_PAGES.includes(page.kind)
}

/** Not for other pages, and nothing that changes what they share. Main decides on each of these by itself. */
function isForMain(message: FromPage): boolean {
  return message.type === 'call' || (message.type === 'message' && message.to === undefined)
}

/** Whether a page from elsewhere may do this. Of its own window it has every say, and it alone may close that. */
export function mayTell({ windowId }: Pick<Page, 'windowId'>, message: FromPage, rights: ForeignRights): boolean {
  switch (message.type) {
    case 'event':
      return rights.names.includes(message.name)
    case 'message':
      return message.to === undefined || rights.names.includes(message.name)
    case 'window': {
      const isHarmless = !['close', 'freeze', 'setShape'].includes(message.action.do)
      return message.id === windowId || (isHarmless && rights.windows.includes(message.id))
    }
    default:
      return true
  }
}
