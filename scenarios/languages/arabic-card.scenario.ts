/*
 * Types a heading and a numbered list into a card on the Arabic planner page, then measures how
 * far the lines stand from the right edge. The same measurement is repeated after editing ends, so
 * the editor and the finished card must agree.
 */
import { button } from '../support/builderPage.ts'
import { expect, scenario, takePicture } from '../support/harness.ts'
import { cardOn } from '../support/stagePage.ts'
import { wordsIn } from '../support/wordsIn.ts'

scenario(
  'an Arabic list stands at the right of its card, while it is typed and afterwards',
  async ({ visit, school }) => {
    const ar = await wordsIn('ar')
    const page = await visit({ as: 'teacher', address: `${school.url}/orvanta/?lang=ar#!/planner/` })
    await cardOn(page).waitFor()
    await button(page, ar('Text')).click()
    await cardOn(page).locator('[contenteditable="true"]:focus').waitFor()
    const { keyboard } = page
    await takePicture(page, 'languages/ar empty text')
    await keyboard.type('قواعد الصف')
    await keyboard.press('Enter')
    await button(page, ar('Order List')).click()
    await keyboard.type('نستمع إلى المعلم')
    await keyboard.press('Enter')
    await keyboard.type('نرفع اليد')
    await keyboard.press('Enter')
    await keyboard.type('Orvanta')
    await takePicture(page, 'languages/ar typing a list')

    /** How far each line ends from the right of the text box. */
    const gaps = () =>
      cardOn(page)
        .locator('.ov-card-text')
        .evaluate((box) =>
          [...box.querySelectorAll('p, li:not(:has(p))')].map((line) => {
            // A range around the contents measures the text itself, where the block's own box
            // could span the whole width.
            const range = document.createRange()
            range.selectNodeContents(line)
            return Math.round(box.getBoundingClientRect().right - range.getBoundingClientRect().right)
          }),
        )
    // The lines come in document order, as they were typed.
    const [heading, first, second, latin] = await gaps()
    expect(heading).toBeLessThan(20)
    expect(first).toBeGreaterThan(heading!)
    // The Latin word must keep the same indent as the Arabic items; a line that took its direction
    // from its own letters would start at the left.
    expect([second, latin]).toEqual([first, first])
    expect(first).toBeLessThan(150)
    await keyboard.press('Escape')
    // The editor has to be gone first, or the second measurement would only repeat the first.
    await expect.poll(() => cardOn(page).locator('.ProseMirror').count()).toBe(0)
    expect(await gaps()).toEqual([heading, first, second, latin])
    await takePicture(page, 'languages/ar list')
  },
)
