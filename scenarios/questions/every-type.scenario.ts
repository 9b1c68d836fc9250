/*
 * Plays a teacher in the online builder: one story writes, saves and reloads a question of every
 * type, the other tries to finish a question without marking an answer. In the first, `shown`
 * carries what was written across the reload to the comparison.
 */
import { openQuestion, questionText, summaryOf } from '../support/assessmentPage.ts'
import { button, untilSaved } from '../support/builderPage.ts'
import { dropPicture, expectEveryType, writeEveryType } from '../support/everyQuestion.ts'
import { expect, scenario, takePicture } from '../support/harness.ts'

const NEW = 'assessment-builder/directory'

scenario('a teacher writes a question of every type, and finds each as it was left', async ({ visit }) => {
  const page = await visit({ as: 'teacher', route: NEW })
  const shown = await writeEveryType(page, dropPicture)
  await button(page.getByRole('banner'), 'Save').click()
  await untilSaved(page)
  // After the reload the page can no longer show its own memory, so the comparison is with what
  // was saved.
  await page.reload()
  await expectEveryType(page, shown)
  const picture = page.getByRole('img', { name: 'Image to label' })
  await picture.scrollIntoViewIfNeeded()
  await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(320)
  await takePicture(page, 'questions/every type')
})

scenario('a question without a key says so and keeps what was typed', async ({ visit }) => {
  const page = await visit({ as: 'teacher', route: NEW })
  await questionText(page).fill('Which is larger?')
  await button(summaryOf(page), 'Question').click()
  await openQuestion(page).getByText('Mark the correct answer.').waitFor()
  // The refusal must not cost the teacher the text already typed.
  expect(await questionText(page).textContent()).toBe('Which is larger?')
  await openQuestion(page).getByRole('textbox', { name: 'Option B' }).click()
  await takePicture(page, 'questions/refused')
})
