/*
 * Tests the dialogs in which an editor picks something from the drive, used by keyboard once they
 * are open. The editors are shown in a gallery, so reachSchool passes their requests on to a real
 * school, where the teacher has been signed in. tabTo and goTo move the focus the way a person
 * would and fail when it can't get there.
 */
import type { Locator, Page } from 'playwright-core'
import { addFileEntry } from '#tenant-server/src/resources/drive/core/addFileEntry.ts'
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import { expect, findBarriers, sample, story } from '../support/galleryHarness.ts'

/** The gallery's editors open the drive's choosers; their requests go to the school. */
async function reachSchool(page: Page, school: string): Promise<void> {
  await page.route('**/fundara/**', async (route) => {
    const { pathname, search } = new URL(route.request().url())
    // The cookie and origin headers are left out because they belong to the gallery's address.
    // page.request shares the cookies of the browser context and adds those that fit the school,
    // such as the ones from signing in.
    const { cookie: _, origin: __, ...headers } = route.request().headers()
    const response = await page.request.fetch(school + pathname + search, {
      method: route.request().method(),
      headers,
      data: route.request().postData() ?? undefined,
    })
    await route.fulfill({ response })
  })
}

async function tabTo(page: Page, goal: Locator): Promise<void> {
  await goal.waitFor()
  // The focus is looked at before each press, so the goal may be at most 14 presses away. After
  // the 15th the search is given up.
  for (let presses = 0; presses < 15; presses++) {
    if (await goal.evaluate((element) => element === document.activeElement)) return
    await page.keyboard.press('Tab')
  }
  throw new Error("The keyboard doesn't get there")
}

/** Tab leads to the list, and the arrows to its row. */
async function goTo(page: Page, row: Locator): Promise<void> {
  // A list has one row that Tab can reach, the one with tabindex 0. It is looked up through the
  // row's parent, so both must lie in the same list.
  await tabTo(page, row.locator('xpath=..').locator('[role=option][tabindex="0"]'))
  // Only the down arrow is used, and the loop ends once the row itself has the focus.
  while (!(await row.evaluate((element) => element === document.activeElement))) await page.keyboard.press('ArrowDown')
}

story(
  'the attachment panel takes a picture by keyboard alone, and no script as a link',
  async ({ open, signIn, school }) => {
    const page = await open('?kit=Editor')
    await signIn(page, 'teacher')
    await reachSchool(page, school.url)
    // A small cut of the page serves as a real PNG. The file is stored first and then entered in
    // the teacher's drive, where the search can find it.
    const png = await page.screenshot({ clip: { x: 0, y: 0, width: 40, height: 30 } })
    const file = school.files.add(png, { type: 'image/png', name: 'Sunrise.png' })
    addFileEntry(actorFor(school.db, 'teacher'), file)
    const section = sample(page, 'Editor')
    await section.getByRole('textbox').first().click()
    await section
      .getByRole('button', { name: /attach/i })
      .first()
      .click()
    const dialog = page.getByRole('dialog', { name: 'Choose Attachment' })
    const attach = dialog.getByRole('button', { name: 'Attach' })

    await dialog.getByText('Web URL').click()
    await dialog.getByLabel('Link').fill('example.org')
    expect(await attach.isEnabled()).toBe(true)
    // An address without a scheme was accepted above; one that would run a script has to leave
    // Attach disabled.
    await dialog.getByLabel('Link').fill('javascript:alert(1)')
    expect(await attach.isEnabled()).toBe(false)

    await dialog.getByText('Resources').click()
    await tabTo(page, dialog.getByRole('textbox', { name: 'Search' }))
    await page.keyboard.type('sun')
    await page.keyboard.press('Enter')
    const row = dialog.getByRole('button', { name: /Sunrise/ })
    await tabTo(page, row)
    await page.keyboard.press('Enter')
    expect(await findBarriers(page)).toEqual([])
    // No Tab comes between the two presses of Enter, so the first has to leave the focus where the
    // second attaches the picture.
    await page.keyboard.press('Enter')
    // The address ends with the id of the stored file, so it is this picture that arrived in the
    // text.
    await section.locator(`img[src$="${file.id}"]`).first().waitFor()
  },
)

story('the older dialog finds and chooses a picture by keyboard alone', async ({ open, signIn, school }) => {
  const page = await open('?kit=richTextBinding')
  await signIn(page, 'teacher')
  await reachSchool(page, school.url)
  const section = sample(page, 'richTextBinding')
  await section.getByRole('textbox').first().click()
  await page.getByRole('button', { name: 'Add Resource' }).first().click()
  const dialog = page.getByRole('region', { name: 'Select a resource' })
  const select = dialog.getByRole('button', { name: 'Select', exact: true })
  await goTo(page, dialog.getByRole('option', { name: /Science/ }))
  await page.keyboard.press('Enter')
  await dialog.getByRole('option', { name: /Worksheets/ }).waitFor()
  // Moving the focus to a row isn't choosing it: Select must stay disabled until Enter is pressed
  // on the picture further down.
  await page.keyboard.press('ArrowDown')
  await dialog.getByRole('option').first().and(page.locator(':focus')).waitFor()
  expect(await select.isEnabled()).toBe(false)
  await goTo(page, dialog.getByRole('option', { name: /The water cycle/ }))
  await page.keyboard.press('Enter')
  await expect.poll(() => select.isEnabled()).toBe(true)
  await tabTo(page, select)
  await page.keyboard.press('Enter')
  await section.getByRole('textbox').locator('img[src*="downloadResourceFile"]').waitFor()
  expect(await dialog.count()).toBe(0)
})
