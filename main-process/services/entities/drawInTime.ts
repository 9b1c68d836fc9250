import { spawn } from 'node:child_process'
import { createRequire } from 'node:module'
import { withinLimits } from '#common/files/withinLimits.ts'

export interface Picture {
  path: string
  size: number
  /** Where its pixels go, in a bounded number. Without it, the picture is only tried. */
  target?: string
}

/** Only a program of its own can be stopped in the middle of a drawing. It gets the bytes: from a path, they could name other files. */
const PROGRAM = `process.once('message', async ([library, pictures]) => {
  const { readFileSync, writeFileSync } = require('fs')
  const sharp = require(library)
  process.send('ready')
  for (const { path, target } of pictures) {
    const side = target ? 4096 : 1024
    // A drawing may count in units as small as it likes.
    const limits = { unlimited: true, ...(!target && { limitInputPixels: false }) }
    const picture = sharp(readFileSync(path), { ...limits, autoOrient: true, failOn: 'none' })
    const drawn = picture.resize({ width: side, height: side, fit: 'inside' }).toBuffer()
    process.send(await drawn.then((bytes) => (target && writeFileSync(target, bytes), true)).catch(() => false))
  }
  process.disconnect()
})`

/** Milliseconds for one. An honest drawing takes a tenth of a second, and the largest photo two. */
const PATIENCE = 10_000
/**
 * Milliseconds for all, which are enough for a thousand drawings on a slow computer, and bytes for which there is one more:
 * honest photos are as long as they are large.
 */
const [LONGEST, BYTES] = [120_000, 5000]
const LIMITS = { work: 600, memory: 1_500_000 }

/** Gives those that can't be drawn in time: an SVG file of a kilobyte can ask for a hundred million circles. */
export async function drawInTime(pictures: Picture[]): Promise<Picture[]> {
  const endless: Picture[] = []
  const end = performance.now() + LONGEST + pictures.reduce((sum, { size }) => sum + size, 0) / BYTES
  let rest = pictures
  while (rest.length > 0 && performance.now() < end) {
    const drawn = await draw(rest, end - performance.now())
    endless.push(...rest.slice(0, drawn.length + 1).filter((_, place) => !drawn[place]))
    rest = rest.slice(drawn.length + 1)
  }
  return [...endless, ...rest]
}

/** Whether each could be drawn, up to the one at which the program was stopped. */
function draw(pictures: Picture[], time: number): Promise<boolean[]> {
  const [program = '', ...values] = withinLimits([process.execPath, '-e', PROGRAM], LIMITS)
  const child = spawn(program, values, { stdio: ['ignore', 'ignore', 'ignore', 'ipc'], windowsHide: true })
  const told: unknown[] = []
  const stop = () => child.kill('SIGKILL')
  const timers = [setTimeout(stop, PATIENCE), setTimeout(stop, Math.max(time, PATIENCE))]
  child.on('message', (message) => {
    told.push(message)
    timers[0]!.refresh()
  })
  child.send([createRequire(import.meta.url).resolve('sharp'), pictures])
  return new Promise<boolean[]>((resolve, reject) => {
    child.on('error', reject).on('close', () => {
      if (told.length > 0) resolve(told.slice(1).map(Boolean))
      else reject(new Error('The program that draws has not started'))
    })
  }).finally(() => timers.forEach(clearTimeout))
}
