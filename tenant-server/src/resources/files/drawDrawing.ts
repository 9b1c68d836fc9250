import { mkdtemp, readFile, rm, stat } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { withinLimits } from '#common/files/withinLimits.ts'
import { Failures } from '../../work/Failures.ts'
import { Turns } from '../../work/Turns.ts'
import { runProgram } from '../conversions/programs.ts'

/** In seconds and kilobytes. An honest drawing takes one second, and most of that to start the program. */
const LIMITS = { work: 5, memory: 1_500_000 }
/** Seconds for a detailed map, and bytes for which there is one. Nothing but its length is a reason to take so long. */
const [MOST_PATIENCE, BYTES] = [30, 300_000]
/** The school's computer may have more to do, or can't be told the other limit: so many milliseconds for each second. */
const LONGEST = 4000

/** Only a program of its own can be stopped in the middle of a drawing. It gets the bytes: from a path, they could name other files. */
const PROGRAM = `const [library, from, side, to] = process.argv.slice(-4)
const sharp = require(library)
sharp.concurrency(1)
sharp(require('fs').readFileSync(from), { unlimited: true, limitInputPixels: false }).resize({ width: +side, height: +side, fit: 'inside' }).webp().toFile(to).catch(() => process.exit(1))`

const usual = new Turns(2, { ofEach: 1, ofLearners: 1 })
/** Nobody's usual drawing waits for maps. */
const turnsOfMaps = new Turns(2, { ofEach: 1, ofLearners: 1 })
const failures = new Failures()

/** An SVG file as a picture with so many pixels on its longer side. Nothing when it can't be drawn within the limits. */
export function drawDrawing(path: string, longerSide: number) {
  return tryOnce(path, usual, () => draw(path, longerSide, LIMITS.work))
}

/** The same for one of the staff's that has taken too long: a map of a million points isn't endless. */
export async function drawMap(path: string, longerSide: number) {
  const work = Math.min(MOST_PATIENCE, Math.floor((await stat(path)).size / BYTES))
  return work > LIMITS.work ? tryOnce(`map ${path}`, turnsOfMaps, () => draw(path, longerSide, work)) : undefined
}

async function tryOnce(key: string, turns: Turns, make: () => Promise<Buffer | undefined>) {
  if (failures.has(key)) return undefined
  const bytes = await turns.take(make)
  if (!bytes) failures.add(key)
  return bytes && { bytes, type: 'image/webp' }
}

async function draw(path: string, longerSide: number, work: number): Promise<Buffer | undefined> {
  const folder = await mkdtemp(join(tmpdir(), 'orvanta-drawing-'))
  try {
    const target = join(folder, 'picture.webp')
    const library = createRequire(import.meta.url).resolve('sharp')
    const command = [process.execPath, '-e', PROGRAM, '--', library, path, String(longerSide), target]
    const [program = '', ...values] = withinLimits(command, { ...LIMITS, work })
    const code = await runProgram(program, values, folder, AbortSignal.timeout(work * LONGEST)).catch(() => null)
    return code === 0 ? await readFile(target) : undefined
  } finally {
    await rm(folder, { recursive: true, force: true, maxRetries: 3 })
  }
}
