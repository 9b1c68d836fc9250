/*
 * Uses the page with the keyboard alone and follows where the focus goes. Most steps put the focus
 * on a button, press Enter, and check that the focus has moved into what opened; after Escape or a
 * closing button it must be back on the button that opened it. Two small helpers read the focus,
 * by name or by a surrounding element. The checks poll, because the focus may move a little after
 * the key.
 */
import type { Page } from 'playwright-core'
import { demoAssessmentId } from '#tenant-server/src/resources/assessments/testAssessments.ts'
import { entryNamed } from '#tenant-server/src/resources/assignments/testAssignments.ts'
import { openQuestion } from '../support/assessmentPage.ts'
import { button, openBuilder, shape, text, untilSaved } from '../support/builderPage.ts'
import { classPageOf } from '../support/classPage.ts'
import { expect, scenario, takePicture } from '../support/harness.ts'
import { storedComponents, storeLesson } from '../support/stagePage.ts'

/** The name of what has the focus. */
const focused = (page: Page) =>
  page.evaluate(() => document.activeElement?.ariaLabel ?? document.activeElement?.textContent)
/**
 * An element counts as being within itself, so the selector "input" holds when the focus is on the
 * input.
 */
const isFocusIn = (page: Page, selector: string) =>
  page.evaluate((holder) => document.activeElement?.closest(holder) !== null, selector)

/**
 * Sets the focus directly instead of tabbing to the button, then opens it with a real key press.
 * The button thus has the focus beforehand, which is what makes its return worth checking. Where
 * several share the name, the first is taken.
 */
async function pressOn(page: Page, name: string): Promise<void> {
  await button(page, name).first().focus()
  await page.keyboard.press('Enter')
}

scenario('a text on a card is reached, changed and moved without a pointer', async ({ visit }) => {
  const page = await visit({ as: 'teacher' })
  const lesson = await storeLesson(page, [shape('box', 'rect', { left: 500, top: 60 }), text('words', 'Whales')])
  // Reads the stored card on every call; the text is found by its id and has to exist.
  const stored = async () => (await storedComponents(page, lesson)).find(({ id }) => id === 'words')!
  await openBuilder(page, lesson)
  // Tabs on until the card has the focus, without fixing how many stops come before it. After 60
  // presses without success it fails, rather than going round for ever.
  for (let step = 0; (await focused(page)) !== 'Card: copy, paste and move what is selected'; step++) {
    expect(step, 'Tab comes to the card').toBeLessThan(60)
    await page.keyboard.press('Tab')
  }
  await takePicture(page, 'builder card by keyboard')
  await page.keyboard.press('Tab')
  // The status only has to be in the document, as it may be meant for screen readers and not for
  // the eye.
  await page.getByRole('status').getByText('Rect').waitFor({ state: 'attached' })
  await page.keyboard.press('Tab')
  await page.getByRole('status').getByText('Whales').waitFor({ state: 'attached' })
  // Enter goes into the text of the component just announced, so typing adds to "Whales" instead
  // of acting on the card.
  await page.keyboard.press('Enter')
  await expect.poll(() => isFocusIn(page, '.ov-card-text')).toBe(true)
  await page.keyboard.type(' sing')
  // Leaves the text first; within it, Shift and an arrow would select letters and not move the
  // component.
  await page.keyboard.press('Escape')
  await page.keyboard.press('Shift+ArrowRight')
  await untilSaved(page)
  // The words and the new place come from two kinds of change, typing and an arrow key, and both
  // must have reached the store.
  await expect.poll(async () => (await stored()).blob.content).toContain('Whales sing')
  await expect.poll(async () => (await stored()).styles.left).toBe(80)
})

scenario('whoever opens a panel by keyboard is in it, and back at its button afterwards', async ({ visit, school }) => {
  const page = await visit({ as: 'teacher', route: 'edit-activity/directory' })
  await page.getByRole('dialog', { name: 'Choose an activity' }).waitFor()
  // The page opens with this dialog, which has to go before the row behind it can be used.
  await page.keyboard.press('Escape')
  await pressOn(page, 'Add a picture: Item, row 1')
  await expect.poll(() => isFocusIn(page, '.drive-browser-panel')).toBe(true)
  await page.keyboard.press('Escape')
  await expect.poll(() => focused(page)).toBe('Add a picture: Item, row 1')

  await openBuilder(page, await storeLesson(page, [text('again', 'Whales')]))
  await pressOn(page, 'Preview')
  await expect.poll(() => isFocusIn(page, '.ov-lesson-builder__preview')).toBe(true)
  // The way out is a button inside the preview, and yet the focus has to return to the one that
  // opened it.
  await pressOn(page, 'Exit')
  await expect.poll(() => focused(page)).toBe('Preview')

  const open = (route: string) => page.goto(`${school.url}/orvanta/#!/${route}`)
  await open(`edit-rubric/${entryNamed(school.db, 'Explaining a calculation').id}`)
  await pressOn(page, 'Properties')
  await expect.poll(() => isFocusIn(page, '.ov-module__secondary')).toBe(true)
  await pressOn(page, 'Cancel')
  await expect.poll(() => focused(page)).toBe('Properties')

  await open('class')
  await classPageOf(page).open('Maths 5B', 'Roster')
  await pressOn(page, 'Edit')
  await expect.poll(() => isFocusIn(page, 'input')).toBe(true)
  await page.keyboard.press('Escape')
  await expect.poll(() => focused(page)).toBe('Edit')

  await open(`assessment-builder/${demoAssessmentId(school.db)}`)
  await pressOn(page, 'Edit question 3')
  // The question must be open before the focus is looked for in its card.
  await openQuestion(page).waitFor()
  await expect.poll(() => isFocusIn(page, '.ab-row__card:not(.mod-closed)')).toBe(true)
})

scenario('the menu of a section and the panel of a presenter are reached by their keys', async ({ visit }) => {
  const page = await visit({ as: 'teacher', route: 'planner/' })
  const { keyboard } = page
  await button(page, 'Card 1').focus()
  // Going up from the first card leads to the heading of its section, and one Tab further to the
  // section's menu.
  await keyboard.press('ArrowUp')
  await expect.poll(() => focused(page)).toBe('Section 1')
  await keyboard.press('Tab')
  await expect.poll(() => focused(page)).toBe('Options: Section 1')

  await pressOn(page, 'Present')
  await pressOn(page, 'Poll')
  await expect.poll(() => isFocusIn(page, '.ov-lesson-connection-panel__panel')).toBe(true)
  // Escape closes the panel but not the presentation: its Poll button is still there to take the
  // focus.
  await keyboard.press('Escape')
  await expect.poll(() => focused(page)).toBe('Poll')
})
