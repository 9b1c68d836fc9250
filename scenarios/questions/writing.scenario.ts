/*
 * Edits sample questions in the builder and checks the question data that results, not just the
 * screen. The page keeps its current question as JSON in a hidden output; `stored` polls it
 * through small readers such as `keysOf` and `spotOf`. The stories cover blanks with undo,
 * markers, the order of options, and the whole set of types on a phone.
 */
import type { Page } from 'playwright-core'
import type { Question } from '#assessment/model/Question.ts'
import { button } from '../support/builderPage.ts'
import { chooseType, selectWords } from '../support/everyQuestion.ts'
import { expect, findBarriers, story, takePicture } from '../support/galleryHarness.ts'
import { fingerDrag, pointOf } from '../support/touch.ts'

const sampleOf = (id: string) => `?kit=AssessmentQuestion&question=${id}`

/**
 * Returns a polling assertion that parses the output anew on each try. The page must hold a single
 * such output, because `textContent` refuses several matches.
 */
function stored<Value>(page: Page, read: (question: Question) => Value) {
  return expect.poll(async () => read(JSON.parse((await page.locator('output[hidden]').textContent())!)))
}

const textsOf = ({ activityOptions = [] }: Question) => activityOptions.map(({ optionText }) => optionText).join('/')
/**
 * One string for each activity, its options joined by a slash: 'cat/kitten' is one blank with two
 * options.
 */
const keysOf = ({ activities = [] }: Question) => activities.map(textsOf)
const spotOf = ({ activities = [] }: Question) => activities[0]?.metadata?.styles

story('words become blanks, and a deleted blank takes only its own key along', async ({ open }) => {
  const page = await open(sampleOf('essay'))
  await chooseType(page, 'Fill in the Blank')
  await selectWords(page, 'Why do leaves fall?')
  await page.keyboard.type('The cat sat on the mat')
  for (const word of ['cat', 'mat']) {
    await selectWords(page, word)
    await button(page, 'Create Blank').click()
  }
  await stored(page, keysOf).toEqual(['cat', 'mat'])
  await button(page, 'Blank a cat').click()
  await button(page, 'Add Option').click()
  await page.getByRole('textbox', { name: 'Option 2' }).fill('kitten')
  await takePicture(page, 'questions/blanks in the builder')

  // With 'The ' gone, the blank comes first in the paragraph and the cursor stands before it, so
  // the next Delete removes the blank and its key.
  await selectWords(page, 'The ')
  await page.keyboard.press('Delete')
  await stored(page, ({ instructions }) => instructions).toMatch(/^<p><span/)
  await page.keyboard.press('Delete')
  await stored(page, keysOf).toEqual(['mat'])
  await button(page, 'Blank a mat').waitFor()
  await page.keyboard.type('Who')
  // The remaining blank moves up to index 0, in step with its key. `\s` also accepts a no-break
  // space.
  await stored(page, ({ instructions }) => instructions).toMatch(/^<p>Who\ssat on the <span [^>]*data-index="0" >mat</)

  await expect
    .poll(async () => {
      // The number of undo steps is not fixed, so each try takes back one more until both blanks
      // are there. The key 'kitten' must come back with them.
      await page.keyboard.press('Control+z')
      return page.locator('.mod-edit .ov-blank-view').count()
    })
    .toBe(2)
  await stored(page, keysOf).toEqual(['cat/kitten', 'mat'])
})

story('a marker is moved by mouse, by two presses and by arrows', async ({ open }) => {
  const page = await open(sampleOf('typedLabels'))
  const picture = page.locator('.mod-edit .ov-label-image img')
  const marker = button(page, 'Marker 1')
  await marker.dragTo(picture, { targetPosition: { x: 300, y: 60 } })
  // The picture is 600 by 300 here: 300 and 60 pixels make 50% and 20%, and the press at 6 and 150
  // below makes 1% and 50%.
  await stored(page, spotOf).toEqual({ left: '50%', top: '20%' })
  await marker.click()
  await picture.click({ position: { x: 6, y: 150 } })
  await stored(page, spotOf).toEqual({ left: '1%', top: '50%' })
  for (const key of ['Shift+ArrowLeft', 'ArrowDown']) await marker.press(key)
  await stored(page, spotOf).toEqual({ left: '0%', top: '51%' })
})

story('a finger and the keyboard put options in order, and a finger moves a marker', async ({ open }) => {
  const page = await open(sampleOf('sort'), 'tablet', true)
  await button(page, 'Move Option 1').waitFor()
  await fingerDrag(page, button(page, 'Move Option 1'), button(page, 'Delete Option 3'))
  await stored(page, textsOf).toBe('Horse/Cat/Ant/Whale')
  await button(page, 'Move Option 1').focus()
  // The keys go to whatever has the focus, so it must travel with Horse. If it stayed on the first
  // place, the second press would move Cat down and restore the old order.
  for (const key of ['ArrowDown', 'ArrowDown']) await page.keyboard.press(key)
  await stored(page, textsOf).toBe('Cat/Ant/Horse/Whale')
  expect(await page.locator('.mod-edit .option-content').allTextContents()).toEqual(['Cat', 'Ant', 'Horse', 'Whale'])

  const labelled = await open(sampleOf('typedLabels'), 'tablet', true)
  await button(labelled, 'Marker 1').waitFor()
  await fingerDrag(
    labelled,
    button(labelled, 'Marker 1'),
    await pointOf(labelled.locator('.mod-edit .ov-label-image img')),
  )
  await stored(labelled, spotOf).toEqual({ left: '50%', top: '50%' })
})

story('every type can be written by everybody, on a phone too', async ({ open }) => {
  const page = await open(sampleOf('all'), 'phone')
  const count = await page.locator('output[hidden]').count()
  // Each sample shows two containers, so twice the count means that the page is complete and can
  // be searched for barriers.
  await expect.poll(() => page.locator('.ov-assessment-question-container').count()).toBe(2 * count)
  expect(await findBarriers(page)).toEqual([])
  expect(await page.evaluate(() => document.documentElement.scrollWidth - innerWidth)).toBe(0)
})
