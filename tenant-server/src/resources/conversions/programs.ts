import { spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { delimiter, join } from 'node:path'
import { EndlessApart } from '../../work/EndlessApart.ts'
import { endFirst } from '../../work/endFirst.ts'
import { Turns } from '../../work/Turns.ts'

/** The paths of the programs that convert files. A school may have neither. */
export interface Converters {
  office?: string
  flipchart?: string
}

const LONGEST_RUN = 120_000
const IS_WINDOWS = process.platform === 'win32'

/** Each conversion takes a core and much memory. One that a student has sent may take minutes, and holds up no teacher. */
const turns = new Turns(2, { ofEach: 1, ofLearners: 1 })
/** A slow computer takes half as long to start the program. */
const apart = new EndlessApart(20_000)

/** Gives a conversion its turn among those of whoever waits for it and all others', and a folder that goes when it has ended. */
export function inTurnWithFolder<Result>(
  convert: (folder: string, ...stop: AbortSignal[]) => Promise<Result>,
): Promise<Result> {
  return apart.take(turns, async (...stop) => {
    const folder = await mkdtemp(join(tmpdir(), 'orvanta-conversion-'))
    try {
      return await convert(folder, ...stop)
    } finally {
      await rm(folder, { recursive: true, force: true, maxRetries: 3 })
    }
  })
}

/**
 * Runs a program without a shell, and gives the code that it has ended with by itself. One that takes too long is ended
 * with all that it has started, and like one that crashes it has none. It fails when the program can't be started.
 *
 * Its temporary files lie in `folder`. What draws the PostScript in a document lets that read all of theirs.
 */
export function runProgram(
  program: string,
  values: string[],
  folder: string,
  ...signals: AbortSignal[]
): Promise<number | null> {
  for (const signal of signals) signal.throwIfAborted()
  const env = { ...process.env, TMPDIR: folder, TMP: folder, TEMP: folder }
  const child = spawn(program, values, { env, stdio: 'ignore', detached: !IS_WINDOWS, windowsHide: true })
  endFirst(child)
  const end = () => (IS_WINDOWS || !child.pid ? child.kill('SIGKILL') : process.kill(-child.pid, 'SIGKILL'))
  const timer = setTimeout(end, LONGEST_RUN)
  for (const signal of signals) signal.addEventListener('abort', end)
  // Nobody else would end it in the middle of its work.
  process.on('exit', end)
  return new Promise<number | null>((resolve, reject) => {
    child.on('error', reject).on('exit', (code) => {
      const aborted = signals.find((signal) => signal.aborted)
      if (aborted) reject(aborted.reason)
      else resolve(code)
    })
  }).finally(() => {
    clearTimeout(timer)
    process.off('exit', end)
    for (const signal of signals) signal.removeEventListener('abort', end)
  })
}

export function findOnPath(program: string): string | undefined {
  const folders = process.env.PATH?.split(delimiter).filter(Boolean) ?? []
  return folders.map((folder) => join(folder, IS_WINDOWS ? `${program}.exe` : program)).find(existsSync)
}
