/*
 * Lets a test steer a running shell through a local socket and read back what the shell would have
 * shown or opened. Requests arrive as JSON with a method name and arguments, and `answer` calls
 * that method on this object. Dialog answers are queued by the test and taken by the shell;
 * notices and opened targets go the other way and pile up until the end.
 */
import { readFile } from 'node:fs/promises'
import type { Server } from 'node:net'
import { join } from 'node:path'
import { listenAt, socketAddress } from '../localSocket.ts'
import type { TestRequests } from '../testing.ts'
import type { Notice } from './HostSystem.ts'

export interface TestControlsOptions {
  dataFolder: string
  profile: string
  setOffline(offline: boolean): void
  openFile(path: string): void
}

/** What scenarios prepare and read in a running shell. Nothing of it stands open unless the shell was started for a test. */
export class TestControls implements TestRequests {
  isOffline = false
  private readonly options: TestControlsOptions
  /**
   * Wrapped in objects, so that a prepared answer of undefined can be told from having none
   * prepared.
   */
  private readonly dialogAnswers: Array<{ value: number | string | undefined }> = []
  private readonly shownNotices: Notice[] = []
  private readonly openedTargets: string[] = []
  private server: Server | undefined

  constructor(options: TestControlsOptions) {
    this.options = options
  }

  async start(): Promise<void> {
    // Stays undefined when another process already listens at this address; `end` then has nothing
    // to close.
    this.server = await listenAt(socketAddress(this.options.dataFolder, 'test'), (text) => this.answer(text))
  }

  end(): void {
    this.server?.close()
  }

  takeDialogAnswer(): { value: number | string | undefined } | undefined {
    // Oldest first: after `answerDialog(1)` and `answerDialog(2)`, the first dialog gets 1.
    return this.dialogAnswers.shift()
  }

  takeNotice(notice: Notice): void {
    this.shownNotices.push(notice)
  }

  takeOpened(target: string): void {
    this.openedTargets.push(target)
  }

  async browserAddress(): Promise<string> {
    // Only the first line of this file is the port; what follows is dropped.
    const [port] = (await readFile(join(this.options.profile, 'DevToolsActivePort'), 'utf8')).split('\n')
    return `http://127.0.0.1:${port}`
  }

  answerDialog(value?: number | string): void {
    this.dialogAnswers.push({ value })
  }

  notices(): Notice[] {
    return this.shownNotices
  }

  opened(): string[] {
    return this.openedTargets
  }

  setOffline(offline: boolean): void {
    this.isOffline = offline
    this.options.setOffline(offline)
  }

  openFile(path: string): void {
    this.options.openFile(path)
  }

  private async answer(text: string): Promise<string> {
    const { name, args }: { name: keyof TestRequests; args: never[] } = JSON.parse(text)
    try {
      const call = this[name] as (...args: never[]) => unknown
      // Waits for methods that return promises. A result of undefined leaves no `value` in the
      // JSON, so the asker gets `{}`.
      return JSON.stringify({ value: await call.apply(this, args) })
    } catch (error) {
      // A failed call still gets an answer, as text under `error`.
      return JSON.stringify({ error: String(error) })
    }
  }
}
