/*
 * Runs two comparisons on a page built for this purpose and served from a temporary folder. First
 * `write` draws strokes on a card full of ink and on a bare one and collects the latencies that
 * the page has noted; then `drag` moves a shape among many components and among few and reads the
 * main thread's working time. The pages of the first comparison are closed before the second
 * starts.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium, type Page } from 'playwright-core'
import { preview } from 'vite'
import { findBrowser } from '../scripts/find-browser.mjs'
import { buildPage } from './support/buildPage.ts'
import { inTurns, median, report } from './support/compare.ts'

/**
 * How long ink takes from the input to its frame on a card of 1,000 strokes, beside a bare canvas; and what a move of
 * one among 300 components costs, beside one among 10.
 */

const MOST_TIMES = 2
const STROKES = 4
/** Just the ink's quiet time, so that the next stroke begins while the last is handed to the lesson. */
const PAUSE = 505
const MOVES = 60

const outDir = await mkdtemp(join(tmpdir(), 'orvanta-stage-'))
await buildPage('stage-page', outDir)
const server = await preview({ configFile: false, build: { outDir }, preview: { port: 0, host: '127.0.0.1' } })
const browser = await chromium.launch({ executablePath: findBrowser() })
try {
  const [inked, bare] = [await open('strokes=1000'), await open('')]
  const latencies = await inTurns(2, { ours: () => write(inked), bare: () => write(bare) })
  // Two rounds of 4 strokes have to leave 1,008 components on the card that began with 1,000.
  // Without this check, lost strokes could pass for fast ones.
  if ((await inked.evaluate<number>('card.components.length')) !== 1000 + 2 * STROKES) throw new Error('Ink was lost.')
  // The slow end counts here and not the middle: the latencies of all rounds are put together and
  // the 95th percentile is taken.
  const slow = (rounds: number[][]) => percentile(rounds.flat(), 0.95)
  report('From the pen to its frame', { ours: slow(latencies.ours), bare: slow(latencies.bare) }, MOST_TIMES)
  await Promise.all([inked.close(), bare.close()])

  const [full, few] = [await open('shapes=300'), await open('shapes=10')]
  const costs = await inTurns(5, { ours: () => drag(full), bare: () => drag(few) })
  report('A move among 300 components', { ours: median(costs.ours), bare: median(costs.bare) }, MOST_TIMES)
} finally {
  await browser.close()
  await server.close()
  await rm(outDir, { recursive: true })
}

async function open(query: string): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 1920, height: 1080 } })
  await page.goto(`${server.resolvedUrls!.local[0]}?${query}`)
  await page.locator('canvas').first().waitFor()
  return page
}

async function write(page: Page): Promise<number[]> {
  await page.bringToFront()
  // The strokes lie 150 pixels apart, at heights 200, 350, 500 and 650, and each runs from x 400
  // to 1200 in a wave.
  for (let stroke = 0; stroke < STROKES; stroke++) {
    await page.mouse.move(400, 200 + 150 * stroke)
    await page.mouse.down()
    for (let step = 1; step <= 40; step++)
      await page.mouse.move(400 + 20 * step, 200 + 150 * stroke + 40 * Math.sin(step))
    await page.mouse.up()
    await page.waitForTimeout(PAUSE)
  }
  await page.waitForTimeout(PAUSE)
  // `splice(0)` hands over the list and empties it, so each round gets just its own latencies.
  return page.evaluate<number[]>('latencies.splice(0)')
}

/** The main thread's time for one move, drawing included. The shape ends where it began. */
async function drag(page: Page): Promise<number> {
  await page.bringToFront()
  const session = await page.context().newCDPSession(page)
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  const busy = async () =>
    (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'TaskDuration')!.value
  const shape = page.locator('[data-component-id="shape0"]')
  const box = (await shape.boundingBox())!
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2]
  await page.mouse.move(x, y)
  await page.mouse.down()
  // A first short move before the reading keeps what it costs to start the drag out of the result.
  await page.mouse.move(x + 10, y + 10)
  const before = await busy()
  await page.mouse.move(x + 900, y + 700, { steps: MOVES })
  const spent = (await busy()) - before
  // The shape should have gone 900 pixels to the right; 100 less is still accepted. It is checked
  // while the button is down, before the way back.
  if ((await shape.boundingBox())!.x < x + 800) throw new Error("The shape hasn't moved.")
  // Back to the start, so that the next round finds the shape in the same place and has the same
  // way to go.
  await page.mouse.move(x, y)
  await page.mouse.up()
  await session.detach()
  return (1000 * spent) / MOVES
}

/**
 * Sorts a copy and takes the value at the rounded-down position: of 10 values, a share of 0.95
 * gives index 9, the largest. An empty list gives NaN, and so would a share of 1, whose index lies
 * past the end.
 */
function percentile(values: number[], share: number): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length * share)] ?? Number.NaN
}
