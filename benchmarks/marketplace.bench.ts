/*
 * Times one marketplace search in a browser against two servers and reports the medians, once for
 * the whole way to painted cards and once for the request within it. Both markets are opened and
 * filled before the first timing, and their pages share one browser. Each search types a word,
 * presses the button and looks at the titles frame by frame. The servers close after the browser
 * that asks them.
 */
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { SUBJECTS } from '#foundation/constants/SUBJECTS.ts'
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import { storeLesson } from '#tenant-server/src/resources/lessons/storeLesson.ts'
import { publishProduct } from '#tenant-server/src/resources/marketplace/publishProduct.ts'
import { saveReview } from '#tenant-server/src/resources/marketplace/reviews.ts'
import { start } from '#tenant-server/src/server.ts'
import type { Store } from '#tenant-server/src/store/Store.ts'
import { findBrowser } from '../scripts/find-browser.mjs'
import { buildFolder } from '../scripts/folders.mjs'
import { inTurns, median, report } from './support/compare.ts'

/** A search by a word, a subject and a rating among 5,000 products with reviews, beside one among 50. */

const browser = await chromium.launch({ executablePath: findBrowser() })
const [large, small] = [await openMarket(5000), await openMarket(50)]
try {
  const times = await inTurns(25, { ours: large.search, bare: small.search })
  const middle = (part: 'shown' | 'answered') => ({
    ours: median(times.ours.map((time) => time[part])),
    bare: median(times.bare.map((time) => time[part])),
  })
  report('Showing the page', middle('shown'), 2)
  report('Of that, the request', middle('answered'))
} finally {
  await browser.close()
  await Promise.all([large.close(), small.close()])
}

async function openMarket(count: number) {
  const school = await start({ webFolder: join(buildFolder, 'plugins/orvanta') })
  school.db.together(() => fill(school.db, count))
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 } })
  const filter = JSON.stringify({ subjects: [SUBJECTS.MATHEMATICS.ID], ratings: [3] })
  await page.goto(`${school.url}/orvanta/#!/marketplace/filter=${filter}`)
  let round = 0
  /** From the press until the cards of what was found are painted. Both markets find more than a page. */
  const search = async () => {
    // The word changes with each round (first angles, then decimals), so cards left from the round
    // before can't pass for the new ones.
    const word = ++round % 2 ? 'angles' : 'decimals'
    await page.getByRole('textbox').fill(word)
    return page.evaluate(async (word) => {
      // Without this, the lookup below would find the first /store/list request that the page
      // still remembers instead of this search's.
      performance.clearResourceTimings()
      const begin = performance.now()
      document.querySelector<HTMLElement>('.ov-n-search__search-button')?.click()
      do await new Promise(requestAnimationFrame)
      while (!document.querySelector('.grid-item-title')?.textContent?.includes(word))
      const request = performance.getEntriesByType('resource').find(({ name }) => name.endsWith('/store/list'))
      return { shown: performance.now() - begin, answered: request?.duration ?? Number.NaN }
    }, word)
  }
  return { search, close: school.close }
}

function fill(db: Store, count: number): void {
  const reviewers = ['a', 'b', 'c'].map((login) => actorFor(db, login).user.id)
  for (let index = 0; index < count; index++) {
    // The index serves as the clock, so the times rise with the products and are the same in each
    // run.
    const author = { ...actorFor(db, `author${index % 50}`), now: index }
    // Product 7 is on angles, in mathematics, and gets a 1 from all three reviewers; product 10 is
    // on decimals, in geography, and gets a 4.
    const word = index % 2 ? 'angles' : 'decimals'
    const lesson = storeLesson(author, {
      name: `Unit ${index} on ${word}`,
      description: `An introduction to ${word} for the second half of the year, with tasks for pairs and a short poll.`,
      subject: { id: (index % 5 ? SUBJECTS.MATHEMATICS : SUBJECTS.GEOGRAPHY).ID },
    })
    const { id: productId } = publishProduct(author, lesson, { priceType: 'FREE', cents: 0 })
    for (const accountId of reviewers) {
      saveReview(db, { productId, accountId, rating: index % 7 ? 4 : 1, review: 'Tried it.', now: index })
    }
  }
}
