import type { Page } from 'playwright-core'

/** Waits until what slides or fades on a page has come to rest. A busy sign turns for ever, so it doesn't count. */
export async function atRest(page: Page): Promise<void> {
  const ending = await page.evaluateHandle(() =>
    document.getAnimations().filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity),
  )
  // One that is paused, or in a part that the browser skips, would never keep its promise to finish.
  await page.waitForFunction((all) => all.every(({ playState }) => playState !== 'running'), ending, { polling: 20 })
  await ending.dispose()
}
