/*
 * Opens a long and a short lesson in two builder pages and compares the main thread's work for the
 * same press in both. chooseCard and addShape bring the page into a known state, find the box to
 * press and leave the measuring to costOfPress. Both pages stay open through all rounds, so shapes
 * added in one round are still in the lesson in the next, equally in both lessons.
 */
import { join } from 'node:path'
import { chromium, type Page } from 'playwright-core'
import { seedDemoSchool } from '#tenant-server/src/seed/demoSchool.ts'
import { start } from '#tenant-server/src/server.ts'
import { button, openBuilder, shape, text, thumbnail, untilSaved } from '../scenarios/support/builderPage.ts'
import { storeLesson } from '../scenarios/support/stagePage.ts'
import { findBrowser } from '../scripts/find-browser.mjs'
import { buildFolder } from '../scripts/folders.mjs'
import { inTurns, median, report } from './support/compare.ts'
import { PASSWORD } from './support/startServer.ts'

/** What choosing a card and adding a shape cost the page in a lesson of 200 cards, beside one of 5. */

const MOST_TIMES = 1.5
const ROUNDS = 11

const school = await start({ webFolder: join(buildFolder, 'plugins/orvanta') })
await seedDemoSchool({ ...school, password: PASSWORD })
const browser = await chromium.launch({ executablePath: findBrowser() })
try {
  const [long, short] = [await open(200), await open(5)]
  for (const [name, act] of Object.entries({ 'Choosing a card': chooseCard, 'Adding a shape': addShape })) {
    const times = await inTurns(ROUNDS, { ours: () => act(long), bare: () => act(short) })
    report(`${name} among 200`, { ours: median(times.ours), bare: median(times.bare) }, MOST_TIMES)
  }
} finally {
  await browser.close()
  await school.close()
}

async function open(cardCount: number): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 } })
  await page.request.post(`${school.url}/fundara/login/submit`, { data: { userId: 'teacher', password: PASSWORD } })
  await page.goto(`${school.url}/orvanta/`)
  // Both lessons are stored in one school, so the card count is part of the ids: shape-200-0-1 and
  // shape-5-0-1 don't clash.
  const cards = Array.from({ length: cardCount }, (_, index) => [
    text(`text-${cardCount}-${index}`, `Card ${index + 1}`),
    ...[0, 1, 2, 3].map((at) => shape(`shape-${cardCount}-${index}-${at}`, 'rect', { left: 150 * at, top: 300 })),
  ])
  await openBuilder(page, await storeLesson(page, ...cards))
  return page
}

async function chooseCard(page: Page): Promise<number> {
  // Goes back to another card first, because pressing the card that is already chosen would change
  // nothing.
  await thumbnail(page, 1).click()
  return costOfPress(page, await thumbnail(page, 2).boundingBox())
}

async function addShape(page: Page): Promise<number> {
  // The menu is opened before the measurement, so its cost isn't counted.
  await button(page, 'Shapes').click()
  const cost = await costOfPress(page, await button(page, 'Triangle').boundingBox())
  // Waits for the save here, so that it can't run into the next round.
  await untilSaved(page)
  return cost
}

/** The main thread's time from the press until the school's echo has been drawn. */
async function costOfPress(page: Page, box: { x: number; y: number } | null): Promise<number> {
  const session = await page.context().newCDPSession(page)
  // Counts the thread's processor time instead of the time on the clock, so the pauses in busy add
  // nothing by themselves.
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  const busy = async () => {
    // Lets earlier work run out before the first reading, and lets the effects of the press finish
    // before the second.
    await page.waitForTimeout(250)
    return (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'TaskDuration')!.value
  }
  const before = await busy()
  // Presses the coordinates directly, 15 pixels inside the corner, without the checks that a
  // locator's click makes in the page. A null box, of an element that isn't visible, throws here.
  await page.mouse.click(box!.x + 15, box!.y + 15)
  const spent = (await busy()) - before
  await session.detach()
  // The metric is in seconds: readings of 1.200 and 1.236 give 36 milliseconds.
  return 1000 * spent
}
