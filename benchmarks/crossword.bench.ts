/*
 * Times how long the activity player takes to show a crossword's start prompt, for 20 words and
 * for 3. One signed-in page is opened on a first crossword, and from then on `timeStart` changes
 * the address after the `#` within the loaded page. `store` puts a new activity into the database
 * for each round, so each round leads to an address not opened before.
 */
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import { createActivity } from '#tenant-server/src/resources/learningActivities/saveActivity.ts'
import { seedDemoSchool } from '#tenant-server/src/seed/demoSchool.ts'
import { start } from '#tenant-server/src/server.ts'
import { findBrowser } from '../scripts/find-browser.mjs'
import { buildFolder } from '../scripts/folders.mjs'
import { inTurns, median, report } from './support/compare.ts'
import { PASSWORD } from './support/startServer.ts'

/** How long a crossword of 20 words takes from its address to its start prompt, beside one of 3. */

const WORDS = `evaporation condensation precipitation glacier stream lake puddle mist fog hail
  sleet dew frost storm drought flood well spring delta tide`.split(/\s+/)

const school = await start({ webFolder: join(buildFolder, 'plugins/orvanta') })
await seedDemoSchool({ ...school, password: PASSWORD })
const browser = await chromium.launch({ executablePath: findBrowser() })
try {
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 } })
  await page.request.post(`${school.url}/fundara/login/submit`, { data: { userId: 'teacher', password: PASSWORD } })

  // This first start is not timed; it loads the page and leaves a prompt standing for the first
  // round to replace.
  await page.goto(`${school.url}/orvanta/#!/activity-player/${store(3)}`)
  await page.getByRole('dialog', { name: 'Crossword' }).waitFor()
  const times = await inTurns(7, {
    ours: () => page.evaluate(timeStart, store(20)),
    bare: () => page.evaluate(timeStart, store(3)),
  })
  report('A crossword of 20 words starts', { ours: median(times.ours), bare: median(times.bare) }, 4)
} finally {
  await browser.close()
  await school.close()
}

function store(count: number): string {
  // Clue and word share a `sortSeq` and so form a pair: `fog` gets column 1, and column 0 says
  // that it has 3 letters.
  const activityItemDTOs = WORDS.slice(0, count).flatMap((word, sortSeq) => [
    { sortSeq, columnNumber: 0, text: `A word about water that has ${word.length} letters` },
    { sortSeq, columnNumber: 1, text: word },
  ])
  const activity = { name: `${count} words`, activityType: 'CROSSWORD' as const, activityItemDTOs }
  return createActivity(actorFor(school.db, 'teacher'), activity).objectId
}

/** Runs in the page, until the frame after the one in which a new start prompt is there. */
async function timeStart(id: string): Promise<number> {
  // The function is sent to the page as text, so its helpers have to be defined inside it and
  // nothing from this module can be used.
  const findPrompt = () => document.querySelector('[role=dialog][aria-label=Crossword]')
  const nextFrame = () => new Promise(requestAnimationFrame)
  // The prompt of the last crossword may still stand after the address has changed. Remembering
  // its element lets the loop wait for a different one instead of stopping at once.
  const [before, began] = [findPrompt(), performance.now()]
  location.hash = `#!/activity-player/${id}`
  while (!findPrompt() || findPrompt() === before) await nextFrame()
  await nextFrame()
  return performance.now() - began
}
