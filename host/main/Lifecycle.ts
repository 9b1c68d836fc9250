import { mkdir } from 'node:fs/promises'
import type { Server } from 'node:net'
import { ask, listenAt, socketAddress } from '../localSocket.ts'
import type { AppInfo, Flags } from '../types.ts'
import type { SharedState } from './SharedState.ts'
import type { App } from './types.ts'

interface LaterStart {
  args: string[]
  workingFolder: string
}

/** The life of the application: one instance, its start, and an end that may be held up. */
export class Lifecycle implements App {
  readonly info: AppInfo
  readonly launchArgs = process.argv.slice(2)
  readonly ended: Promise<void>
  isQuitting = false
  /** From the first wish to quit on, which may be held up but not taken back. */
  private isLeaving = false
  private readonly state: SharedState
  private readonly start: (meanwhile: () => Promise<unknown>) => Promise<void>
  private readonly stop: () => Promise<void>
  private readonly beforeQuit: Array<(quit: { hold(): void }) => void> = []
  private readonly allClosed: Array<() => void> = []
  private readonly openFileListeners: Array<(path: string) => void> = []
  private instance: Server | undefined
  private starting: Promise<void> | undefined
  private resolveEnded: () => void = () => {}

  constructor(info: AppInfo, state: SharedState, start: Lifecycle['start'], stop: () => Promise<void>) {
    this.info = info
    this.state = state
    this.start = start
    this.stop = stop
    this.ended = new Promise((resolve) => (this.resolveEnded = resolve))
  }

  get flags(): Flags {
    return this.state.flags
  }

  setFlag<Name extends keyof Flags>(name: Name, value: Flags[Name]): void {
    this.state.set('flags', { ...this.flags, [name]: value })
  }

  async requestSingleInstance(onLater: (args: string[], workingFolder: string) => void): Promise<boolean> {
    const { userData } = this.info.paths
    await mkdir(userData, { recursive: true })
    const address = socketAddress(userData, 'instance')
    const start: LaterStart = { args: this.launchArgs, workingFolder: process.cwd() }
    for (;;) {
      this.instance = await listenAt(address, async (text) => {
        if (this.isLeaving) {
          // Whoever starts it again meanwhile wants it, so that one waits and takes its place.
          await this.ended
          return ''
        }
        const { args, workingFolder }: LaterStart = JSON.parse(text)
        onLater(args, workingFolder)
        return 'taken'
      })
      if (this.instance) return true
      if ((await ask(address, JSON.stringify(start))) === 'taken') return false
    }
  }

  ready(meanwhile: () => Promise<unknown> = async () => {}): Promise<void> {
    this.starting = this.start(meanwhile)
    return this.starting
  }

  onOpenFile(listener: (path: string) => void): void {
    this.openFileListeners.push(listener)
  }

  /** A program without a bundle of its own gets files as arguments, on macOS too; only scenarios ask in this way. */
  openFile(path: string): void {
    for (const listener of this.openFileListeners) listener(path)
  }

  onBeforeQuit(listener: (quit: { hold(): void }) => void): void {
    this.beforeQuit.push(listener)
  }

  onAllWindowsClosed(listener: () => void): void {
    this.allClosed.push(listener)
  }

  windowsClosed(): void {
    if (!this.isQuitting) for (const listener of this.allClosed) listener()
  }

  quit(): void {
    if (this.isQuitting) return
    this.isLeaving = true
    let isHeld = false
    const quit = { hold: () => (isHeld = true) }
    for (const listener of this.beforeQuit) listener(quit)
    // A listener that held the quit may have asked for it again already.
    if (isHeld || this.isQuitting) return
    this.isQuitting = true
    void this.end()
  }

  private async end(): Promise<void> {
    // What has just begun to start can be ended only when it stands; why it failed is told by `ready`.
    await this.starting?.catch(() => {})
    await this.stop()
    this.instance?.close()
    this.resolveEnded()
  }
}
