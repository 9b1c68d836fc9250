import { Listeners } from '../../Listeners.ts'
import type { PageKind, Table } from '../../types.ts'
import { jsonArguments } from '../../wire.ts'
import type { BrowserPage } from '../browser/Browser.ts'
import { ConnectionEnded, type DevToolsSession } from '../browser/DevTools.ts'
import type { HostPage } from '../types.ts'
import type { PageLink } from './PageLink.ts'
import { worldName } from './pageScript.ts'
import { setOffline } from './setOffline.ts'

type Download = { fileName: string; path: string; state: 'completed' | 'canceled' }

type PageEvents = { loaded: []; navigated: [url: string]; download: [Download] }

interface AskedWindow {
  url: string
  isPopUp: boolean
}

const shortLife = 60_000
/** Milliseconds in which a page answers once its script has been ended. One that still doesn't is busy with drawing. */
const breath = 5000

/** The page in one of the shell's windows. */
export class Page implements HostPage<Table> {
  readonly windowId: string
  readonly kind: PageKind
  readonly session: DevToolsSession
  readonly sessionId: string
  readonly mainFrameId: string
  /** The page that has asked for this one's window. */
  opener: Page | undefined
  readonly link: PageLink
  /** Where the next download goes; the window's downloads take it from here. */
  downloadFolder: string | undefined
  /** On the way to another document, by a link or by main. */
  isNavigating = false
  download: (url: string) => Promise<void> = () => Promise.reject(new Error('The host is not ready'))
  decideNewWindow: (url: string) => 'allow' | 'deny' = () => 'allow'
  private askedWindow: AskedWindow | undefined
  private readonly listeners = new Listeners<PageEvents>()
  private decideUnload: (() => 'allow' | 'cancel') | undefined
  /** Those inside the page, for their downloads. */
  private readonly frames = new Set<string>()
  private readonly emptyAddress: string | undefined
  private address = ''
  /** Where main has sent the page, until a document has come. */
  private destination: string | undefined
  private lastCrash = -Infinity
  /** Past the empty page with which the window came. */
  private isStarted = false
  /** Shows that page, as it also does for a moment after a crash. */
  private isEmpty: boolean

  constructor(windowId: string, kind: PageKind, page: BrowserPage, link: PageLink) {
    this.windowId = windowId
    this.kind = kind
    this.session = page.session
    this.sessionId = page.sessionId
    this.mainFrameId = page.targetId
    this.emptyAddress = page.emptyAddress
    this.isEmpty = page.emptyAddress !== undefined
    this.link = link
    this.watch()
  }

  url(): string {
    return this.address
  }

  holdsFrame(frameId: string): boolean {
    return frameId === this.mainFrameId || this.frames.has(frameId)
  }

  /** Whose wish a download is that begins here. A window that was opened for it alone is of no use and closes. */
  takeDownload(): Page {
    if (this.isStarted || !this.opener) return this
    this.session.tell('Page.close')
    return this.opener
  }

  /** Of the page itself, or of a frame that runs on its own. */
  watchAskedWindows(session: DevToolsSession): void {
    session.on('Page.windowOpen', ({ url, windowFeatures }) => {
      // The browser opens the window before the page can ask for another one, or refuses it without a word.
      this.askedWindow = { url, isPopUp: !windowFeatures.includes('toolbar') }
    })
  }

  /** What the page wants to see in the window that the browser has just opened for it. */
  takeAskedWindow(): AskedWindow | undefined {
    const asked = this.askedWindow
    this.askedWindow = undefined
    return asked
  }

  async load(url: string): Promise<void> {
    const { lastCrash } = this
    this.destination = url
    await this.link.refreshScript()
    // A page that has crashed meanwhile is sent there again.
    if (this.lastCrash !== lastCrash) return
    this.address = url
    this.isNavigating = true
    const { errorText, isDownload } = await this.session.send('Page.navigate', { url })
    // An address that turns out to be a download leaves the page where it is.
    if (isDownload) this.destination = undefined
    if (errorText && errorText !== 'net::ERR_ABORTED') throw new Error(`${url} can't be opened: ${errorText}`)
  }

  async reload(): Promise<void> {
    await this.link.refreshScript()
    this.isNavigating = true
    await this.session.send('Page.reload')
  }

  close(): void {
    this.askUntilDone('Page.close')
  }

  async evaluate<Result>(script: string): Promise<Result> {
    const { result, exceptionDetails } = await this.session.send('Runtime.evaluate', {
      expression: script,
      awaitPromise: true,
      returnByValue: true,
    })
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
    return result.value
  }

  interrupt(): void {
    this.session.tell('Runtime.terminateExecution')
    const end = setTimeout(() => {
      // It goes for good.
      this.lastCrash = performance.now()
      this.session.tell('Page.crash')
    }, breath)
    const goOn = () => clearTimeout(end)
    this.session.send('Runtime.evaluate', { expression: '0' }).then(goOn, goOn)
  }

  send(name: string | number, ...args: unknown[]): void {
    this.link.send({ type: 'message', name: String(name), args: jsonArguments(args) })
  }

  onLoaded(listener: () => void): void {
    this.listeners.on('loaded', listener)
  }

  onceNavigated(listener: (url: string) => void): void {
    this.listeners.once('navigated', listener)
  }

  onNewWindow(decide: (url: string) => 'allow' | 'deny'): void {
    this.decideNewWindow = decide
  }

  onUnload(decide: () => 'allow' | 'cancel'): void {
    this.decideUnload = decide
  }

  /** Main decides when the page may go. */
  get isGuarded(): boolean {
    return this.decideUnload !== undefined
  }

  /** Whether the page may go, now that it guards its unloading. */
  mayUnload(): boolean {
    return this.decideUnload?.() !== 'cancel'
  }

  saveNextDownloadTo(folder: string): void {
    this.downloadFolder = folder
  }

  onDownload(listener: (download: Download) => void): void {
    this.listeners.on('download', listener)
  }

  downloaded(download: Download): void {
    this.listeners.emit('download', download)
  }

  async print(): Promise<void> {
    await this.evaluate('print()')
  }

  async toPdf(): Promise<Uint8Array> {
    const { data } = await this.session.send('Page.printToPDF', { printBackground: true, preferCSSPageSize: true })
    return Buffer.from(data, 'base64')
  }

  /** Sends the result of a page's call, or why it failed. */
  answer(call: number, result: Promise<unknown>): void {
    result.then(
      (value) => this.link.tell({ type: 'answer', call, value }),
      (error: Error) => this.link.tell({ type: 'answer', call, error: error.message, details: { ...error } }),
    )
  }

  /** For documents that bring no title of their own. */
  setDefaultTitle(title: string): void {
    const source = `addEventListener('DOMContentLoaded', () => { document.title ||= ${JSON.stringify(title)} })`
    this.session.tell('Page.addScriptToEvaluateOnNewDocument', { source, worldName })
  }

  /** Stands behind the page until its own styles have come. Until the page has drawn, the browser shows white. */
  async drawBackground(color: string): Promise<void> {
    const [r, g, b] = [1, 3, 5].map((at) => Number.parseInt(color.slice(at, at + 2), 16))
    this.session.tell('Emulation.setDefaultBackgroundColorOverride', { color: { r: r!, g: g!, b: b! } })
    // The browser has a picture of the page once it has drawn it.
    await this.session.send('Page.captureScreenshot', { format: 'jpeg' })
  }

  setOffline(offline: boolean): void {
    setOffline(this.session, offline)
  }

  private watch(): void {
    const { session } = this
    session.tell('Page.enable')
    session.tell('Inspector.enable')
    session.on('Inspector.targetCrashed', () => this.bringBack())
    session.on('Page.frameRequestedNavigation', ({ frameId }) => {
      if (frameId === this.mainFrameId) this.isNavigating = true
    })
    // A reload or an address that the browser itself was given asks nobody first.
    session.on('Page.frameStartedNavigating', ({ frameId, navigationType }) => {
      if (frameId === this.mainFrameId && !/same/i.test(navigationType)) this.isNavigating = true
    })
    session.on('Page.frameStoppedLoading', ({ frameId }) => {
      if (frameId === this.mainFrameId) this.isNavigating = false
    })
    session.on('Page.frameNavigated', ({ frame }) => {
      const url = frame.url + (frame.urlFragment ?? '')
      if (frame.id !== this.mainFrameId) return
      const wasEmpty = this.isEmpty
      this.isEmpty = url === this.emptyAddress
      if (this.isEmpty) return
      // Back would lead there, and leave its user before a blank window.
      if (wasEmpty) this.askUntilDone('Page.resetNavigationHistory')
      this.isStarted = true
      this.navigated(url)
    })
    session.on('Page.frameAttached', ({ frameId }) => this.frames.add(frameId))
    session.on('Page.frameDetached', ({ frameId, reason }) => reason === 'remove' && this.frames.delete(frameId))
    session.on('Page.navigatedWithinDocument', ({ frameId, url }) => {
      if (frameId === this.mainFrameId) this.navigated(url)
    })
    session.on('Page.loadEventFired', () => {
      if (!this.isStarted) return
      // A page may guard its unloading only after a touch of the user; ours count as touched.
      session.tell('Runtime.evaluate', { expression: 'void 0', userGesture: true })
      this.listeners.emit('loaded')
    })
  }

  /** Between two documents the browser refuses some commands, so it is asked again. */
  private askUntilDone(method: 'Page.close' | 'Page.resetNavigationHistory', triesLeft = 100): void {
    this.session.send(method).catch((error: Error) => {
      if (error instanceof ConnectionEnded) return
      if (triesLeft > 0) setTimeout(() => this.askUntilDone(method, triesLeft - 1), 50).unref()
      else console.error(`Page -> ${method} "${this.windowId}"`, error)
    })
  }

  /** After a crash. A page that crashes again at once would do so for ever, and nobody could close it: its window goes. */
  private bringBack(): void {
    console.error(`Page -> the page of the window "${this.windowId}" has crashed`)
    const isHopeless = performance.now() - this.lastCrash < shortLife
    this.lastCrash = performance.now()
    this.link.disconnect()
    if (isHopeless) this.session.tell('Page.close')
    else if (this.destination === undefined) this.session.tell('Page.reload')
    else this.sendAgain(this.destination)
  }

  /**
   * A reload would bring back the document before, or none. An empty page comes first: on it the new process hears what
   * the lost one has missed, and the document begins with all of it.
   */
  private sendAgain(url: string): void {
    const revived = this.session.send('Page.navigate', { url: this.emptyAddress ?? 'about:blank' })
    revived
      .then(() => this.load(url))
      .catch((error) => {
        if (!(error instanceof ConnectionEnded)) console.error(`Page -> sendAgain "${this.windowId}"`, error)
      })
  }

  private navigated(url: string): void {
    this.destination = undefined
    this.address = url
    this.listeners.emit('navigated', url)
  }
}
