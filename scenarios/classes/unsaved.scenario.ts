/*
 * Tries what becomes of unsaved typing on the class page when the teacher leaves, goes through the
 * browser's history or saves over another window's work. The scenarios act through the helpers of
 * classPageOf and answer the page's dialogs, then look at the field to see whether the text
 * survived. That a question comes just once is shown by the absence of a further dialog, so those
 * checks come after the page has settled.
 */
import type { Page } from 'playwright-core'
import { atRest } from '../support/atRest.ts'
import { classPageOf } from '../support/classPage.ts'
import { expect, scenario, takePicture } from '../support/harness.ts'

const questions = (page: Page) => page.getByRole('alertdialog')

scenario('whatever a teacher has typed on the class page is asked for once before it goes', async ({ visit }) => {
  const page = await visit({ as: 'teacher', route: 'drive' })
  const { button, heading, act, node, answer } = classPageOf(page)
  // Changing the hash inside the page leaves the drive behind it in the history, so going back
  // later really leaves the class page.
  await page.evaluate(() => (location.hash = '#!/class'))
  await heading('Overview').waitFor()

  await button('New class').click()
  await page.getByLabel('Class name').fill('Choir')
  await page.goBack()
  await answer('No')
  await node('Maths 5B').click()
  await answer('No')
  // The answer No must close the question for good; a second one would still be attached here.
  await questions(page).waitFor({ state: 'detached' })
  expect(await page.getByLabel('Class name').inputValue()).toBe('Choir')
  await node('Maths 5B').click()
  await answer('Yes')
  await heading('Maths 5B').waitFor()

  await act('Maths 5B', 'Edit class')
  await page.getByLabel('Class name').fill('Maths 5B, second half')
  await page.goBack()
  await answer('No')
  expect(await page.getByLabel('Class name').inputValue()).toBe('Maths 5B, second half')
  await page.goBack()
  await answer('Yes')
  await heading('Maths 5B').waitFor()
  expect(await questions(page).count()).toBe(0)
})

scenario('a half-written list of students is asked for once when the teacher goes forward', async ({ visit }) => {
  const page = await visit({ as: 'teacher', route: 'class' })
  const { open, heading, button, answer } = classPageOf(page)
  await open('Reading Club', 'Roster')
  // Opening another class and going back leaves an entry ahead in the history, which goForward
  // needs.
  await open('Maths 5B')
  await page.goBack()
  await heading('Roster').waitFor()
  await button('Add students').click()
  await page.getByLabel('First name').first().fill('Ana')
  await page.goForward()
  await answer('No')
  await page.waitForURL(/ROSTER/)
  // Whatever else the page asks for stands there by the time that it has drawn again.
  await atRest(page)
  expect(await questions(page).count()).toBe(0)
  expect(await page.getByLabel('First name').first().inputValue()).toBe('Ana')
})

scenario('of what a teacher has written in two windows, she chooses which stays', async ({ visit }) => {
  // Both windows open the grouping before either saves, so each starts from the same stored state.
  const openWindow = async () => {
    const page = await visit({ as: 'teacher', route: 'class' })
    const hands = classPageOf(page)
    await hands.open('Maths 5B', 'Roster')
    await hands.node('Tables').click()
    return { ...hands, page, name: page.getByLabel('Grouping name') }
  }
  const [first, second] = [await openWindow(), await openWindow()]
  await second.name.fill('Version 2')
  await first.name.fill('Version 1')
  await first.button('Save').click()
  await first.heading('Version 1').waitFor()
  await second.button('Save').click()
  await second.page.getByText(/has saved another version/).waitFor()
  await takePicture(second.page, 'classes/two versions')
  await second.answer('Cancel')
  // Cancel decides nothing, so the second save meets the same question again.
  await second.button('Save').click()
  await second.answer('My version')
  await second.heading('Version 2').waitFor()

  // The first window still builds on its own Version 1 while Version 2 is stored, so this save
  // conflicts too; taking that version gives up Version 3.
  await first.name.fill('Version 3')
  await first.button('Save').click()
  await first.answer('That version')
  await first.heading('Version 2').waitFor()
})
