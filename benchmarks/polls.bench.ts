/*
 * Builds a page with a polling card into a temporary folder, serves it and opens it twice in one
 * browser, with many words and with few. Each round gives both pages a few answers and reads the
 * browser's count of task time before and after. The medians are then compared.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium, type Page } from 'playwright-core'
import { preview } from 'vite'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { findBrowser } from '../scripts/find-browser.mjs'
import { buildPage } from './support/buildPage.ts'
import { inTurns, median, report } from './support/compare.ts'

/** What one more answer costs a polling card with 150 word bubbles, beside one with 15. */

const MOST_TIMES = 4
const ANSWERS = 3

const outDir = await mkdtemp(join(tmpdir(), 'orvanta-polls-'))
await buildPage('poll-page', outDir)
const server = await preview({ configFile: false, build: { outDir }, preview: { port: 0, host: '127.0.0.1' } })
const browser = await chromium.launch({ executablePath: findBrowser() })
try {
  const [full, few] = [await open(150), await open(15)]
  const costs = await inTurns(15, { ours: () => answer(full, 150), bare: () => answer(few, 15) })
  report('An answer among 150 bubbles', { ours: median(costs.ours), bare: median(costs.bare) }, MOST_TIMES)
} finally {
  await browser.close()
  await server.close()
  await rm(outDir, { recursive: true })
}

async function open(words: number): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 1920, height: 1080 } })
  // Set before the page is opened, so that its request for the poll is answered here and needs no
  // school server.
  await page.route('**/findPollById', (route) =>
    route.fulfill({ json: { data: { id: 'poll', activityType: { id: QUESTION_TYPES.WORD_SEED.id } } } }),
  )
  await page.goto(`${server.resolvedUrls!.local[0]}?words=${words}`)
  return page
}

/** The main thread's time for one answer, drawing included. */
async function answer(page: Page, words: number): Promise<number> {
  await page.bringToFront()
  // Has to bring the page back to its first number of bubbles, as each round counts up from there.
  await page.evaluate('begin()')
  const session = await page.context().newCDPSession(page)
  // Thread ticks count the time the thread really works, not the time it waits.
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  const busy = async () =>
    (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'TaskDuration')!.value
  const before = await busy()
  // With 15 words, the answers must give 16, 17 and 18 bubbles.
  for (let count = 1; count <= ANSWERS; count++)
    if ((await page.evaluate(`answer(${count})`)) !== words + count)
      throw new Error("The answer hasn't got its bubble.")
  const spent = (await busy()) - before
  await session.detach()
  // The browser counts in seconds: 0.03 for three answers are 10 ms each.
  return (1000 * spent) / ANSWERS
}
