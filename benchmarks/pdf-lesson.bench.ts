import { readdirSync, readFileSync } from 'node:fs'
import { cp, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { loaded } from '../scenarios/support/loaded.ts'
import { makePdf } from '../scenarios/support/makePdf.ts'
import { buildFolder } from '../scripts/folders.mjs'
import { buildPage } from './support/buildPage.ts'
import { inTurns, median, report } from './support/compare.ts'
import { startHost } from './support/startHost.ts'

/**
 * A document of twenty pages made into a lesson file, beside the library that only draws the same pages; and how much
 * more memory ten times as many pages take.
 */

const ROUNDS = 7
const MOST_TIMES = 1.6
const MOST_MEMORY_TIMES = 1.15

const { folder, host, end } = await startHost()

try {
  await buildPage('pdf-page', join(folder, 'pages/windows/pdf'))
  await cp(join(buildFolder, 'renderer-process/pdf'), join(folder, 'renderer-process/pdf'), { recursive: true })
  const documents = { short: join(folder, 'short.pdf'), long: join(folder, 'long.pdf') }
  await writeFile(documents.short, makePdf(Array(20).fill('1 1 0.95'), 50))
  await writeFile(documents.long, makePdf(Array(200).fill('1 1 0.95'), 50))

  const { page } = await host.windows.open('pdf', pathToFileURL(join(folder, 'pages/windows/pdf/index.html')).href, {
    kind: 'shell',
  })
  await loaded(page)
  const convert = (file: string) =>
    page.evaluate<number>(`timeConversion(${JSON.stringify(file)}, ${JSON.stringify(join(folder, 'lesson.ovl'))})`)
  const draw = (file: string) => page.evaluate<number>(`timeDrawing(${JSON.stringify(file)})`)
  const makePictures = (file: string) => page.evaluate<number>(`timePictures(${JSON.stringify(file)})`)

  const sides = {
    ours: () => convert(documents.short),
    bare: () => draw(documents.short),
    pictures: () => makePictures(documents.short),
  }
  // The first round only warms up.
  await inTurns(1, sides)
  const times = await inTurns(ROUNDS, sides)
  report('twenty pages', { ours: median(times.ours), bare: median(times.bare) }, MOST_TIMES)
  report('twenty pages, beside drawn and packed pictures', { ours: median(times.ours), bare: median(times.pictures) })

  const short = await peakMemory(() => convert(documents.short))
  const long = await peakMemory(() => convert(documents.long))
  report('memory for 200 pages, beside 20', { ours: long, bare: short }, MOST_MEMORY_TIMES, 'MB')
} finally {
  await end()
}

/** The most that this process and the browser hold at a time. */
async function peakMemory(work: () => Promise<unknown>): Promise<number> {
  let peak = 0
  const timer = setInterval(() => {
    peak = Math.max(peak, usedMemory())
  }, 50)
  await work()
  clearInterval(timer)
  return peak
}

function usedMemory(): number {
  const processes = readdirSync('/proc').filter((name) => /^\d+$/.test(name))
  const own = processes.filter((id) => id === String(process.pid) || isOurBrowser(id))
  return own.reduce((sum, id) => sum + residentMemory(id), 0)
}

/** Every process of a browser names its profile or is the child of one that does. */
function isOurBrowser(id: string): boolean {
  return read(id, 'cmdline').includes(folder) || read(parentOf(id), 'cmdline').includes(folder)
}

function parentOf(id: string): string {
  return /^PPid:\s*(\d+)/m.exec(read(id, 'status'))?.[1] ?? ''
}

function residentMemory(id: string): number {
  return Number(/^VmRSS:\s*(\d+)/m.exec(read(id, 'status'))?.[1] ?? 0) / 1024
}

/** Processes may end at any time. */
function read(id: string, file: string): string {
  try {
    return readFileSync(`/proc/${id}/${file}`, 'utf8')
  } catch {
    return ''
  }
}
