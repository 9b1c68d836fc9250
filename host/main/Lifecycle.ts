import type { Server } from 'node:net'
import type { AppInfo, Flags } from '../types.ts'
import type { SharedState } from './SharedState.ts'
import { claimInstance } from './singleInstance.ts'
import type { App } from './types.ts'

/** The life of the application: one instance, its start, and an end that may be held up. */
export class Lifecycle implements App {
  readonly info: AppInfo
  readonly launchArgs = process.argv.slice(2)
  readonly ended: Promise<void>
  isQuitting = false
  private readonly state: SharedState
  private readonly start: () => Promise<void>
  private readonly stop: () => Promise<void>
  private readonly beforeQuit: Array<(quit: { hold(): void }) => void> = []
  private readonly allClosed: Array<() => void> = []
  private instance: Server | undefined
  private resolveEnded: () => void = () => {}

  constructor(info: AppInfo, state: SharedState, start: () => Promise<void>, stop: () => Promise<void>) {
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
    const start = { args: this.launchArgs, workingFolder: process.cwd() }
    this.instance = await claimInstance(this.info.paths.userData, start, (later) =>
      onLater(later.args, later.workingFolder),
    )
    return this.instance !== undefined
  }

  ready(): Promise<void> {
    return this.start()
  }

  /** A plain program gets its files as arguments on every system, so the listener has nothing to hear. */
  onOpenFile(): void {}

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
    let isHeld = false
    const quit = { hold: () => (isHeld = true) }
    for (const listener of this.beforeQuit) listener(quit)
    // A listener that held the quit may have asked for it again already.
    if (isHeld || this.isQuitting) return
    this.isQuitting = true
    void this.end()
  }

  private async end(): Promise<void> {
    await this.stop()
    this.instance?.close()
    this.resolveEnded()
  }
}
