import { appendFileSync, mkdirSync, renameSync, statSync } from 'node:fs'
import { dirname } from 'node:path'
import { logService } from '#common/LogService.ts'
import { OWN_PAGES } from '#host/main/ownPages.ts'
import type { Shell } from '../shell.ts'

const sizeLimit = 1_048_576

/** What a page's log needs of main. */
export interface LogSink {
  write(line: string): void
}

/** All processes write into this one file. When it is full, it makes room and remains once as `.old`. */
export function keepLog({ services }: Pick<Shell, 'services'>, file: string): void {
  mkdirSync(dirname(file), { recursive: true })
  const write = (line: string) => {
    try {
      if ((statSync(file, { throwIfNoEntry: false })?.size ?? 0) >= sizeLimit) renameSync(file, `${file}.old`)
      appendFileSync(file, `${line.replaceAll('\n', '\\n')}\n`)
    } catch (error) {
      process.stderr.write(`The log can't be written to ${file}: ${error}\n${line}\n`)
    }
  }
  logService.writeTo(write)
  services.provide<LogSink>('log', [...OWN_PAGES, 'session', 'provider'], () => ({
    write: (line) => write(String(line)),
  }))
}

/** The host tells its troubles to the terminal, which a start from the menu doesn't have. */
export function logTerminal(): void {
  for (const level of ['error', 'warn'] as const) {
    const tell = console[level]
    console[level] = (...args) => {
      tell(...args)
      logService[level](...args)
    }
  }
}
