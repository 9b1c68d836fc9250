import { type ChildProcess, spawn } from 'node:child_process'
import { randomUUID } from 'node:crypto'
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Readable, Writable } from 'node:stream'
import { pathToFileURL } from 'node:url'
import type { Protocol } from 'devtools-protocol'
import type { Size } from '../../types.ts'
import { DevTools, type DevToolsSession } from './DevTools.ts'
import { preparePreferences } from './preparePreferences.ts'
import { browserSwitches, type SwitchOptions } from './switches.ts'
import { untilProfileIsFree } from './untilProfileIsFree.ts'

/** In milliseconds. Even on the slowest computer the first window is there sooner. */
const LONGEST_START = 120_000

export interface BrowserPage {
  session: DevToolsSession
  sessionId: string
  targetId: string
  openerId: string | undefined
  /** The empty page with which a window of main's comes; a window that a page has opened has none. */
  emptyAddress: string | undefined
}

/** The browser process that carries all windows. */
export class Browser {
  readonly program: string
  readonly devTools: DevTools
  readonly ended: Promise<void>
  /** The empty window with which the browser starts. */
  readonly firstPage: Promise<BrowserPage>
  private readonly process: ChildProcess
  private readonly emptyPage: string
  private readonly startAgain: (emptyAddress: string) => void
  /** Further starts, each of which ends once it has handed its window over. */
  private readonly starts = new Set<ChildProcess>()
  private isEnding = false
  /** Main's own windows that are to come, by the addresses of their empty pages. Nobody else can guess these. */
  private readonly awaited = new Map<string, (page: BrowserPage) => void>()
  /** What each page of ours has just asked the browser to open for main. */
  private readonly asked = new Map<string, string>()
  private takePopUp: (page: BrowserPage) => void = () => {}

  static async start(program: string, folder: string, options: SwitchOptions): Promise<Browser> {
    await mkdir(options.profile, { recursive: true })
    const emptyPage = join(folder, 'window.html')
    await writeFile(emptyPage, '<!doctype html><title>Orvanta Desktop</title>')
    await untilProfileIsFree(options.profile)
    // Without them the browser starts all the same.
    const preferences = join(options.profile, 'Default/Preferences')
    await preparePreferences(preferences).catch((error) => console.warn('Browser -> preparePreferences', error))
    // The browser would keep its notes of crashes among those of the user's own one.
    const env = { ...process.env, BREAKPAD_DUMP_LOCATION: join(options.profile, 'Crashes') }
    return new Browser(program, browserSwitches(options), env, pathToFileURL(emptyPage).href)
  }

  private constructor(program: string, switches: string[], env: NodeJS.ProcessEnv, emptyPage: string) {
    this.program = program
    this.emptyPage = emptyPage
    const first = newAddress(emptyPage)
    this.firstPage = this.expect(first)
    // In a process group of its own, so that Ctrl+C in a terminal reaches main alone, which ends the browser in order.
    const detached = process.platform !== 'win32'
    const stdio = ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'] as const
    this.process = spawn(program, [...switches, `--app=${first}`], { stdio: [...stdio], env, detached })
    this.startAgain = (address) => {
      if (this.isEnding) return
      const joining = switches.filter((name) => !name.startsWith('--remote-debugging-'))
      const start = spawn(program, [...joining, `--app=${address}`], { stdio: 'ignore', env })
      this.starts.add(start)
      start.on('exit', () => this.starts.delete(start))
      start.on('error', (error) => console.error('Browser -> startAgain', error))
    }
    this.ended = new Promise((resolve) => {
      this.process.on('exit', () => resolve())
      this.process.on('error', (error) => {
        console.error('Browser -> start', error)
        resolve()
      })
    })
    this.devTools = new DevTools(this.process.stdio[3] as Writable, this.process.stdio[4] as Readable)
    this.devTools.browser.on('Target.attachedToTarget', (attached) => this.attach(attached))
    this.devTools.browser.tell('Target.setAutoAttach', {
      autoAttach: true,
      waitForDebuggerOnStart: true,
      flatten: true,
      filter: [{ type: 'page' }],
    })
    // The page's own session doesn't tell why it has crashed.
    this.devTools.browser.on('Target.targetCrashed', ({ status, errorCode }) =>
      console.error(`Browser -> a page's process has ended: ${status} ${errorCode}`),
    )
    this.devTools.browser.tell('Target.setDiscoverTargets', { discover: true, filter: [{ type: 'page' }] })
  }

  get processId(): number {
    return this.process.pid ?? 0
  }

  /**
   * Opens an empty window for main: from a page of ours, which takes a moment, or by another start of the browser. It may
   * run in its opener's process, which is there already. Fails when the opener goes before it has heard the wish.
   */
  openWindow(opener: DevToolsSession | undefined, size: Size, sharesProcess: boolean): Promise<BrowserPage> {
    const address = newAddress(opener ? 'about:blank' : this.emptyPage)
    const page = this.expect(address)
    if (!opener) {
      this.startAgain(address)
      return page
    }
    const features = `popup,width=${size.width},height=${size.height}`
    // Related or not, the pages don't reach each other.
    const expression = sharesProcess
      ? `void (window.open('${address}', '_blank', '${features}').opener = null)`
      : `void window.open('${address}', '_blank', '${features},noopener')`
    const asked = opener.send('Runtime.evaluate', { expression, userGesture: true })
    asked.catch(() => this.awaited.delete(address))
    return Promise.race([page, asked.then(() => page)])
  }

  /** A page has opened a window by itself. */
  onPopUp(listener: (page: BrowserPage) => void): void {
    this.takePopUp = listener
  }

  /** Fails where the rules of a managed computer let nobody steer the browser: its window would stay empty for ever. */
  async untilRefused(): Promise<never> {
    await new Promise((resolve) => setTimeout(resolve, LONGEST_START).unref())
    throw new Error(
      `The rules of this computer keep Orvanta from using ${this.program}. OPERATING.md tells what they must allow.`,
    )
  }

  async quit(): Promise<void> {
    this.isEnding = true
    // One that found nobody to hand over to would stay, with an empty window, and keep the next shell from starting.
    for (const start of this.starts) start.kill()
    this.devTools.browser.tell('Browser.close')
    const late = setTimeout(() => this.process.kill('SIGKILL'), 5000)
    await this.ended
    clearTimeout(late)
  }

  private expect(emptyAddress: string): Promise<BrowserPage> {
    return new Promise((resolve) => this.awaited.set(emptyAddress, resolve))
  }

  private attach({ sessionId, targetInfo }: Protocol.Target.AttachedToTargetEvent): void {
    const { targetId, openerId, openerFrameId, url } = targetInfo
    const session = this.devTools.session(sessionId)
    // A new window tells its opener, but no address. The opener has told that one just before.
    session.on('Page.windowOpen', (wish) => {
      if (this.awaited.has(wish.url)) this.asked.set(targetId, wish.url)
      else this.asked.delete(targetId)
    })
    // A frame, which may be somebody else's, opens windows beside the page around it.
    const isByPage = openerId !== undefined && openerId === openerFrameId
    const address = (isByPage ? this.asked.get(openerId) : url) ?? ''
    const take = this.awaited.get(address)
    if (isByPage) this.asked.delete(openerId)
    this.awaited.delete(address)
    const page = { session, sessionId, targetId, openerId, emptyAddress: take && address }
    if (take) take(page)
    else this.takePopUp(page)
  }
}

function newAddress(emptyPage: string): string {
  return `${emptyPage}#${randomUUID()}`
}
