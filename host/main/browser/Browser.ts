import { type ChildProcess, spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Readable, Writable } from 'node:stream'
import { pathToFileURL } from 'node:url'
import type { Protocol } from 'devtools-protocol'
import { DevTools, type DevToolsSession } from './DevTools.ts'
import { browserSwitches, firstPreferences, type SwitchOptions } from './switches.ts'

export interface BrowserPage {
  session: DevToolsSession
  sessionId: string
  targetId: string
  openerId: string | undefined
}

/** The browser process that carries all windows. It starts with one empty window, which the first caller gets. */
export class Browser {
  readonly program: string
  readonly devTools: DevTools
  readonly ended: Promise<void>
  private readonly process: ChildProcess
  private readonly again: () => void
  private readonly awaited: Array<(page: BrowserPage) => void> = []
  private unasked: (page: BrowserPage) => void = () => {}

  static async start(program: string, folder: string, options: SwitchOptions): Promise<Browser> {
    const preferences = join(options.profile, 'Default/Preferences')
    if (!existsSync(preferences)) {
      await mkdir(join(options.profile, 'Default'), { recursive: true })
      await writeFile(preferences, JSON.stringify(firstPreferences))
    }
    const emptyPage = join(folder, 'window.html')
    await writeFile(emptyPage, '<!doctype html><title>Orvanta Desktop</title>')
    const args = [...browserSwitches(options), `--app=${pathToFileURL(emptyPage)}${emptyMark}`]
    // The browser would keep its notes of crashes among those of the user's own one.
    const env = { ...process.env, BREAKPAD_DUMP_LOCATION: join(options.profile, 'Crashes') }
    return new Browser(program, args, env)
  }

  private constructor(program: string, args: string[], env: NodeJS.ProcessEnv) {
    this.program = program
    // In a process group of its own, so that Ctrl+C in a terminal reaches main alone, which ends the browser in order.
    const detached = process.platform !== 'win32'
    this.process = spawn(program, args, { stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'], env, detached })
    this.again = () => {
      const joining = args.filter((arg) => !arg.startsWith('--remote-debugging-'))
      spawn(program, joining, { stdio: 'ignore', env }).on('error', (error) => console.error('Browser -> again', error))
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
  }

  get processId(): number {
    return this.process.pid ?? 0
  }

  /** The next page that appears; call it before the browser is asked for one. */
  nextPage(): Promise<BrowserPage> {
    return new Promise((resolve) => this.awaited.push(resolve))
  }

  /**
   * Opens an empty window: from a page of ours, which takes a moment, or by another start of the browser. It may run in
   * its opener's process, which is there already.
   */
  async openWindow(opener: DevToolsSession | undefined, sharesProcess: boolean): Promise<void> {
    const expression = sharesProcess ? openRelatedWindow : openEmptyWindow
    if (opener) await opener.send('Runtime.evaluate', { expression, userGesture: true })
    else this.again()
  }

  /** A page has opened a window by itself. */
  onUnaskedPage(listener: (page: BrowserPage) => void): void {
    this.unasked = listener
  }

  async quit(): Promise<void> {
    this.devTools.browser.tell('Browser.close')
    const late = setTimeout(() => this.process.kill('SIGKILL'), 5000)
    await this.ended
    clearTimeout(late)
  }

  private attach({ sessionId, targetInfo }: Protocol.Target.AttachedToTargetEvent): void {
    const { targetId, openerId } = targetInfo
    const page = { session: this.devTools.session(sessionId), sessionId, targetId, openerId }
    const take = this.awaited.shift() ?? this.unasked
    take(page)
  }
}

/** Ends the address of the empty page with which a window starts, until main gives it its own. */
export const emptyMark = '#host'

const openEmptyWindow = `void window.open('about:blank${emptyMark}', '_blank', 'popup,noopener,width=100,height=100')`
/** Related or not, the pages don't reach each other. */
const openRelatedWindow = `void (window.open('about:blank${emptyMark}', '_blank', 'popup,width=100,height=100').opener = null)`
