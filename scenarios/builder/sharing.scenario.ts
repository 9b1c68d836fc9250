/*
 * Covers what happens when a lesson leaves its maker's hands: it is shared, edited together,
 * copied, read, printed, or left while an edit is still unsaved. Where two people are involved,
 * each gets a page from their own visit, and what one does is awaited on the other's page without
 * a reload. The school is also reached directly, through its database, its requests, and by
 * stopping and starting it, to set up states and to confirm that a refusal is not just a matter of
 * the page.
 */
import {
  button,
  carouselOn,
  menuItem,
  openBuilder,
  openCardMenu,
  openPanel,
  panelOn,
  text,
  thumbnail,
  untilSaved,
} from '../support/builderPage.ts'
import { expect, scenario, takePicture } from '../support/harness.ts'
import { askSchool, cardOn, storedCards, storedComponents, storeLesson } from '../support/stagePage.ts'

scenario.override('needsFullBrowser', true)

/**
 * One card for each word, with the word serving as both id and text of its single component.
 */
const cardsSaying = (...words: string[]) => words.map((word) => [text(word, word)])

scenario('a colleague edits along until sharing ends', async ({ visit, tolerate }) => {
  tolerate(/LessonBuilderPage -> open/)
  const page = await visit({ as: 'teacher' })
  const lesson = await storeLesson(page, ...cardsSaying('Mine', 'Yours'))
  await openBuilder(page, lesson)
  await button(page, 'Share').click()
  const sharing = panelOn(page).getByRole('switch')
  await sharing.click()
  const address = await page.getByLabel('Link to this lesson').inputValue()
  await takePicture(page, 'builder/share')

  const colleague = await visit({ as: 'teacher2', address })
  await thumbnail(colleague, 2).click()
  // nth counts from 0, so card 2 is the third item of this list; the first item belongs to no
  // card.
  const secondRow = carouselOn(page).getByRole('listitem').nth(2)
  await secondRow.locator('.avatar').waitFor()
  await openCardMenu(page, 2)
  // As long as the colleague is on card 2, whose row shows the avatar, the owner cannot remove it.
  expect(await menuItem(page, 'Remove').isDisabled()).toBe(true)
  await page.keyboard.press('Escape')

  await button(colleague, 'Shapes').click()
  await button(colleague, 'Triangle').click()
  // The colleague's triangle arrives as a path in the owner's thumbnail. The new name then travels
  // the opposite way, so both directions are covered.
  await secondRow.locator('path').first().waitFor()
  await page.getByRole('textbox', { name: 'Rename' }).fill('Ours')
  await page.keyboard.press('Enter')
  await colleague.getByRole('heading', { name: 'Ours' }).waitFor()
  await button(page, 'Collaborate').click()
  await takePicture(page, 'builder/together')
  await panelOn(page).getByText('Card 2').click()
  await cardOn(page).getByText('Yours').waitFor()

  await button(page, 'Share').click()
  // The same switch as before, so this second click turns sharing off.
  await sharing.click()
  await colleague.getByText('The owner has stopped sharing this lesson.').waitFor()
  await cardOn(colleague).waitFor({ state: 'detached' })
  await colleague.goto(address)
  await colleague.getByText('or it is not shared with you.').waitFor()
  // The page has already turned the colleague away. The request shows that the school itself
  // refuses as well.
  await expect(askSchool(colleague, '/drive/item/share/crud', { id: lesson })).rejects.toThrow()
})

scenario('a lesson that one may only read says so, and a card is copied to another', async ({ visit, school }) => {
  const page = await visit({ as: 'teacher' })
  const lesson = await storeLesson(page, ...cardsSaying('Travels'))
  await openBuilder(page, lesson)
  await openCardMenu(page, 1)
  await menuItem(page, 'Copy card to a lesson').click()
  await panelOn(page)
    .getByRole('option', { name: /^Fractions/ })
    .click()
  await takePicture(page, 'builder/copy card')
  await panelOn(page).locator('footer .button-primary').click()
  await button(page, 'Go to lesson').click()
  await page.getByRole('heading', { name: 'Fractions' }).waitFor()
  // The page is now on the target lesson, so its id comes from the address. The copied card is
  // expected at the end.
  const copy = (await storedCards(page, page.url().split('/').at(-1)!)).at(-1)
  expect(copy?.components).toMatchObject([{ blob: { content: '<p>Travels</p>' } }])

  // Set in the database, without going through the share panel: with both flags on, a colleague
  // can open the lesson but not edit it.
  school.db.run('UPDATE drive_entry SET open_collaboration = 1, protected = 1 WHERE object_id = ?', lesson)
  const reader = await visit({ as: 'teacher2', route: `planner/${lesson}` })
  await reader.getByText('You can look at this lesson, but not edit it').waitFor()
  await cardOn(reader).getByText('Travels').waitFor()
  await takePicture(reader, 'builder/read only')
  for (const name of ['Shapes', 'Add Card']) expect(await button(reader, name).isDisabled(), name).toBe(true)
})

scenario('five cards, one of them hidden, are printed on four pages', async ({ visit }) => {
  const page = await visit({ as: 'teacher' })
  // Runs in each frame before its own scripts. Instead of opening a print dialog, print notes the
  // frame's address on the topmost window, where the scenario can read it even if a frame inside
  // the page did the printing.
  await page.addInitScript(() => {
    window.print = () => Object.assign(top!, { printed: location.href })
  })
  const lesson = await storeLesson(page, ...cardsSaying('One', 'Two', 'Three', 'Four', 'Five'))
  await openBuilder(page, lesson)
  await openCardMenu(page, 2)
  await menuItem(page, 'Hide').click()
  await button(await openPanel(page, 'Print'), 'Print').click()
  const printed = await page.waitForFunction(() => Reflect.get(window, 'printed'))

  await page.goto(await printed.jsonValue())
  await page.getByText('Five').waitFor()
  expect(await page.getByText('Two').count()).toBe(0)
  const pdf = await page.pdf({ preferCSSPageSize: true })
  // Latin-1 turns each byte into one character, so the raw file can be searched. The word boundary
  // keeps /Pages, the node above the pages, out of the count.
  expect(pdf.toString('latin1').match(/\/Type\s*\/Page\b/g)).toHaveLength(4)
})

scenario('only web addresses become links, and Exit asks while an edit waits', async ({ visit, school, tolerate }) => {
  // Stopping the school in the middle of the scenario makes requests and the socket fail, and
  // those errors are expected.
  tolerate(/ERR_(CONNECTION|SOCKET|EMPTY_RESPONSE)|WebSocket/)
  const page = await visit({ as: 'teacher' })
  const lesson = await storeLesson(page, [])
  const panel = panelOn(page)
  await openBuilder(page, lesson)
  await button(page, 'Link').click()
  const link = panel.getByRole('textbox', { name: 'Link' })
  await link.fill('javascript:alert(1)')
  expect(await button(panel, 'Add').isDisabled()).toBe(true)
  await link.fill('example.org/water')
  await panel.getByText('Show as a link').click()
  await button(panel, 'Add').click()
  await expect
    .poll(() => storedComponents(page, lesson))
    .toMatchObject([{ blob: { url: 'https://example.org/water' } }])
  // The link has to be saved before the school stops, so that the duplicated card is the one edit
  // left waiting.
  await untilSaved(page)

  await school.stop()
  await openCardMenu(page, 1)
  await menuItem(page, 'Duplicate').click()
  await button(page, 'Exit').click()
  await page.getByText('Data has not been saved, exit anyway?').waitFor()
  await button(page, 'Stay').click()
  await school.start()
  // After Stay the page still holds the waiting edit and sends it once the school is back. The two
  // stored cards prove it, and the last Exit then leaves without a question.
  await untilSaved(page)
  expect(await storedCards(page, lesson)).toHaveLength(2)
  await button(page, 'Exit').click()
  await page.waitForURL(/#!\/drive/)
})
