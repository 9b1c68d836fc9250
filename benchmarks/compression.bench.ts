/*
 * Loads a helper module into a page of the running school and has it compress the same text again
 * and again, while the working time of the page's main thread is read from outside. The mean for
 * one round is printed, and a value above the limit makes the process end with an error code.
 */
import { chromium } from 'playwright-core'
import { start } from '#tenant-server/src/server.ts'
import { loadModule } from '../scenarios/support/bundleScript.ts'
import type { Collab } from '../scenarios/support/collabPage.ts'
import { findBrowser } from '../scripts/find-browser.mjs'
import { buildFolder } from '../scripts/folders.mjs'

/** How long a page's own thread works while the worker packs a text of one full piece. */

const ROUNDS = 30
const MOST = 5

declare const collab: Collab

const school = await start({ webFolder: `${buildFolder}/plugins/orvanta` })
const browser = await chromium.launch({ executablePath: findBrowser() })
try {
  const page = await browser.newPage()
  await page.goto(`${school.url}/orvanta/`)
  await loadModule(page, 'collabPage.ts')
  await page.waitForFunction(() => 'collab' in window)
  const pack = (rounds: number) =>
    page.evaluate(async (rounds) => {
      const card = Array.from({ length: 2000 }, (_, index) => ({ id: index * 7919, text: `Angle ${index % 97}` }))
      // Cutting and padding make the text exactly 65,000 characters long, whatever the length of
      // the JSON.
      const text = JSON.stringify(card).slice(0, 65_000).padEnd(65_000, '.')
      for (let round = 0; round < rounds; round++) await collab.Compression.compress(text)
    }, rounds)
  const devtools = await page.context().newCDPSession(page)
  // The thread's own time: a page also stands still while other programs have its core.
  await devtools.send('Performance.enable', { timeDomain: 'threadTicks' })
  const readTime = async () => {
    const { metrics } = await devtools.send('Performance.getMetrics')
    return (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN) * 1000
  }
  // Six rounds go ahead of the first reading, so that first-time costs stay out of the result.
  await pack(ROUNDS / 5)
  const before = await readTime()
  await pack(ROUNDS)
  const blocked = ((await readTime()) - before) / ROUNDS
  console.log(`Packing 65,000 characters holds up the page for ${blocked.toFixed(2)} ms, at most ${MOST}`)
  // Written as a negation so that NaN fails too: without the metric `blocked` is NaN, and `blocked
  // > MOST` would let that pass.
  if (!(blocked <= MOST)) process.exitCode = 1
} finally {
  await browser.close()
  await school.close()
}
