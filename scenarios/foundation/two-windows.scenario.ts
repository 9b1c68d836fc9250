/*
 * Opens two signed-in pages of the same teacher and has one change what the other still shows.
 * What joins them is the demo school's server, since `visit` gives each page a browser context of
 * its own. The first scenario deletes, creates and renames in one window, then sends the other the
 * event of a chosen tab and waits there for the news. The second deletes an item bank while it is
 * being edited elsewhere and expects saving to bring it back.
 */
import type { Page } from 'playwright-core'
import { demoBankIds } from '#tenant-server/src/resources/itemBanks/testBanks.ts'
import { bankOf } from '../support/bankPage.ts'
import { classPageOf } from '../support/classPage.ts'
import { driveOf } from '../support/drivePage.ts'
import { expect, scenario, takePicture } from '../support/harness.ts'

/** As the browser tells a page whose tab is chosen again. */
const comeBackTo = (page: Page) => page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))

scenario('a window shows what another one has changed as soon as the teacher comes back to it', async ({ visit }) => {
  const [page, other] = [await visit({ as: 'teacher', route: 'drive' }), await visit({ as: 'teacher', route: 'drive' })]
  const [drive, otherDrive] = [driveOf(page), driveOf(other)]
  // This selection has to survive the refresh: the details must still be headed "Fractions" once
  // the other window's changes have arrived.
  await drive.select('Fractions')
  await otherDrive.select('Halves and quarters')
  await otherDrive.act('Delete')
  await classPageOf(other).answer('Delete')
  // The deletion must be through before the first window is told to look again, or it could fetch
  // the old list.
  await otherDrive.row('Halves and quarters').waitFor({ state: 'detached' })
  await otherDrive.create('Folder')
  await other.getByRole('textbox', { name: 'Folder name' }).fill('Geometry')
  await other.keyboard.press('Enter')
  await otherDrive.folder('Geometry').waitFor()
  await comeBackTo(page)
  await drive.folder('Geometry').waitFor()
  await drive.row('Geometry').waitFor()
  // `count()` doesn't wait. It can be trusted here because the row of "Geometry" has already
  // arrived with the refresh.
  expect(await drive.row('Halves and quarters').count()).toBe(0)
  expect(await drive.details.getByRole('heading', { name: 'Fractions', exact: true }).isVisible()).toBe(true)

  for (const one of [page, other]) await one.getByRole('link', { name: 'Classes', exact: true }).click()
  const [classes, otherClasses] = [classPageOf(page), classPageOf(other)]
  // The first window stands on the calendar, so one return has to renew both the tree of classes
  // and the open week.
  await classes.node('Calendar').click()
  await classes.heading('Calendar').waitFor()
  await otherClasses.open('Maths 5B')
  await otherClasses.act('Maths 5B', 'Edit class')
  await other.getByLabel('Class name').fill('Maths 6B')
  await otherClasses.button('Save').click()
  await otherClasses.heading('Maths 6B').waitFor()
  await otherClasses.node('Calendar').click()
  await other
    .getByRole('button', { name: /^Add an event/ })
    .first()
    .click()
  await other.getByLabel('Title').fill('Museum')
  await otherClasses.button('Save').click()
  await other.locator('.ov-week__entry', { hasText: 'Museum' }).waitFor()
  await comeBackTo(page)
  await classes.node('Maths 6B').waitFor()
  await page.locator('.ov-week__entry', { hasText: 'Museum' }).waitFor()

  const both = [classes, otherClasses]
  // Both windows ask for confirmation before either gets an answer, so the second one deletes a
  // class that is already gone. `open` and `act` are taken off their objects and must therefore
  // work without `this`.
  for (const { open, act } of both) {
    await open('Maths 6B')
    await act('Maths 6B', 'Delete class')
  }
  for (const { answer, node } of both) {
    await answer('Delete class')
    await node('Maths 6B').waitFor({ state: 'detached' })
  }
})

scenario(
  'what a teacher writes outlives the item bank that she deletes in another window',
  async ({ visit, school }) => {
    const { own } = demoBankIds(school.db)
    // The bank has to be open here before the other window deletes it.
    const page = await visit({ as: 'teacher', route: `edit-bank/${own}` })
    const other = await visit({ as: 'teacher', route: 'drive' })
    const bank = bankOf(page)
    await bank.choose('smallest')
    const drive = driveOf(other)
    await drive.select('Grade 5 questions')
    await drive.act('Delete')
    await classPageOf(other).answer('Delete')
    await drive.row('Grade 5 questions').waitFor({ state: 'detached' })
    await bank.write('Question text', 'Which is the least?')
    await bank.save()
    await page.getByText(/^This had been deleted elsewhere/).waitFor()
    await takePicture(page, 'bank restored')
    // After a reload the questions can't come from the page's memory. "closest" isn't written in
    // this scenario, so more than the edited question must be back.
    await page.reload()
    for (const question of ['Which is the least?', 'closest']) await bank.row(question).waitFor()
  },
)
