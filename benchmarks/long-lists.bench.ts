import { chromium, type Page } from 'playwright-core'
import { build, preview } from 'vite'
import { gallery } from '../scripts/builds.mjs'
import { findBrowser } from '../scripts/find-browser.mjs'
import { inTurns, median, report } from './support/compare.ts'

/** How long a frame takes while lists of 10,000 rows are scrolled, beside a list that only moves bare rows. */

const ROUNDS = 5

const BARE = `<!doctype html><div data-sample="long" style="height: 300px; overflow: auto"><div style="position: relative; height: 560000px"></div></div>
<script>
  const frame = document.querySelector('[data-sample]')
  const draw = () => {
    const first = Math.floor(frame.scrollTop / 56)
    frame.firstChild.innerHTML = Array.from({ length: 8 }, (_, index) =>
      '<div style="position: absolute; top: ' + (first + index) * 56 + 'px">Row ' + (first + index) + '</div>').join('')
  }
  frame.addEventListener('scroll', draw)
  draw()
</script>`

// The scenarios' gallery comes with the libraries' checks, which take time.
const config = { ...gallery('measured-gallery'), logLevel: 'warn' } as const
await build(config)
const server = await preview({ ...config, preview: { port: 0, host: '127.0.0.1' } })
const browser = await chromium.launch({ executablePath: findBrowser() })
try {
  const bare = await browser.newPage()
  await bare.setContent(BARE)
  for (const name of ['DataList', 'LazyList']) {
    const page = await browser.newPage()
    await page.goto(server.resolvedUrls!.local[0]!)
    await page.bringToFront()
    await page.locator(`[data-kit="${name}"]`).getByRole('button', { name: 'Show 10,000 rows' }).click()
    // All that the kit has besides would be drawn with each frame.
    await page.addStyleTag({ content: `[data-kit]:not([data-kit="${name}"]) { display: none }` })
    const times = await inTurns(ROUNDS, { ours: () => frameTime(page), bare: () => frameTime(bare) })
    report(`A frame of a scrolled ${name}`, { ours: median(times.ours), bare: median(times.bare) }, 1.5)
    await page.close()
  }
} finally {
  await browser.close()
  await server.close()
}

/** The mean, in which every dropped frame counts. */
async function frameTime(page: Page): Promise<number> {
  await page.bringToFront()
  const sample = page.locator('[data-sample="long"]')
  await sample.hover()
  return sample.evaluate(async (list) => {
    const frame = () => new Promise<number>(requestAnimationFrame)
    const frames = 100
    const start = await frame()
    for (let count = 0; count < frames; count++) {
      list.scrollTop += 200
      await frame()
    }
    return (performance.now() - start) / frames
  })
}
