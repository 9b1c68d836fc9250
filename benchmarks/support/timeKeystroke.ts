/*
 * Types a fixed text into the page and divides the growth of Chromium's `TaskDuration` by the
 * number of keys.
 */
import type { Page } from 'playwright-core'

const WORDS = ' and so on, and on'

/** The main thread's time for one key, drawing included. */
export async function timeKeystroke(page: Page): Promise<number> {
  await page.bringToFront()
  const session = await page.context().newCDPSession(page)
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  const busy = async () => {
    // Gives work that is still pending time to finish, so that it counts on the right side of the
    // reading.
    await page.waitForTimeout(100)
    return (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'TaskDuration')!.value
  }
  const before = await busy()
  await page.keyboard.type(WORDS, { delay: 30 })
  const spent = (await busy()) - before
  await session.detach()
  // The metric is in seconds: 0.09 s for the 18 characters makes 5 ms a key.
  return (1000 * spent) / WORDS.length
}
