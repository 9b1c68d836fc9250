/*
 * Builds and serves the gallery, then opens the same long text twice for each kind of editor and
 * types into both pages in turns. One of the two pages has its editable element swapped for a
 * clone, which has no listeners of its own. `keyTimes` treats both alike, so the ratio is what the
 * editor adds to the browser's own typing.
 */
import { chromium, type Page } from 'playwright-core'
import { build, preview } from 'vite'
import { gallery } from '../scripts/builds.mjs'
import { findBrowser } from '../scripts/find-browser.mjs'
import { inTurns, median, report } from './support/compare.ts'

/** From a key press to the frame that shows it, in 2,000 words with 20 formulas, beside a bare editable element. */

const ROUNDS = 3
const KEYS = 20
const EDITABLE = '[contenteditable="true"]'

/**
 * Ten words five times make 50; with two such runs in each of 20 paragraphs that gives 2,000.
 */
const WORDS = 'Leaves turn light and water into sugar for the tree. '.repeat(5)
const TEXT = `<p>${WORDS}<span class="mathquill-embedded-latex">\\frac{x^2}{\\sqrt{y}}</span> ${WORDS}</p>`.repeat(20)

const config = { ...gallery('measured-gallery'), logLevel: 'warn' } as const
await build(config)
/**
 * Port 0 takes any free port, so `openText` has to read the address from the server.
 */
const server = await preview({ ...config, preview: { port: 0, host: '127.0.0.1' } })
const browser = await chromium.launch({ executablePath: findBrowser() })
try {
  for (const kind of ['Editor', 'RichTextField']) {
    const [ours, bare] = [await openText(kind), await openText(kind)]
    // The same markup and styles, without an editor behind them.
    await bare.locator(EDITABLE).evaluate((text) => text.replaceWith(text.cloneNode(true)))
    const times = await inTurns(ROUNDS, { ours: () => keyTimes(ours), bare: () => keyTimes(bare) })
    // Three rounds of 20 keys give 60 times a side, and the median is taken over all of them
    // together.
    report(`A key press in ${kind}`, { ours: median(times.ours.flat()), bare: median(times.bare.flat()) }, 2)
    await Promise.all([ours.close(), bare.close()])
  }
} finally {
  await browser.close()
  await server.close()
}

async function openText(kind: string): Promise<Page> {
  const page = await browser.newPage()
  await page.goto(`${server.resolvedUrls!.local[0]}?kit=longText`)
  await page.getByRole('textbox', { name: 'Stored HTML' }).fill(TEXT)
  await page.getByRole('button', { name: `Open in ${kind}` }).click()
  // Counted from zero, this is the twentieth and last formula. Typing before it is there would
  // time the page's own loading.
  await page.locator('.katex').nth(19).waitFor()
  await page.evaluate(() => document.fonts.ready)
  return page
}

async function keyTimes(page: Page): Promise<number[]> {
  // The pages share one browser, and a page in the background may get no animation frames, without
  // which no time would come.
  await page.bringToFront()
  await page
    .locator(`${EDITABLE} > p`)
    .first()
    .click({ position: { x: 20, y: 10 } })
  const times: number[] = []
  for (let count = 0; count < KEYS; count++) {
    // The promise is wrapped in an object because a bare one would be awaited here, before the key
    // is pressed.
    const watch = await page.evaluateHandle(() => ({
      time: new Promise<number>((resolve) => {
        const handleKey = ({ timeStamp }: Event) => {
          // A task that is queued in a frame runs when that frame has been drawn.
          const afterFrame = () => setTimeout(() => resolve(performance.now() - timeStamp))
          addEventListener('input', () => requestAnimationFrame(afterFrame), { once: true, capture: true })
        }
        addEventListener('keydown', handleKey, { once: true, capture: true })
      }),
    }))
    await page.keyboard.press('a')
    times.push(await watch.evaluate(({ time }) => time))
  }
  return times
}
