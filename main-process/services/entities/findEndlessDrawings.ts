import { spawn } from 'node:child_process'
import { createRequire } from 'node:module'
import { withinLimits } from '#common/files/withinLimits.ts'

/** Only a program of its own can be stopped in the middle of a drawing. It gets the bytes: from a path, they could name other files. */
const PROGRAM = `process.once('message', async ([library, paths]) => {
  const sharp = require(library)
  process.send('ready')
  for (const path of paths) {
    const drawing = sharp(require('fs').readFileSync(path), { unlimited: true }).resize({ width: 1024, height: 1024, fit: 'inside' })
    process.send(await drawing.raw().toBuffer().then(() => true, () => false))
  }
  process.disconnect()
})`

/** Milliseconds for one. An honest drawing takes a tenth of a second. */
const PATIENCE = 10_000
/** Milliseconds for all. What isn't drawn by then counts as endless. */
const LONGEST = 30_000
const LIMITS = { work: 30, memory: 1_500_000 }

/** Those of the SVG files that can't be drawn in time: one of a kilobyte can ask for a hundred million circles. */
export async function findEndlessDrawings(paths: string[]): Promise<string[]> {
  const endless: string[] = []
  const end = performance.now() + LONGEST
  let rest = paths
  while (rest.length > 0 && performance.now() < end) {
    const drawn = await draw(rest)
    endless.push(...rest.slice(0, drawn.length + 1).filter((_, place) => !drawn[place]))
    rest = rest.slice(drawn.length + 1)
  }
  return [...endless, ...rest]
}

/** Whether each could be drawn, up to the one at which the program was stopped. */
function draw(paths: string[]): Promise<boolean[]> {
  const [program = '', ...values] = withinLimits([process.execPath, '-e', PROGRAM], LIMITS)
  const child = spawn(program, values, { stdio: ['ignore', 'ignore', 'ignore', 'ipc'], windowsHide: true })
  const told: unknown[] = []
  const timer = setTimeout(() => child.kill('SIGKILL'), PATIENCE)
  child.on('message', (message) => {
    told.push(message)
    timer.refresh()
  })
  child.send([createRequire(import.meta.url).resolve('sharp'), paths])
  return new Promise<boolean[]>((resolve, reject) => {
    child.on('error', reject).on('close', () => {
      if (told.length > 0) resolve(told.slice(1).map(Boolean))
      else reject(new Error('The program that draws has not started'))
    })
  }).finally(() => clearTimeout(timer))
}
