/*
 * Builds a small page, serves it from a temporary folder and pans its graph with the mouse, once
 * as it is and once with `?bare`. `open` waits for the graph, and `pan` reads the main thread's
 * working time before and after a row of mouse moves. The two pages take turns, and the medians
 * are compared.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium, type Page } from 'playwright-core'
import { preview } from 'vite'
import { findBrowser } from '../scripts/find-browser.mjs'
import { buildPage } from './support/buildPage.ts'
import { inTurns, median, report } from './support/compare.ts'

/** What a frame costs while five curves are panned, beside a bare page that draws five ready-made paths anew. */

const MOST_TIMES = 3
const MOVES = 60

const outDir = await mkdtemp(join(tmpdir(), 'orvanta-calculator-'))
await buildPage('calculator-page', outDir)
/**
 * Port 0 takes any free port, so the address has to be read from `resolvedUrls`.
 */
const server = await preview({ configFile: false, build: { outDir }, preview: { port: 0, host: '127.0.0.1' } })
const browser = await chromium.launch({ executablePath: findBrowser() })
try {
  const [ours, bare] = [await open(''), await open('?bare')]
  const costs = await inTurns(5, { ours: () => pan(ours), bare: () => pan(bare) })
  report('A frame of panning five curves', { ours: median(costs.ours), bare: median(costs.bare) }, MOST_TIMES)
} finally {
  await browser.close()
  await server.close()
  await rm(outDir, { recursive: true })
}

async function open(query: string): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 1920, height: 1080 } })
  await page.goto(server.resolvedUrls!.local[0] + query)
  await page.locator('.ov-graph').waitFor()
  return page
}

/** The main thread's time for one move and its frame. */
async function pan(page: Page): Promise<number> {
  await page.bringToFront()
  const session = await page.context().newCDPSession(page)
  // Counts the thread's own processor time, so waiting between the moves adds nothing.
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  const busy = async () =>
    (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'TaskDuration')!.value
  const curve = () => page.locator('.ov-graph path').last().getAttribute('d')
  const { x, y } = (await page.locator('.ov-graph').boundingBox())!
  await page.mouse.move(x + 100, y + 300)
  await page.mouse.down()
  // Read after the button is down, so that pressing it isn't counted.
  const [drawn, before] = [await curve(), await busy()]
  await page.mouse.move(x + 400, y + 420, { steps: MOVES - 1 })
  const spent = (await busy()) - before
  // Guards against timing moves that the graph ignored, which would look very cheap.
  if ((await curve()) === drawn) throw new Error("The curves haven't moved.")
  await page.mouse.up()
  await session.detach()
  // The metric is in seconds and the way was cut into 59 moves: 0.118 s spent would give 2 ms a
  // move.
  return (1000 * spent) / (MOVES - 1)
}
