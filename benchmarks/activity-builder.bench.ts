/*
 * Starts a seeded school and a browser, opens the editor of two flash card activities and times
 * keystrokes in both by turns. `open` writes an activity straight into the school's database,
 * signs a page in and clicks a cell, so the keystrokes timed later have a place to go. The medians
 * of both pages go to `report` together with the factor 3.
 */
import { join } from 'node:path'
import { chromium, type Page } from 'playwright-core'
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import { createActivity } from '#tenant-server/src/resources/learningActivities/saveActivity.ts'
import { seedDemoSchool } from '#tenant-server/src/seed/demoSchool.ts'
import { start } from '#tenant-server/src/server.ts'
import { cellOf } from '../scenarios/support/activityBuilder.ts'
import { findBrowser } from '../scripts/find-browser.mjs'
import { buildFolder } from '../scripts/folders.mjs'
import { inTurns, median, report } from './support/compare.ts'
import { PASSWORD } from './support/startServer.ts'
import { timeKeystroke } from './support/timeKeystroke.ts'

/** What a keystroke costs the page in a table of 100 rows, beside one of 5. */

const school = await start({ webFolder: join(buildFolder, 'plugins/orvanta') })
await seedDemoSchool({ ...school, password: PASSWORD })
const browser = await chromium.launch({ executablePath: findBrowser() })
try {
  const [long, short] = [await open(100), await open(5)]
  const times = await inTurns(7, { ours: () => timeKeystroke(long), bare: () => timeKeystroke(short) })
  report('A keystroke among 100 rows', { ours: median(times.ours), bare: median(times.bare) }, 3)
} finally {
  await browser.close()
  await school.close()
}

async function open(rows: number): Promise<Page> {
  // Two items make a row: `index >> 1` is the row and `index % 2` the column, so item 5 lies in
  // row 2, column 1.
  const activityItemDTOs = Array.from({ length: rows * 2 }, (_, index) => ({
    sortSeq: index >> 1,
    columnNumber: index % 2,
    text: `Word ${index}`,
  }))
  const { objectId } = createActivity(actorFor(school.db, 'teacher'), {
    name: `${rows} rows`,
    activityType: 'FLASH_CARD',
    activityItemDTOs,
  })
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 } })
  // `page.request` shares its cookies with the page, so this signs the page in and has to come
  // before `goto`.
  await page.request.post(`${school.url}/fundara/login/submit`, { data: { userId: 'teacher', password: PASSWORD } })
  await page.goto(`${school.url}/orvanta/#!/edit-activity/${objectId}`)
  await cellOf(page, 'Front', 2).click()
  return page
}
