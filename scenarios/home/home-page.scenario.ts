/*
 * Checks the home page for teachers, visitors and students on several screens. Two helpers read
 * the quick links and the sideways overflow from the page. One table of scenarios holds back the
 * scripts and compares the top that the server has drawn with the one that the application leaves.
 * The last scenario compares the scripts that the browser has fetched with those in the build
 * folder, so it needs a finished build.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import type { Page } from 'playwright-core'
import { buildFolder } from '../../scripts/folders.mjs'
import { atRest } from '../support/atRest.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'

/**
 * `findTools` answers in this order, and the scenarios compare by position.
 */
const tools = [
  'Instant Whiteboard',
  'Start a Quick Poll',
  'Create Lesson',
  'Create Activity',
  'Create Quiz or Assessment',
]

/** The routes of the quick links; a disabled one has none. */
async function findTools(page: Page): Promise<(string | null)[]> {
  const links = tools.map((name) => page.getByTitle(name, { exact: true }))
  // Any non-empty `aria-disabled` counts as disabled, even the text "false".
  return Promise.all(
    links.map(async (link) => ((await link.getAttribute('aria-disabled')) ? null : link.getAttribute('href'))),
  )
}

/**
 * By how many pixels the content is wider than the window: 400 in a window of 390 gives 10, and 0
 * means that nothing overflows.
 */
async function findSidewaysScroll(page: Page): Promise<number> {
  return page.evaluate(() => document.documentElement.scrollWidth - window.innerWidth)
}

scenario('a teacher starts at the home page', async ({ visit }) => {
  const page = await visit({ as: 'teacher' })
  await expect.poll(() => page.locator('.marketplace-item').count()).toBe(4)
  // Polled because the links may get their final routes after the page first appears.
  await expect
    .poll(() => findTools(page))
    .toEqual([
      '#!/presenter/instantwhiteboard',
      '#!/',
      '#!/planner/',
      expect.stringMatching(/^#!\/edit-activity\/directory\/\w{32}$/),
      expect.stringMatching(/^#!\/assessment-builder\/directory\/\w{32}$/),
    ])
  expect(await findBarriers(page)).toEqual([])
  await takePicture(page, 'home page')
})

/**
 * The parts of the top whose text, place and color must not change when the application takes
 * over.
 */
const TOP =
  '.ov-logo, .navicon, .ov-masthead > nav > a, .ov-homepage h1, .ov-homepage-banner, .ov-homepage-banner *, .ov-marketplace-spotlight__search > h2'

// `press` is clicked while the scripts are held, and `opens` must appear after their release.
// `least` is the smallest number of parts that must have been drawn, since comparing an empty list
// would prove nothing.
scenario.for([
  { who: 'a teacher', as: 'teacher', press: '.ov-quicklink--poll', opens: '[role="dialog"]', least: 20 },
  { who: 'a visitor', press: '.ov-logo', opens: '.marketplace-item', least: 20 },
  { who: 'a phone', as: 'teacher', screen: 'phone', press: '.navicon', opens: 'dialog[open]', least: 4 },
  { who: 'a student’s phone', as: 'student1', screen: 'phone', press: '.navicon', opens: 'dialog[open]', least: 2 },
] as const)(
  'the school draws the home page’s top for $who before the application is there, which leaves it where it is',
  async ({ who: _, press, opens, least, ...visitor }, { visit, school }) => {
    const page = await visit(visitor)
    const looks = () =>
      page
        .locator(TOP)
        .evaluateAll((all) =>
          all.map((one) => [one.textContent, JSON.stringify(one.getBoundingClientRect()), getComputedStyle(one).color]),
        )
    for (const lang of ['en', 'ar']) {
      let release = () => {}
      const released = new Promise<void>((resolve) => {
        release = resolve
      })
      await page.route('**/assets/*.js', (route) => released.then(() => route.continue()))
      await page.goto('about:blank')
      await page.goto(`${school.url}/orvanta/?lang=${lang}`, { waitUntil: 'commit' })
      // A click needs exactly one match, so hidden twins are left out.
      await page.locator(press).filter({ visible: true }).click()
      // A pointer resting on the pressed part could color it differently, and the comparison
      // includes colors.
      await page.mouse.move(0, 0)
      await atRest(page)
      // Measured while the scripts are still held, so this is the server's drawing alone.
      const drawn = await looks()
      expect(drawn.length).toBeGreaterThanOrEqual(least)
      release()
      // What was pressed meanwhile opens.
      await page.locator(opens).first().waitFor()
      // The marketplace comes a frame after the tools.
      await expect.poll(async () => (await looks()).slice(0, drawn.length)).toEqual(drawn)
      // Without this the next language would add its route to the old one.
      await page.unroute('**/assets/*.js')
    }
  },
)

scenario('a search goes on in the storefront, and a tool opens in the teacher’s own folder', async ({ visit }) => {
  const page = await visit({ as: 'teacher' })
  const search = page.getByRole('textbox', { name: 'Search' })
  // The slash and the spaces are part of the search; the address is checked just as far as the
  // start of the filter.
  await search.fill('3/4 of a cake')
  await search.press('Enter')
  await expect.poll(() => page.url()).toContain('#!/marketplace/filter=')
  await page.goBack()
  await page.getByTitle('Create Activity').click()
  await expect.poll(() => page.url()).toContain('#!/edit-activity/directory/')
})

scenario('a visitor sees the marketplace and the tools, but nothing opens in a drive', async ({ visit }) => {
  const page = await visit()
  await page.locator('.marketplace-item').first().waitFor()
  // The last two tools would create something in a folder of one's own, so they are disabled for a
  // visitor and give null.
  expect(await findTools(page)).toEqual([expect.any(String), expect.any(String), expect.any(String), null, null])
  await page.getByRole('link', { name: 'How steep is the line?' }).click()
  await expect.poll(() => page.url()).toContain('#!/product/itemId=')
})

scenario('a student who opens the school’s address is among their classes', async ({ visit }) => {
  const page = await visit({ as: 'student1', screen: 'phone' })
  await page.getByRole('heading', { name: 'My feed' }).waitFor()
  await page.getByRole('link', { name: 'Orvanta' }).click()
  await page.getByRole('heading', { name: 'My feed' }).waitFor()
})

scenario.for(['phone', 'tablet'] as const)('a visitor reads the home page on a %s', async (screen, { visit }) => {
  const page = await visit({ screen })
  await expect.poll(() => page.locator('.marketplace-item').count()).toBe(3)
  // The banner must be absent here, not merely hidden, as `count()` includes hidden elements.
  expect(await page.locator('.ov-homepage-banner').count()).toBe(0)
  expect(await findSidewaysScroll(page)).toBe(0)
  expect(await findBarriers(page)).toEqual([])
  await takePicture(page, `home page on a ${screen}`)
})

/** A word that only the code of each has. */
const HEAVY = { editor: 'ProseMirror', stage: 'ov-card-stage', game: 'ov-game-stage', chart: 'recharts' }

scenario('the home page fetches no heavy code, also not once it stands', async ({ visit }) => {
  const page = await visit({ as: 'teacher' })
  await page.locator('.marketplace-item').nth(3).waitFor()
  // These buttons have to stand before the list of fetched files is read, so that late fetches
  // count too.
  for (const name of ['Connected class', 'Award Badges', 'Maya']) await page.getByRole('button', { name }).waitFor()
  const fetched = await page.evaluate(() => performance.getEntriesByType('resource').map(({ name }) => name))
  const folder = join(buildFolder, 'plugins/orvanta/assets')
  // Takes plain file names as well as whole addresses, because `basename` cuts both down to the
  // name in the build folder. The kinds come back in the order of `HEAVY`.
  const findHeavy = (files: string[]) => {
    const scripts = files
      .filter((file) => file.endsWith('.js'))
      .map((file) => readFileSync(join(folder, basename(file))))
    return Object.entries(HEAVY).flatMap(([kind, word]) =>
      scripts.some((script) => script.includes(word)) ? kind : [],
    )
  }
  // Each word must still occur somewhere in the build. If a library changed its wording, the check
  // below would pass without testing anything.
  expect(findHeavy(readdirSync(folder))).toEqual(Object.keys(HEAVY))
  expect(findHeavy(fetched)).toEqual([])
})
