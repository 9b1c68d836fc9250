/*
 * Drives the assessment builder as a teacher, from writing, arranging and importing questions to a
 * lesson's question sets, a stopped server and delivery to a class. Most steps are checked by
 * polling outlineOn, which lists the titles of sections and questions in their order, because the
 * page catches up a little after each action. Where storing matters, a scenario waits for the
 * status in the banner or for a count on a card, and then compares a reloaded page, the server's
 * answer or the database.
 */
import type { Page } from 'playwright-core'
import { demoAssessmentId } from '#tenant-server/src/resources/assessments/testAssessments.ts'
import {
  chooseFrom,
  openQuestion,
  outlineOn,
  questionsOn,
  questionText,
  replaceText,
  summaryOf,
  summaryRow,
  writeChoice,
  writePassage,
} from '../support/assessmentPage.ts'
import { button, openCardMenu, thumbnail } from '../support/builderPage.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'
import { fingerDrag, pointOf } from '../support/touch.ts'

/**
 * The match is exact, because a longer message that merely contains the word would otherwise end
 * the wait too early.
 */
const untilStatus = (page: Page, status: string) =>
  page.getByRole('banner').getByText(status, { exact: true }).waitFor()
/**
 * The address of a builder with nothing stored yet. An id takes the place of the last part once
 * the assessment is saved.
 */
const NEW = 'assessment-builder/directory'

/**
 * The import dialog has to be open already. Both ends of the range are imported, and countBefore
 * is what was selected earlier from other sources: '2' to '4' with 1 before must show 1 + 4 - 2 +
 * 1 = 4.
 */
async function importFromDemo(page: Page, from: string, to: string, countBefore = 0): Promise<void> {
  const dialog = page.getByRole('dialog', { name: 'Import Question' })
  await dialog.getByRole('button', { name: /Nature and numbers/ }).click()
  await button(dialog, 'Range').click()
  for (const [name, value] of Object.entries({ From: from, To: to })) {
    await dialog.getByRole('textbox', { name, exact: true }).fill(value)
    await page.keyboard.press('Enter')
  }
  // Waits until the range has been taken over, so that "Import" doesn't go out with an older
  // selection.
  await dialog.getByText(`Questions Selected: ${countBefore + Number(to) - Number(from) + 1}`).waitFor()
  await takePicture(page, 'assessment import')
  expect(await findBarriers(page)).toEqual([])
  await button(dialog, 'Import').click()
  await dialog.waitFor({ state: 'hidden' })
}

scenario('a teacher writes an assessment, arranges it, and finds it as it was left', async ({ visit, school }) => {
  const page = await visit({ as: 'teacher' })
  await page.getByTitle('Create Quiz or Assessment', { exact: true }).click()
  // The keys below go to whatever has the focus, so the builder must have put it into the name by
  // itself, and into the question after Enter.
  await page.getByRole('textbox', { name: 'Rename' }).first().and(page.locator(':focus')).waitFor()
  await page.keyboard.type('Triangles')
  await page.keyboard.press('Enter')
  await questionText(page).and(page.locator(':focus')).waitFor()
  await writeChoice(page, 'How large is the third angle?')
  await takePicture(page, 'assessment builder new')
  // A handle to this very element, not a locator that would find a new one. The check below shows
  // that the first save, which changes the address, doesn't rebuild the editor under the teacher's
  // hands.
  const editor = await questionsOn(page).elementHandle()
  // A double click must add one question, as the outline shows.
  await button(summaryOf(page), 'Question').dblclick()
  await expect.poll(() => outlineOn(page)).toEqual(['Section 1', 'How large is the third angle?', 'New question'])
  expect(page.url()).toMatch(/assessment-builder\/\w{32}$/)
  expect(await editor?.evaluate((element) => element.isConnected)).toBe(true)

  await button(summaryOf(page), 'Section').click()
  await summaryRow(page, 'New Section').waitFor()
  await questionText(page).and(page.locator(':focus')).waitFor()
  await page.keyboard.type('Which angle is obtuse?')
  await openQuestion(page).getByRole('textbox', { name: 'Option A' }).click()
  // Enter leads on to the next option. No other field is clicked in between, so the fifth text has
  // to end up in Option E.
  for (const option of ['57°', '113°', '90°', '45°', '30°']) {
    await page.keyboard.type(option)
    await page.keyboard.press('Enter')
  }
  await openQuestion(page).getByRole('textbox', { name: 'Option E' }).getByText('30°').waitFor()
  await openQuestion(page).getByRole('checkbox', { name: 'Option B is correct' }).check()
  const goal = await pointOf(summaryRow(page, 'New Section'))
  await summaryRow(page, 'How large').locator('.ov-grip').hover()
  await page.mouse.down()
  // The target lies a little below the middle of the section's row, so the question becomes the
  // first one in that section. Several small moves let the list follow the drag.
  await page.mouse.move(goal.x, goal.y + 10, { steps: 8 })
  await page.mouse.move(goal.x, goal.y + 12)
  // Released before the goal is shown and accepted, the question could drop back to where it came
  // from.
  await page.locator('.ov-sortable-tree__goal:not(.mod-refused)').waitFor()
  await page.mouse.up()
  const outline = [
    'Section 1',
    'New question',
    'New Section',
    'How large is the third angle?',
    'Which angle is obtuse?',
  ]
  await expect.poll(() => outlineOn(page)).toEqual(outline)
  await writePassage(page, 'Angles', 'An obtuse angle is wider than a right one.')
  await untilStatus(page, 'Saved')
  await takePicture(page, 'assessment builder passage')
  expect(await findBarriers(page)).toEqual([])

  await page.reload()
  await expect.poll(() => outlineOn(page)).toEqual(outline)
  await summaryRow(page, 'Which angle').click()
  // The passage and the correct option hang on this question and must come back with it.
  await button(openQuestion(page), 'Angles').waitFor()
  expect(await openQuestion(page).getByRole('checkbox', { name: 'Option B is correct' }).isChecked()).toBe(true)
  // The repeated saves must all have gone to one entry.
  expect(school.db.all("SELECT 1 FROM drive_entry WHERE name = 'Triangles'")).toHaveLength(1)
})

scenario('questions are imported, moved by finger and keyboard, and given levels and properties', async ({ visit }) => {
  const page = await visit({ as: 'teacher', route: NEW, touch: true })
  await page.getByRole('banner').getByRole('textbox').fill('Whales')
  await writeChoice(page, 'First')
  await button(summaryOf(page), 'Import').click()
  const opened = page.getByRole('dialog', { name: 'Section Properties' })
  // The request is held here while another dialog is opened, so the import finishes behind it.
  // "Cancel" can be clicked afterwards only if the arriving questions have left that dialog open.
  // The route has to be set before the import starts.
  await page.route('**/activity/cloneAndSave', async (route) => {
    await page.keyboard.press('Escape')
    await button(page, 'Section Properties').click()
    await opened.waitFor()
    await route.continue()
  })
  await importFromDemo(page, '1', '3')
  const [mammal, air, food] = ['Which is a mammal?', 'Whales breathe air.', 'What does the blue whale eat?']
  await expect.poll(() => outlineOn(page)).toEqual(['Section 1', 'First', mammal, air, food])
  await button(opened, 'Cancel').click()

  const top = await pointOf(summaryRow(page, 'First'))
  // Twelve pixels above the middle of "First", so the question is dropped in front of it.
  await fingerDrag(page, summaryRow(page, food).locator('.ov-grip'), { x: top.x, y: top.y - 12 })
  await expect.poll(() => outlineOn(page)).toEqual(['Section 1', food, 'First', mammal, air])
  await summaryRow(page, 'First').press('Alt+ArrowDown')
  await expect.poll(() => outlineOn(page)).toEqual(['Section 1', food, mammal, 'First', air])

  const dialog = page.getByRole('dialog')
  await button(page, 'Section Properties').click()
  await dialog.getByText('Turn on controlling').click()
  await takePicture(page, 'assessment section properties')
  await button(dialog, 'Save').click()
  // The first question in the list is the one about food. With level 2 it moves behind the others,
  // so the list is kept in the order of levels.
  await questionsOn(page).getByRole('combobox', { name: 'Level' }).first().fill('2')
  await expect.poll(() => outlineOn(page)).toEqual(['Section 1', mammal, 'First', air, food])

  await chooseFrom(page, button(page, 'Question list options'), 'Edit Properties')
  await dialog.getByRole('combobox', { name: 'Tags' }).fill('sea')
  await page.keyboard.press('Tab')
  await takePicture(page, 'assessment question properties')
  await button(dialog, 'Save').click()
  await chooseFrom(page, button(page, 'Open menu'), 'Properties')
  await dialog.getByRole('textbox', { name: 'Description' }).fill('About whales')
  await takePicture(page, 'assessment properties')
  expect(await findBarriers(page)).toEqual([])
  await button(dialog, 'Save').click()
  await untilStatus(page, 'Saved')

  // The last part of the address is the id of the saved assessment.
  const data = { id: page.url().split('/').pop() }
  // page.request shares the page's cookies, so the server answers as it would to the signed-in
  // teacher.
  const answer = await page.request.post(new URL('/fundara/assessment/fullyLoaded', page.url()).href, { data })
  const passage = { title: 'Giants of the sea' }
  // Properties that aren't named are ignored, but an array must have the same length, so there are
  // exactly four questions. They stand in the order of the outline: the tag is on "First", the
  // level on the question about food, and the two between and before came with their passage.
  expect((await answer.json()).data).toMatchObject({
    ...{ title: 'Whales', description: 'About whales' },
    assessmentSections: [
      { leveled: true, activities: [{ passage }, { tags: 'sea' }, { passage }, { level: { name: '2' } }] },
    ],
  })
})

scenario('a card of a lesson gets questions, here and in the lesson builder', async ({ visit, school, tolerate }) => {
  const page = await visit({ as: 'teacher' })
  const cards = [{ id: 'S' }, ...['one', 'two'].map((id) => ({ id, type: 'TEACHER' }))]
  // The lesson is stored with an id of our own choosing, which the address below uses. Its two
  // teacher cards each become a question set.
  await page.request.post(new URL('/fundara/lesson/saveLesson', page.url()).href, {
    data: { id: 'sea', name: 'The sea', cards },
  })
  await page.goto(new URL('#!/assessment-builder/lesson/sea', page.url()).href)
  await expect.poll(() => outlineOn(page)).toEqual(['Question Set 1', 'New question', 'Question Set 2', 'New question'])
  // count doesn't wait, so it is asked after the outline has appeared. On a page still loading it
  // would be 0 in any case.
  expect(await button(page, 'Deliver').or(button(page, 'Section')).count()).toBe(0)
  await questionsOn(page).getByRole('textbox', { name: 'Rename' }).last().fill('Whales')
  await button(questionsOn(page), 'Import').last().click()
  await importFromDemo(page, '1', '2')
  // The untouched "New question" of the second set has given way to the imported ones, while the
  // first set keeps its own.
  await expect
    .poll(() => outlineOn(page))
    .toEqual(['Question Set 1', 'New question', 'Whales', 'Which is a mammal?', 'Whales breathe air.'])
  await takePicture(page, 'assessment of a lesson')

  await button(page, 'Exit').click()
  const countOn = (card: number) => thumbnail(page, card).locator('..').getByTitle('Questions').allTextContents()
  await expect.poll(() => countOn(2)).toEqual(['2'])
  // An untouched new question isn't counted. This is read without polling, which is sound once the
  // other card shows its number.
  expect(await countOn(1)).toEqual([])
  await thumbnail(page, 2).click()
  await button(page, 'Assessment').click()
  await page.getByText('Edit Questions', { exact: true }).click()
  // The builder must open at the questions of the card it was called from, and lead back to that
  // card afterwards.
  await questionText(page).filter({ hasText: 'Which is a mammal?' }).and(page.locator(':focus')).waitFor()
  await button(page, 'Exit').click()
  await thumbnail(page, 2).and(page.locator('[aria-current]')).waitFor()
  await button(page, 'Present').click()
  await button(page, 'Poll').waitFor()
  await page.goBack()
  await button(page, 'Present').waitFor()
  // Presenting and going back must keep the chosen card as well.
  await thumbnail(page, 2).and(page.locator('[aria-current]')).waitFor()
  await thumbnail(page, 1).click()
  await openCardMenu(page, 1)
  await page.getByRole('menuitem', { name: /Add questions/i }).click()
  const dialog = page.getByRole('dialog', { name: 'Import Question' })
  await dialog.getByRole('button', { name: /The sea/ }).click()
  await button(dialog, 'All').click()
  await dialog.getByRole('button', { name: /View All/ }).click()
  await page.getByRole('option', { name: 'Multiple Choice' }).click()
  // Of the two questions chosen with "All", this leaves one.
  await page.getByRole('checkbox', { name: /Which is a mammal/ }).uncheck()
  await dialog.getByRole('button', { name: /Grade 5 questions/ }).click()
  await button(dialog, 'Randomize Questions').click()
  tolerate(/cloneAndSave/)
  const failure = { status: 500, body: '{}' }
  // Exactly two requests fail, one for each click on "Import" below. The dialog has to keep its
  // selection through both, so that the third attempt can add to it and succeed.
  await page.route('**/activity/cloneAndSave', (route) => route.fulfill(failure), { times: 2 })
  await button(dialog, 'Import').click()
  await button(dialog, 'Import').click()
  await dialog.getByText('Questions Selected: 1').waitFor()
  await importFromDemo(page, '2', '4', 1)
  await expect.poll(() => countOn(1)).toEqual(['5'])

  // The question is deleted past the page, which therefore can't know of it yet.
  const { id } = school.db.one<{ id: string }>(
    "SELECT question.id FROM question JOIN assessment_section section ON section.id = section_id WHERE card_id = 'two'",
  )!
  await page.request.post(new URL('/fundara/activity/delete', page.url()).href, { data: { id } })
  // The event that a browser sends when a tab is shown or hidden. It has to make the builder fetch
  // its counts again, from 2 down to 1.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await expect.poll(() => countOn(2)).toEqual(['1'])
})

scenario('what can’t be saved stays on the page until it can', async ({ visit, school, tolerate }) => {
  // Stopping the school breaks open connections and requests, and the browser reports each in its
  // own words.
  tolerate(/ERR_(CONNECTION|SOCKET)|ERR_EMPTY_RESPONSE|WebSocket|ERR_INCOMPLETE|Failed to fetch/)
  const page = await visit({ as: 'teacher', route: 'drive', touch: true })
  // Going back leads here, and must not still be loading this page when the school stops.
  await page.getByPlaceholder('Search in My Drive').waitFor()
  const address = new URL(`#!/assessment-builder/${demoAssessmentId(school.db)}`, page.url()).href
  await page.goto(address)
  await questionText(page).waitFor()
  await takePicture(page, 'assessment builder')
  expect(await findBarriers(page)).toEqual([])

  // An empty text makes question 1 unfinished. Going to another question is still allowed, while
  // leaving the builder has to ask first.
  await replaceText(page, '')
  await summaryRow(page, 'Draw a leaf').click()
  await openQuestion(page).getByText('Enter a text.').waitFor()
  await page.goBack()
  const dialog = page.getByRole('dialog', { name: 'Exit Builder' })
  await dialog.getByText('Question 1 is unfinished').waitFor()
  await takePicture(page, 'assessment unfinished')
  await button(dialog, 'Cancel').click()
  // Going back had already been asked of the browser, so after "Cancel" the address must be that
  // of the builder again.
  expect(page.url()).toBe(address)

  await school.stop()
  try {
    await questionText(page).fill('Which of these is a mammal?')
    await summaryRow(page, 'Draw a leaf').click()
    await page.getByRole('alert').getByText('Trying again').waitFor()
    // The text that couldn't be stored must still be on the page after the move to another
    // question.
    expect(await questionText(page).textContent()).toBe('Which of these is a mammal?')
    await takePicture(page, 'assessment not saved')
  } finally {
    // Runs even if a check above fails, so the school isn't left stopped.
    await school.start()
  }
  // Nothing is typed or clicked after the restart, so the builder must have repeated the save on
  // its own. One row with the new text shows that the attempts didn't add copies.
  await untilStatus(page, 'Saved')
  expect(school.db.all("SELECT 1 FROM question WHERE plain_text = 'Which of these is a mammal?'")).toHaveLength(1)

  await summaryRow(page, 'Square x').click()
  await page.setViewportSize({ width: 820, height: 1180 })
  await takePicture(page, 'assessment builder tablet')
  // The tablet size still shows the builder, while at this width a dialog asks for another
  // resolution.
  await page.setViewportSize({ width: 390, height: 844 })
  await page.getByRole('alertdialog').getByText('Please switch your resolution').waitFor()
  await takePicture(page, 'assessment builder phone')
})

scenario('an assessment goes from its builder to a class', async ({ visit, school }) => {
  const page = await visit({ as: 'teacher', route: `assessment-builder/${demoAssessmentId(school.db)}` })
  // A double click must open one dialog. Two would make the locator below ambiguous, and the wait
  // would fail.
  await button(page, 'Deliver').dblclick()
  await page.getByRole('alertdialog', { name: /^Play / }).waitFor()
  await takePicture(page, 'assessment for a class')
  await button(page.getByRole('alertdialog'), 'Science 5').click()
  await page.getByRole('main').getByText('SCNC5').waitFor()
})
