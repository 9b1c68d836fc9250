/*
 * Takes delivered lessons, polls, assessments, assignments and open sessions through a real
 * browser, from delivery to deletion. The scenarios sign in through `visit`, and `classPageOf`
 * gives them helpers bound to that one page, so a teacher and a student can act side by side on
 * pages of their own. A step ends by waiting for something on screen, which keeps the next one
 * from running ahead of the page. Where the screen alone would prove too little, the school's
 * database is asked as well.
 */
import { classPageOf } from '../support/classPage.ts'
import { findMorning } from '../support/findMorning.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'

scenario('a teacher delivers a lesson with a poll, and finds both again', async ({ visit, school }) => {
  // The route needs the id of the class, while the scenario knows the class just by its code, so a
  // class with this code must be there beforehand.
  const { id } = school.db.one<{ id: string }>("SELECT id FROM class WHERE code = 'SCNC5'")!
  const page = await visit({ as: 'teacher', route: `section/${id}` })
  const { act, button, heading, open, detail, answer, node } = classPageOf(page)
  await heading('Science 5').waitFor()
  await page.getByText('Recently in Drive').waitFor()
  await takePicture(page, 'classes/a class')
  expect(await findBarriers(page)).toEqual([])
  await act('Science 5', 'Deliver')
  // The pattern is tied to the start of the name alone and may fit several options; without
  // `first()` Playwright refuses a click that fits more than one.
  await page
    .getByRole('option', { name: /^Fractions/ })
    .first()
    .click()
  await takePicture(page, 'classes/delivering')
  await button('Select').click()
  await page.locator('.ov-lesson-connection-panel').getByText('SCNC5').waitFor()
  // Polled because the panel may show the class before the row is written. Two rows would fail
  // this just as none would.
  await expect.poll(() => school.db.all("SELECT 1 FROM delivered_lesson WHERE name = 'Fractions'")).toHaveLength(1)
  // Tracker, teacher and start time are taken from the session of this class. The select writes
  // one row per session it finds, and none if `class_session` holds nothing for the class, so this
  // has to follow the delivery.
  school.db.run(
    `INSERT INTO poll (id, tracker_id, teacher_id, class_id, type_id, options, instructions, status, started_at, card)
     SELECT 'asked', tracker_id, teacher_id, class_id, '', '[]', '', 'STOPPED', started_at, '{}' FROM class_session WHERE class_id = ?`,
    id,
  )

  await page.goto(`${school.url}/orvanta/#!/class`)
  await page.getByRole('img', { name: 'A session is running' }).waitFor()
  await open('Science 5', 'Polls')
  await detail.getByRole('definition').getByText('Fractions').waitFor()
  await button('Delete').click()
  await answer('Delete')
  await page.getByText('No polls yet').waitFor()
  // Read once, without polling: by the time the page says that no polls are left, the row must be
  // gone.
  expect(school.db.all("SELECT 1 FROM poll WHERE id = 'asked'")).toEqual([])

  await node('Lessons').click()
  await detail.getByText('Card 1 of').waitFor()
  await takePicture(page, 'classes/delivered lessons')
  await button('Dates').click()
  await page.locator('.ov-prompted-panel').getByText('Maya Lindqvist').waitFor()
  await button('Close').click()
  await button('Remove from this list').click()
  await answer('Remove')
  await page.getByText('No lessons yet').waitFor()
})

scenario('a delivered assessment is counted, renamed, exported and deleted', async ({ visit, school }) => {
  const page = await visit({ as: 'teacher', route: 'class' })
  const { open, detail, answer, choose } = classPageOf(page)
  const row = page.locator('.ov-status-row[href*="resultsviewer"]')
  // The digit in the pattern makes sure that the numbers have arrived before the next line reads
  // the bar, which happens just once.
  await row.getByText(/\d of 5 students started/).waitFor()
  const counts = await row.locator('.ov-results-bar').textContent()
  await takePicture(page, 'classes/the overview')
  expect(await findBarriers(page)).toEqual([])

  await open('Maths 5B', 'Assessments')
  await detail.getByRole('listitem').first().waitFor()
  // The overview and the class's own list must show the same numbers, so this is compared with the
  // text kept above rather than with fixed figures.
  expect(await detail.locator('.ov-results-bar').textContent()).toBe(counts)
  await takePicture(page, 'classes/delivered assessments')
  await choose('Rename')
  // Labels match by substring unless told otherwise, so without `exact` any other label containing
  // "name" would fit too.
  await page.getByLabel('Name', { exact: true }).fill('Monday quiz')
  await page.keyboard.press('Enter')
  await page.getByRole('option', { name: 'Monday quiz' }).waitFor()
  // The wait for the download starts together with the click. Begun only after it, the wait could
  // miss a download that was already under way.
  const [download] = await Promise.all([page.waitForEvent('download'), choose('Export')])
  expect(download.suggestedFilename()).toMatch(/\.csv$/)
  await choose('Delete')
  await page.getByText("your students' answers will be deleted").waitFor()
  await answer('Delete')
  await page.getByText('No assessments yet').waitFor()
  expect(school.db.all("SELECT 1 FROM delivery WHERE title = 'Monday quiz'")).toEqual([])
})

scenario('an assignment is delivered, turned in, counted, exported and deleted', async ({ visit }) => {
  const page = await visit({ as: 'teacher', route: 'class', timeZone: findMorning() })
  const { button, open, detail, answer } = classPageOf(page)
  await open('Science 5', 'Assignments')
  await button('From Drive').click()
  await page.getByRole('option', { name: /^Homework/ }).click()
  await page.getByRole('option', { name: /^Fractions in the kitchen/ }).click()
  await button('Select').click()
  const form = page.locator('.ov-event-form')
  await form.getByRole('button', { name: 'Science 5' }).waitFor()
  await takePicture(page, 'classes/assigning')
  await form.getByRole('button', { name: 'Deliver' }).click()
  await page.getByRole('option', { name: /^Fractions in the kitchen/ }).waitFor()

  // The student gets a page of his own, while the teacher's stays open on the delivered assignment
  // and is used again further down.
  const phone = await visit({ as: 'student2', screen: 'phone', route: 'class' })
  // A phone shows one pane at a time and starts with the detail, so the way back to the classes
  // comes before `open`.
  await phone.locator('.ov-module-layout__back').click()
  await classPageOf(phone).open('Science 5', 'My assignments')
  await phone.getByRole('option', { name: /Fractions in the kitchen/ }).click()
  await phone.getByText('Rewrite it for two.').waitFor()
  await takePicture(phone, 'classes/an own assignment')
  await classPageOf(phone).button('Open assignment').click()
  await classPageOf(phone).button('Turn in').click()
  await classPageOf(phone).answer('Turn in')
  // It is enough that the text is in the document; `attached` lets it pass even where the phone's
  // layout keeps it out of sight.
  await phone.getByText('Turned in').first().waitFor({ state: 'attached' })

  await page.reload()
  // `allInnerTexts` doesn't wait and gives an empty list while the page is still loading after the
  // reload, hence the poll. The order of the four cells counts too.
  await expect.poll(() => detail.locator('.ov-status-cells b').allInnerTexts()).toEqual(['0', '1', '0', '1'])
  await takePicture(page, 'classes/delivered assignments')
  expect(await findBarriers(page)).toEqual([])
  await detail.getByRole('tab', { name: 'Grades' }).click()
  await detail.getByRole('button', { name: 'Show' }).click()
  await page.getByRole('option', { name: 'Not Turned In' }).click()
  // Ben Castillo, who is signed in as student2, has turned his work in and drops out of this
  // filter, which leaves Amara Novak.
  await expect.poll(() => detail.locator('.ov-class-line bdi').allInnerTexts()).toEqual(['Amara Novak'])
  const [download] = await Promise.all([page.waitForEvent('download'), button('Export').click()])
  expect(download.suggestedFilename()).toMatch(/\.csv$/)
  await button('Delete').click()
  await answer('Delete')
  await page.getByText('No assignments yet').waitFor()
})

scenario('both co-teachers open sessions, and a student chooses one by name', async ({ visit }) => {
  const teachers = await Promise.all([
    visit({ as: 'teacher', route: 'class' }),
    visit({ as: 'teacher2', route: 'class' }),
  ])
  for (const page of teachers) {
    await classPageOf(page).open('Science 5')
    await classPageOf(page).button('Open session').click()
    await page.getByRole('dialog').getByText('Science 5').first().waitFor()
  }
  const phone = await visit({ as: 'student2', route: 'class', screen: 'phone' })
  await phone.locator('.ov-module-layout__back').click()
  await classPageOf(phone).open('Science 5')
  // With two sessions open for the class, the button opens a menu of teachers instead of joining
  // one straight away.
  await phone.locator('[aria-haspopup]').getByText('Join session').click()
  await takePicture(phone, 'classes/choosing a session')
  await phone.getByRole('menuitem', { name: 'Ravi Moreau' }).click()
  await teachers[1].getByRole('dialog').getByText('Ben Castillo').waitFor()
  // `count` doesn't wait, so it is asked only after Ben has appeared with the second teacher.
  // Asked sooner, it would be 0 whether or not he was going to the wrong session.
  expect(await teachers[0].getByRole('dialog').getByText('Ben Castillo').count()).toBe(0)
})
