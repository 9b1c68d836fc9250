import { execFile, spawn } from 'node:child_process'
import type { System } from './types.ts'

export interface Notice {
  title: string
  message: string
}

export interface HostSystemOptions {
  /** Shows a notice on the user's desktop. */
  notify(notice: Notice): void
  /** Hands an address or a folder to the user's own programs. */
  open(target: string): void
}

const openable = ['http:', 'https:', 'mailto:']

/** The user's own programs: browser, file manager and whatever runs beside the shell. */
export class HostSystem implements System {
  private readonly options: HostSystemOptions

  constructor(options: HostSystemOptions) {
    this.options = options
  }

  openExternal(url: string): void {
    if (!URL.canParse(url) || !openable.includes(new URL(url).protocol)) {
      console.warn('HostSystem -> openExternal: refused', url)
      return
    }
    this.options.open(new URL(url).href)
  }

  openFolder(path: string): void {
    this.options.open(path)
  }

  openFile(path: string): void {
    this.options.open(path)
  }

  run(program: string, args: string[]): Promise<{ code: number; stdout: string; stderr: string }> {
    return new Promise((resolve, reject) => {
      const child = execFile(program, args, { maxBuffer: 64 * 1024 * 1024 }, (error, stdout, stderr) => {
        // A program that has ended tells a number, even when it has failed.
        if (error && typeof error.code !== 'number') reject(error)
        else resolve({ code: child.exitCode ?? 0, stdout, stderr })
      })
    })
  }

  notify(notice: Notice): void {
    this.options.notify(notice)
  }
}

/** Opens an address or a folder with the program that the user has chosen for it. */
export function openWithSystem(target: string): void {
  const [program, ...args] = openers[process.platform] ?? ['xdg-open']
  spawn(program!, [...args, target], { stdio: 'ignore', detached: true })
    .on('error', (error) => console.error('openWithSystem', error))
    .unref()
}

const openers: Partial<Record<NodeJS.Platform, string[]>> = {
  darwin: ['open'],
  // No command line of its own reads the address, so none of its signs can start anything else.
  win32: ['rundll32', 'url.dll,FileProtocolHandler'],
}
