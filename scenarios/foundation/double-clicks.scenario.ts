/*
 * Double-clicks its way from the drive through the editor to a presentation, and checks after each
 * step how often it took effect. Menus, opening a lesson and adding a text must react once, while
 * Undo and Next must count each press. The numbers expected later depend on the lesson stored at
 * the start, with one text and four cards.
 */
import { button, text, untilSaved } from '../support/builderPage.ts'
import { driveOf } from '../support/drivePage.ts'
import { expect, scenario } from '../support/harness.ts'
import { presentToClass } from '../support/presenting.ts'
import { cardOn, componentOn, storeLesson } from '../support/stagePage.ts'

scenario(
  'whoever double-clicks everything gets each thing once, and steps as often as they press',
  async ({ visit, school }) => {
    // A random id, so that the stored text can be found again on the page.
    const words = crypto.randomUUID()
    const lesson = await storeLesson(await visit({ as: 'teacher' }), [text(words, 'Water')], [], [], [])
    const { name } = school.db.one<{ name: string }>('SELECT name FROM drive_entry WHERE object_id = ?', lesson)!
    const page = await visit({ as: 'teacher', route: 'drive' })
    const account = page.locator('.user-avatar')
    // The first double click has to leave the menu open and the second closed. If both clicks of a
    // pair counted, it would end as it began.
    for (const isOpen of ['true', 'false']) {
      await account.dblclick()
      await expect.poll(() => account.getAttribute('aria-expanded')).toBe(isOpen)
    }
    for (const state of ['visible', 'detached'] as const) {
      await button(page, 'New').dblclick()
      await page.getByRole('menuitem').first().waitFor({ state })
    }

    await driveOf(page).row(name).locator('small').first().dblclick()
    await componentOn(page, words).waitFor()
    const components = cardOn(page).locator('.ov-component')
    await button(page, 'Text').dblclick()
    // The stored text and one new one; a text for each click would make 3.
    await expect.poll(() => components.count()).toBe(2)
    // The first press leaves the text, the second its frame.
    for (const _ of ['the text', 'its frame']) await page.keyboard.press('Escape')
    await componentOn(page, words).dblclick()
    await page.keyboard.type('!')
    await untilSaved(page)
    for (const _ of ['the text', 'its frame']) await page.keyboard.press('Escape')
    // Two steps back: one for the typed '!', one for the added text, which leaves 1 of 2
    // components.
    await button(page, 'Undo').click({ clickCount: 2 })
    await expect.poll(() => components.count()).toBe(1)

    await presentToClass(page, school, lesson)
    // Three quick presses lead from card 1 to card 4, the last one.
    await page.getByRole('button', { name: /^Next( Card)?$/ }).click({ clickCount: 3 })
    await page.locator('[aria-current][aria-label="Card 4"]').waitFor()
  },
)
