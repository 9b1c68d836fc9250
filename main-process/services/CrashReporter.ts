/*
 * Writes a crash as a JSON file below the user data folder, and sends such files to a service in a
 * later run. initCrashReporter has to be called first: it checks the address, starts to listen for
 * uncaught exceptions and sends what is left from before. The folder is the only link between
 * noting and sending, so a note outlives the process that wrote it.
 */
import { mkdirSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { logService } from '#common/LogService.ts'
import type { Shell } from '../shell.ts'

/** Notes a crash of main on the disk, and sends the note when the application runs again. */
export class CrashReporter {
  private readonly shell: Pick<Shell, 'app' | 'net'>
  private readonly folder: string
  private isWatching = false

  constructor(shell: Pick<Shell, 'app' | 'net'>) {
    this.shell = shell
    this.folder = join(shell.app.info.paths.userData, 'crashes')
  }

  /** Reports go to the service of this base address from now on. */
  initCrashReporter(base: string): void {
    const address = `${base}/crash-report`
    if (!address.startsWith('https://')) {
      logService.warn('CrashReporter -> initCrashReporter: reports are sent over https only, not to', address)
      return
    }
    // The monitor event only observes, so the process still ends as it would have; note therefore
    // writes synchronously. A second listener would note each crash twice.
    if (!this.isWatching) process.on('uncaughtExceptionMonitor', (error) => this.note(error))
    this.isWatching = true
    this.send(address).catch((error) => logService.error('CrashReporter -> send', error))
  }

  private note(error: unknown): void {
    const { version, platform, arch } = this.shell.app.info
    const product = { productName: 'Orvanta Desktop', companyName: 'Kestrion', version, platform, arch }
    mkdirSync(this.folder, { recursive: true })
    const report = { ...product, ...describeError(error) }
    FileSystemUtils.writeFileSync(join(this.folder, `${Date.now()}.json`), JSON.stringify(report))
  }

  private async send(address: string): Promise<void> {
    await FileSystemUtils.ensureFolder(this.folder)
    for (const name of readdirSync(this.folder).filter((name) => name.endsWith('.json'))) {
      const file = join(this.folder, name)
      const { status } = await this.shell.net.request({ url: address, json: await FileSystemUtils.readJSONFile(file) })
      // Ends the loop, so this note and those after it stay on the disk for the next call.
      if (status < 200 || status > 299) throw new Error(`${address} answered ${status}`)
      await FileSystemUtils.removeDirectory(file)
    }
  }
}

/** Without the message and the folders, which can name the teacher, students and files. */
export function describeError(error: unknown): { name: string; places: string[] } {
  if (!(error instanceof Error)) return { name: typeof error, places: [] }
  // Keeps the function and the last part of the path: at load (/a/b/main.js:12:7) becomes load
  // main.js:12:7.
  const places = [...(error.stack ?? '').matchAll(/^ {4}at (?:([\w$.<> ]+) \()?.*?([^/\\(]+:\d+:\d+)\)?$/gm)]
  return { name: error.name, places: places.map(([, name = '', place]) => `${name} ${place}`.trim()) }
}
