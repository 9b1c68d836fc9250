/*
 * Exercises older gallery components through their visible roles: a legacy view, confirmation
 * questions, a panel, paged lists, a long list with a search, a tree and a menu. Each story opens
 * its own gallery page by its `?kit=` name and acts on it. Apart from the story of the paged
 * lists, they then compare the sample's log of calls with the calls expected, in order. A story
 * that presses outside a panel or menu first waits through `untilWatching`, or the press would go
 * unheard. States that settle late are polled, while a plain read demands that the state holds
 * already.
 */
import type { Page } from 'playwright-core'
import { callsOf, expect, sample, story, takePicture } from '../support/galleryHarness.ts'

/** An opened panel or menu hears of presses outside only after 100 ms of its page's own time. */
const untilWatching = (page: Page) => page.evaluate(() => new Promise<void>((resolve) => setTimeout(resolve, 100)))

story('an older view follows its fields inside a newer screen and leaves nothing behind', async ({ open }) => {
  const page = await open('?kit=LegacyView')
  const section = sample(page, 'LegacyView')
  await section.getByLabel('Name').fill('Grace Lund')
  await expect.poll(() => section.getByRole('heading', { level: 3 }).textContent()).toBe('Grace Lund')
  await section.getByLabel('Locked').check()
  expect(await section.getByLabel('Name').isDisabled()).toBe(true)
  await section.getByRole('button', { name: 'Present or absent' }).click()
  await section.getByText('Absent today').waitFor()
  await section.getByRole('button', { name: 'Greet' }).click()
  // `fill` enters the name in one input event, so one set call is expected for it. The whole log
  // is compared, so a repeated or additional call fails too.
  expect(await callsOf(section)).toEqual([
    'set("name", "Grace Lund")',
    'set("isLocked", true)',
    'set("isPresent", false)',
    'student:greeted("Grace Lund")',
  ])
  await section.scrollIntoViewIfNeeded()
  await takePicture(page, 'older view')
  await section.getByRole('button', { name: 'Remove' }).click()
  // `count` doesn't wait, so the view and its container must be gone by the time the click has
  // returned.
  expect(await section.locator('.legacy-renderer-container, .ov-legacy-view').count()).toBe(0)
})

story('questions close newest first, and a question opened with Enter waits for its own answer', async ({ open }) => {
  const page = await open('?kit=ConfirmWindow#!/lessons')
  // The page starts on one hash route so that the later change to another moves within the same
  // page and the log is kept.
  const section = sample(page, 'ConfirmWindow')
  await section.getByRole('button', { name: 'Ask with Enter' }).focus()
  await page.keyboard.down('Enter')
  const question = page.getByRole('alertdialog', { name: 'Save the lesson?' })
  await question.waitFor()
  // The key is still held.
  await page.keyboard.down('Enter')
  await page.keyboard.up('Enter')
  await takePicture(page, 'older question')
  // Neither the repeated press nor the release may count as an answer: the dialog still stands and
  // nothing is logged. The fresh press below is what gives "yes".
  expect([await question.isVisible(), await callsOf(section)]).toEqual([true, []])
  await page.keyboard.press('Enter')
  await question.waitFor({ state: 'hidden' })

  // Two questions are then open at once, with "Keep the answers?" as the newer one. Escape
  // therefore closes that one first and "End the session?" second, which is also their order in
  // the log.
  const askTwice = async () => {
    await section.getByRole('button', { name: 'Ask twice' }).click()
    await page.getByRole('alertdialog', { name: 'Keep the answers?' }).waitFor()
  }
  await askTwice()
  await page.keyboard.press('Escape')
  await page.getByRole('alertdialog', { name: 'Keep the answers?' }).waitFor({ state: 'hidden' })
  await page.keyboard.press('Escape')
  await page.getByRole('alertdialog').waitFor({ state: 'hidden' })
  await askTwice()
  // Leaving the route must close both open questions, and the log shows each answered with "no",
  // again the newer one first.
  await page.evaluate(() => location.assign('#!/classes'))
  // Two dialogs can match here, and waiting on a locator with two matches would throw without
  // `first()`.
  await page.getByRole('alertdialog').first().waitFor({ state: 'hidden' })
  expect(await callsOf(section)).toEqual([
    'Save the lesson? yes()',
    'Keep the answers? no()',
    'End the session? no()',
    'Keep the answers? no()',
    'End the session? no()',
  ])
})

story('a press beside a changed panel asks before the changes are lost', async ({ open }) => {
  const page = await open('?kit=ModuleLayout')
  const section = sample(page, 'ModuleLayout')
  // Only the start of the text is in sight.
  const leave = () => section.getByText('Lessons').click({ force: true, position: { x: 4, y: 4 } })
  const prompt = async () => {
    await section.getByRole('button', { name: 'Rename' }).click()
    await section.getByLabel('New name').fill('Halves')
    await untilWatching(page)
    // Pressed after the panel has begun to watch: a press within it must reach the check box and
    // not count as one outside.
    await section.getByText('In copies too').click()
    expect(await section.getByLabel('In copies too').first().isChecked()).toBe(true)
    await leave()
  }
  await prompt()
  const question = page.getByRole('alertdialog', { name: 'Discard changes?' })
  await takePicture(page, 'older panel')
  await question.getByRole('button', { name: 'No' }).click()
  await question.waitFor({ state: 'hidden' })
  // "No" keeps the panel with its typed name, so the same press outside can raise the question a
  // second time.
  expect(await section.getByLabel('New name').inputValue()).toBe('Halves')
  await leave()
  await question.getByRole('button', { name: 'Yes' }).click()
  await section.getByLabel('New name').waitFor({ state: 'hidden' })
  expect(await page.locator('body > .overlay, .middle-right-wrap > .overlay').count()).toBe(0)
  // Leaving is tried twice but `dispose()` is logged once, as the first try was answered with
  // "No".
  expect(await callsOf(section)).toEqual(['prompted()', 'dispose()'])
})

const listOf = (page: Page, paging: string) => page.locator(`[data-paging="${paging}"]`)

story('lists read their pages in five ways and find their selection again', async ({ open }) => {
  // The hash already names item 3 of the navigation list, so Lesson 3 must come up selected with
  // no click made.
  const page = await open('?kit=PagedListView#!/lessons/navigation-s=navigation-s-3')
  const rows = (paging: string) => listOf(page, paging).getByRole('option')
  await expect.poll(() => rows('all').count()).toBe(8)
  await expect.poll(() => rows('min-max').count()).toBe(3)
  await listOf(page, 'min-max').getByRole('button', { name: 'Show more' }).click()
  await expect.poll(() => rows('min-max').count()).toBe(9)
  await listOf(page, 'increment').getByRole('button', { name: 'Show more' }).click()
  await expect.poll(() => rows('increment').count()).toBe(6)
  const selected = listOf(page, 'navigation').getByRole('option', { selected: true })
  await expect.poll(() => selected.textContent()).toBe('Lesson 3')
  // Lessons 1 to 4 fill the first page, so the second begins with Lesson 5.
  await listOf(page, 'navigation').getByRole('button', { name: '2', exact: true }).click()
  await expect.poll(() => rows('navigation').first().textContent()).toBe('Lesson 5')
  await rows('scroll').last().scrollIntoViewIfNeeded()
  // Counted before the list is scrolled to its end, so that a higher count afterwards shows that
  // more rows were read. Growth is all that is asked, not a page size.
  const before = await rows('scroll').count()
  await listOf(page, 'scroll')
    .locator('.ov-paged-list__scroller')
    .evaluate((list) => list.scrollTo(0, list.scrollHeight))
  await expect.poll(() => rows('scroll').count()).toBeGreaterThan(before)
  await takePicture(page, 'older lists')
})

story('a search shows its own results, and a changed record draws one row of 2000', async ({ open }) => {
  const page = await open('?kit=ListSource')
  const section = sample(page, 'ListSource')
  await expect.poll(() => section.getByRole('option').count()).toBe(2000)
  await section.getByRole('button', { name: 'Rename one of 2000' }).click()
  await section.getByText('Renamed', { exact: true }).waitFor()
  // The number in the log is how many rows were drawn again: 1 of 2000. A change that redraws the
  // whole list fails here.
  expect(await callsOf(section)).toEqual(['rows drawn again(1)'])
  await section.getByRole('button', { name: 'Search quickly' }).click()
  await expect.poll(() => section.getByRole('option').count()).toBe(111)
  // The count is read once more after a pause, without polling, because a result that comes in
  // late must not replace the one shown.
  await page.waitForTimeout(400)
  expect(await section.getByRole('option').count()).toBe(111)
})

story('a tree opens a path and changes the order', async ({ open }) => {
  const page = await open('?kit=TreeView')
  const section = sample(page, 'TreeView')
  await section.getByRole('button', { name: 'Go to year 8' }).click()
  await section.getByRole('treeitem', { name: 'Year 8', selected: true }).waitFor()
  await section.getByRole('button', { name: 'Move year 8 up' }).click()
  await expect.poll(() => section.getByRole('treeitem', { level: 3 }).first().textContent()).toContain('Year 8')
  await section.getByRole('treeitem', { name: 'Art' }).click()
  await takePicture(page, 'older tree')
  // "Go to year 8" selects its item without logging a change of selection; the log has one for the
  // press on Art alone.
  expect(await callsOf(section)).toEqual(['tree:item:updated("year8")', 'tree:selection:changed("art")'])
})

story('a menu closes on a press outside, which does nothing else', async ({ open }) => {
  const page = await open('?kit=DropdownMenuView')
  const section = sample(page, 'DropdownMenuView')
  await section.getByRole('button', { name: 'Open the menu' }).click()
  await page.getByRole('menuitem', { name: 'Details' }).click()
  await untilWatching(page)
  await takePicture(page, 'older menu')
  await section.getByRole('link', { name: 'A link outside' }).click()
  // The menu has to be gone before the address is read, so that the press has taken effect by
  // then. The link itself must not be followed.
  await page.locator('.create-menu').waitFor({ state: 'hidden' })
  expect(page.url()).not.toContain('elsewhere')
  expect(await callsOf(section)).toEqual(['menu:selection:changed("Details")'])
})
