/*
 * Covers the teacher's side of assignments in the browser: making a rubric and delivering it with
 * an assignment, changing a rubric that is already in use, printing it, and typing in scores at
 * speed. Results are read back after a reload, from the database or from the printed PDF, so that
 * a correct screen alone isn't enough. Within the first scenario the rubric's top score of 5 is
 * the thread, as it must come back as the maximum score in both deliveries.
 */
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { entryNamed, rubricOf } from '#tenant-server/src/resources/assignments/testAssignments.ts'
import { idOf } from '#tenant-server/src/resources/classes/testClasses.ts'
import { addHomework, runHomework } from '#tenant-server/src/resources/reports/pastWork.ts'
import { assignmentPageOf, deliveryOf } from '../support/assignmentPages.ts'
import { storeQuiz } from '../support/delivery.ts'
import { driveOf } from '../support/drivePage.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'

scenario.override('needsFullBrowser', true)

scenario('a rubric is made, attached to a new assignment and delivered with it', async ({ visit, school }) => {
  storeQuiz(school, 'Quick check', [SAMPLES.choice])
  const page = await visit({ as: 'teacher', route: 'drive' })
  const { button, field, open, pick, save, tree, answer, dialog } = assignmentPageOf(page)
  await driveOf(page).create('Rubric')
  await page.getByRole('textbox', { name: 'Criteria Description' }).first().fill('Argument')
  await page.getByRole('textbox', { name: 'Points' }).first().click()
  await button('Insert Column Before').click()
  // The locator is resolved anew each time, so first() now means the column just inserted in
  // front, no longer the one clicked before.
  await page.getByRole('textbox', { name: 'Points' }).first().fill('5')
  await button('Save').click()
  await page.getByText('Title is required').waitFor()
  await page.locator('[name=name]:focus').waitFor()
  await page.keyboard.type('Essay rubric')
  await takePicture(page, 'assignments/a new rubric')
  expect(await findBarriers(page)).toEqual([])
  await save()
  // The lookahead passes over an address that still has "directory" in the place of the id, so
  // this waits until the saved rubric has an address of its own.
  await page.waitForURL(/edit-rubric\/(?!directory)/)
  await button('Exit').click()

  await driveOf(page).create('Assignment')
  await field('Name').fill('Essay')
  await takePicture(page, 'assignments/a new assignment')
  await save()
  await open('Instructions')
  await field('Instructions').fill('Write a page.')
  await open('Rubric')
  await pick('Essay rubric')
  await button('Preview').click()
  await dialog.getByText('Argument').waitFor()
  await takePicture(page, 'assignments/a rubric’s preview')
  await answer('Close')
  await takePicture(page, 'assignments/its rubric')
  await button('Add').click()
  await pick('Quick check')
  await tree.getByText('Quick check').waitFor()
  await button('Add').click()
  await pick('Fractions')
  await open('Fractions')
  // Listening begins before the click, and the reload waits for the answer. Otherwise the page
  // could be loaded again before the new order was stored.
  const ordered = page.waitForResponse(/orderResources/)
  await button('Move item up').click()
  await ordered
  await takePicture(page, 'assignments/a resource')
  expect(await findBarriers(page)).toEqual([])
  await page.reload()
  await expect.poll(() => tree.innerText()).toMatch(/Fractions\s+Quick check/)

  const form = page.locator('.ov-event-form')
  // Shared by both ways of delivering, from the open assignment and from the drive. The polls let
  // the form fill in the rubric's maximum and the class before it is sent, and the form's removal
  // marks the end.
  const deliverTo = async (name: string) => {
    await expect.poll(() => field('Maximum score').inputValue()).toBe('5')
    await expect.poll(() => form.innerText()).toContain(name)
    await takePicture(page, 'assignments/delivering')
    await form.getByRole('button', { name: 'Deliver' }).click()
    await form.waitFor({ state: 'detached' })
  }
  await button('Deliver').click()
  await page.getByRole('menuitem', { name: 'Maths 5B' }).click()
  await deliverTo('Maths 5B')
  await button('Exit').click()
  await driveOf(page).select('Essay')
  await button('Deliver').click()
  await form.getByRole('button', { name: 'Class' }).click()
  await page.getByRole('option', { name: 'Science 5' }).click()
  await deliverTo('Science 5')
  const sql = `SELECT code, max_score AS most FROM assignment_tracker tracker JOIN class ON class.id = class_id
               WHERE tracker.title = 'Essay' ORDER BY code`
  expect(school.db.all(sql)).toEqual([
    { code: 'MATH5', most: 5 },
    { code: 'SCNC5', most: 5 },
  ])
})

scenario(
  'unlocking a rubric resets its ratings once, and nine rows print on three pages',
  async ({ visit, school }) => {
    const { id } = deliveryOf(school, 'Fractions in the kitchen')
    const scoring = await visit({ as: 'teacher', route: `score-assignment/${id}` })
    const scores = assignmentPageOf(scoring)
    await scores.row('Chloe').getByText('11').waitFor()
    // It opens at the work that waits for its score, which the rubric gives.
    await scores.button('Rubric').and(scoring.locator(':focus')).waitFor()
    await takePicture(scoring, 'assignments/a delivery')
    expect(await findBarriers(scoring)).toEqual([])

    const page = await visit({
      as: 'teacher',
      route: `edit-rubric/${entryNamed(school.db, 'Explaining a calculation').id}`,
    })
    const { button, answer, save, dialog } = assignmentPageOf(page)
    // Being a locator, this finds the field afresh at each use, so it serves both for the locked
    // rubric and after unlocking.
    const points = page.getByRole('textbox', { name: 'Points' }).last()
    expect(await points.isDisabled()).toBe(true)
    await button('Show Both').click()
    await takePicture(page, 'assignments/a locked rubric')
    await button('Unlock').click()
    await dialog.getByText('Fractions in the kitchen').waitFor()
    await takePicture(page, 'assignments/unlocking a rubric')
    await answer('Yes')
    await points.fill('0')
    await save()

    await scoring.reload()
    // Chloe's score has gone from 11 to 0, because saving the unlocked rubric cleared the ratings
    // made with it.
    await scores.row('Chloe').getByText(/^0\b/).click()
    await scores.button('Rubric').click()
    await scoring.getByRole('radio', { name: /All amounts are right/ }).check()
    await scores.button('Save').click()
    await scores.answer('Save')
    await scores.row('Chloe').getByText(/^4\b/).waitFor()
    await page.getByRole('textbox', { name: 'Criteria Description' }).first().fill('Amounts')
    await save()
    await scoring.reload()
    // A second save that changes only a description must leave the new score of 4 alone, so the
    // reset belongs to the unlocking and not to every save.
    await scores.row('Chloe').getByText(/^4\b/).waitFor()

    const stored = await page.request.post(`${school.url}/fundara/rubric/save`, { data: rubricOf(9) })
    // Printing is replaced by noting the address of the frame that asked for it on the top window,
    // where the scenario can read it and open that address as an ordinary page. Init scripts
    // affect only documents loaded later, so this comes before printing.
    await page.addInitScript(() => {
      window.print = () => Object.assign(top!, { printed: location.href })
    })
    await page.goto(`${school.url}/orvanta/#!/edit-rubric/${(await stored.json()).data.id}`)
    await page.getByText('Row 8').waitFor()
    await button('Student').click()
    await button('Print').click()
    const printed = await page.waitForFunction(() => Reflect.get(window, 'printed'))
    await page.goto(await printed.jsonValue())
    // Nine rows each have a fifth level, so index 8 is the last row, and the whole rubric is there
    // before the PDF is made.
    await page.getByText('level 5').nth(8).waitFor()
    expect(await page.getByText('secret').count()).toBe(0)
    await takePicture(page, 'assignments/a printed rubric')
    const pdf = await page.pdf({ preferCSSPageSize: true })
    // The word boundary counts single page objects and leaves out the "/Pages" tree node. Latin-1
    // maps each byte to one character, so the binary parts can't upset the search.
    expect(pdf.toString('latin1').match(/\/Type\s*\/Page\b/g)).toHaveLength(3)
  },
)

scenario('missing scores are typed one after the other, faster than the works come', async ({ visit, school }) => {
  const { teacher, classId } = storeQuiz(school, 'Warm-up', [SAMPLES.choice])
  const assignmentId = addHomework(teacher, 'Page 12', 'Do the page in your book.')
  const amara = idOf(school.db, 'student1')
  // Only Amara starts with a score, 15, and the null for the others leaves theirs missing.
  const id = runHomework(teacher, { assignmentId, classId, maximum: 20 }, (student) => (student === amara ? 15 : null))
  const page = await visit({ as: 'teacher', route: `score-assignment/${id}` })
  await page.locator('[name=totalScore]:focus').waitFor()
  // Each Enter stores a score and goes to the next missing one, without the test waiting for that
  // work to load. Amara's 15 is third in the list and is passed over, so the 20 lands on the
  // fourth student.
  await page.keyboard.type('12\n7.5\n20\n')
  const shown = () => page.getByRole('tree').locator('.ov-response-row b').allInnerTexts()
  await expect.poll(shown).toEqual(['12 of 20', '7.5 of 20', '15 of 20', '20 of 20'])
})
