/*
 * Fills a feed, opens the home page in two tabs, wears one of them in with work and then takes
 * both through the same reading of the feed. The counts come from browser traces around two
 * changes, an element added to a post and the loading of more posts. Afterwards the number of
 * elements directly in the body is compared, which shows whether pages that were left have cleared
 * up. The order matters: the feed is filled before the tabs open, and the work is finished before
 * either feed is read.
 */
import { join } from 'node:path'
import { chromium, type Page } from 'playwright-core'
import { generateHouseId as newId } from '#foundation/users/houseIds.ts'
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import { addComment } from '#tenant-server/src/resources/feed/comments.ts'
import { listAddressees } from '#tenant-server/src/resources/feed/members.ts'
import { insertPost } from '#tenant-server/src/resources/feed/records.ts'
import { viewerOf } from '#tenant-server/src/resources/feed/rights.ts'
import { storeLesson } from '#tenant-server/src/resources/lessons/storeLesson.ts'
import { seedDemoSchool } from '#tenant-server/src/seed/demoSchool.ts'
import { start } from '#tenant-server/src/server.ts'
import { classPageOf } from '../scenarios/support/classPage.ts'
import { driveOf } from '../scenarios/support/drivePage.ts'
import { findBrowser } from '../scripts/find-browser.mjs'
import { buildFolder } from '../scripts/folders.mjs'
import { report } from './support/compare.ts'
import { PASSWORD } from './support/startServer.ts'

/**
 * How many elements the browser styles when something is put into a long feed, and for ten more posts of it, in a tab in
 * which a teacher has worked before, beside a new tab. Counts don't depend on how busy this machine is.
 */

const POSTS = 150

const school = await start({ webFolder: join(buildFolder, 'plugins/orvanta'), passwordCost: 4 })
const browser = await chromium.launch({ executablePath: findBrowser() })
try {
  await seedDemoSchool({ ...school, password: PASSWORD, passwordCost: 4 })
  fillFeed()
  // Each page gets a browser context of its own, and so its own login and storage.
  const [bare, ours] = [await openHome(), await openHome()]
  await work(ours)
  const fresh = await readFeed(bare)
  const worn = await readFeed(ours)
  report('A word put into a post', { ours: worn.word, bare: fresh.word }, 2, 'elements')
  report('Ten more posts', { ours: worn.posts, bare: fresh.posts }, 1.5, 'elements')
  // Both tabs stand on the feed by now, so a difference comes from what the worn tab did before.
  const left = await ours.evaluate(() => document.body.childElementCount)
  const isTidy = left === (await bare.evaluate(() => document.body.childElementCount))
  console.log(`What left pages have put into the document is ${isTidy ? 'gone' : 'still there'}`)
  // Marks the run as failed without throwing, so the browser and the school are still closed in
  // the usual way.
  if (!isTidy) process.exitCode = 1
} finally {
  await browser.close()
  await school.close()
}

function fillFeed(): void {
  const { db } = school
  const teacher = viewerOf(actorFor(db, 'teacher'))
  // All posts go to a single addressee, the first in the list.
  const recipients = listAddressees(teacher).slice(0, 1)
  db.together(() => {
    // The oldest post is stored first, 150 minutes back, and the newest is one minute old.
    for (let age = POSTS; age > 0; age--) {
      const begin = { id: newId(), authorId: teacher.user.id, postedAt: teacher.now - age * 60_000, recipients }
      const post = insertPost(db, { ...begin, verb: 'post', text: '<p>Please bring your ruler tomorrow.</p>' })
      for (const text of ['<p>And a pencil.</p>', '<p>Thank you!</p>']) addComment(teacher, post, newId(), text)
    }
  })
}

async function openHome(): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 }, locale: 'en-US' })
  await page.request.post(`${school.url}/fundara/login/submit`, { data: { userId: 'teacher', password: PASSWORD } })
  await page.goto(`${school.url}/orvanta/`)
  await page.locator('main h1').waitFor()
  return page
}

/**
 * Changes the address within the open page, which keeps the document and whatever has gathered in
 * it. It doesn't wait for the new view, so callers wait for an element of it.
 */
async function goTo(page: Page, route: string): Promise<void> {
  await page.evaluate((hash) => location.assign(hash), `#!/${route}`)
}

/** A copy in the drive, with the notice that tells of it, and the same lesson played and edited. */
async function work(page: Page): Promise<void> {
  const { objectId, name } = storeLesson(actorFor(school.db, 'teacher'), { name: 'Rainy day', cards: [] })
  await goTo(page, 'drive')
  const drive = driveOf(page)
  await drive.select(name)
  await drive.act('Make a copy')
  await page.getByRole('button', { name: 'Add here' }).click()
  await page.locator('.ov-notice').waitFor()
  // Returning to the drive after each view makes the page take that view down, and waiting for the
  // row makes sure that the drive is back before the next step.
  for (const [route, place] of [
    [`presenter/${objectId}`, '.ov-lesson-presenter'],
    [`planner/${objectId}`, '.ov-builder-view'],
  ] as const) {
    await goTo(page, route)
    await page.locator(place).waitFor()
    await goTo(page, 'drive')
    await drive.row(name).waitFor()
  }
  // The notice must be gone before the feed is read, or it would still be counted among the
  // elements of the page.
  await page.locator('.ov-notice').waitFor({ state: 'detached' })
}

async function readFeed(page: Page) {
  // The other tab may be in front, and a page in the background may get no animation frames, on
  // which the change below waits.
  await page.bringToFront()
  await goTo(page, 'class')
  await classPageOf(page).node('My feed').click()
  const posts = page.locator('.ov-feed article')
  let count = 0
  // Scrolls to the last post known and waits for one beyond it. With 10 posts shown, count becomes
  // 10 and the wait is for index 10, the eleventh post.
  const readOn = async () => {
    await posts.nth(count).waitFor()
    count = await posts.count()
    await posts.last().scrollIntoViewIfNeeded()
    await posts.nth(count).waitFor()
  }
  // In steps of ten this ends at a count of 110, which leaves enough of the 150 posts for the
  // measured step to load more.
  while (count < POSTS - 40) await readOn()
  await page.waitForLoadState('networkidle')
  const word = await countStyled(page, () =>
    posts.last().evaluate((post) => {
      // Adds an empty element to the last post's text, a change as small as a typed word, and
      // waits for a frame.
      post.querySelector('.ov-rich-text p')!.append(document.createElement('b'))
      return new Promise(requestAnimationFrame)
    }),
  )
  // Runs after the word has been counted, since it lengthens the feed.
  return { word, posts: await countStyled(page, readOn) }
}

/** From the browser's own trace. */
async function countStyled(page: Page, change: () => Promise<unknown>): Promise<number> {
  await browser.startTracing(page, { categories: ['devtools.timeline'] })
  await change()
  await page.waitForLoadState('networkidle')
  const { traceEvents } = JSON.parse(String(await browser.stopTracing())) as {
    traceEvents: { name: string; args: { elementCount?: number } }[]
  }
  // Events without an elementCount add 0: counts of 12, none and 30 make 42. An element styled
  // twice counts twice.
  return traceEvents.reduce((sum, { args }) => sum + (args.elementCount ?? 0), 0)
}
