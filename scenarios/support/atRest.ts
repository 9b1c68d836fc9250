import type { Page } from 'playwright-core'

/** Waits until what slides or fades on a page has come to rest. A busy sign turns for ever, so it doesn't count. */
export function atRest(page: Page): Promise<void> {
  return page.evaluate(async () => {
    const ending = document.getAnimations().filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity)
    await Promise.allSettled(ending.map(({ finished }) => finished))
  })
}
