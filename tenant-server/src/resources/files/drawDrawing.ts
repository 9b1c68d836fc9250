import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { withinLimits } from '#common/files/withinLimits.ts'
import { Failures } from '../../work/Failures.ts'
import { Lanes } from '../../work/Lanes.ts'
import { runProgram } from '../conversions/programs.ts'

/** In seconds and kilobytes. An honest drawing takes one second, and most of that to start the program. */
const LIMITS = { work: 5, memory: 1_500_000 }
/** The school's computer may have more to do, or can't be told the other limit. */
const LONGEST = 20_000

/** Only a program of its own can be stopped in the middle of a drawing. It gets the bytes: from a path, they could name other files. */
const PROGRAM = `const [library, from, side, to] = process.argv.slice(-4)
const sharp = require(library)
sharp.concurrency(1)
sharp(require('fs').readFileSync(from), { unlimited: true, limitInputPixels: false }).resize({ width: +side, height: +side, fit: 'inside' }).webp().toFile(to).catch(() => process.exit(1))`

const lanes = new Lanes()
const failures = new Failures()

/** An SVG file as a picture with so many pixels on its longer side. Nothing when it can't be drawn within the limits. */
export async function drawDrawing(path: string, longerSide: number) {
  if (failures.has(path)) return undefined
  const bytes = await lanes.take(() => draw(path, longerSide))
  if (!bytes) failures.add(path)
  return bytes && { bytes, type: 'image/webp' }
}

async function draw(path: string, longerSide: number): Promise<Buffer | undefined> {
  const folder = await mkdtemp(join(tmpdir(), 'orvanta-drawing-'))
  try {
    const target = join(folder, 'picture.webp')
    const library = createRequire(import.meta.url).resolve('sharp')
    const command = [process.execPath, '-e', PROGRAM, '--', library, path, String(longerSide), target]
    const [program = '', ...values] = withinLimits(command, LIMITS)
    const code = await runProgram(program, values, AbortSignal.timeout(LONGEST)).catch(() => null)
    return code === 0 ? await readFile(target) : undefined
  } finally {
    await rm(folder, { recursive: true, force: true, maxRetries: 3 })
  }
}
