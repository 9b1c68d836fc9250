/*
 * Plays a teacher's work with assessments in a browser: trying one out from the builder, reading
 * results, grouping the class, scoring written answers and printing. The scenarios get a school,
 * whose database they query directly, and a visit function that opens a page at a route. The three
 * about results first read the token of the LIVE delivery, because the viewer's route is built
 * from it. Changes made on the page to groups and points are checked in the database, after a wait
 * that shows the page has got that far.
 */
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { demoAssessmentId } from '#tenant-server/src/resources/assessments/testAssessments.ts'
import { chooseFrom } from '../support/assessmentPage.ts'
import { cellOf, choose, press, storeQuiz } from '../support/delivery.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'

scenario('a teacher tries her assessment: she skips, bookmarks, goes back and finishes', async ({ visit, school }) => {
  // The steps below lean on these settings: she skips the first question, returns to it through
  // the list, and reads the counts in the summary.
  const settings = { allowNavigateQuestionSet: true, allowSkipQuestion: true, showSummaryOnAssessmentCompletion: true }
  const { assessmentId } = storeQuiz(school, 'Try me', [SAMPLES.choice, SAMPLES.typedLabels], settings)
  const page = await visit({ as: 'teacher', route: `assessment-builder/${assessmentId}` })
  await press(page, 'Preview')
  await press(page, 'Bookmark')
  // The narrow size serves the picture and the check for barriers. The wide one is restored before
  // the preview goes on.
  await page.setViewportSize({ width: 390, height: 844 })
  await takePicture(page, 'delivery/preview-phone')
  expect(await findBarriers(page)).toEqual([])
  await page.setViewportSize({ width: 1280, height: 800 })
  await press(page, 'Skip')
  const picture = page.locator('.ov-label-image')
  await picture.getByRole('textbox', { name: 'Marker 1' }).fill('Sun')
  // The reload falls between the two markers, while the question is half answered. The counts
  // awaited after Submit also need the skip and the bookmark from before it to have lasted.
  await page.reload()
  await picture.getByRole('textbox', { name: 'Marker 2' }).fill('Hill')
  await takePicture(page, 'delivery/markers')
  await press(page, 'Submit')
  // Both counts come from the first question, which was bookmarked and then skipped. The second
  // was answered, so it adds to neither.
  await page.getByText('Skipped Questions: 1').waitFor()
  await page.getByText('Bookmarked Questions: 1').waitFor()
  await press(page, 'Questions')
  await page.getByRole('button', { name: 'Which is a mammal?' }).click()
  await takePicture(page, 'delivery/navigation')
  await press(page, 'Go to Question')
  await choose(page, 'Whale')
  await press(page, 'Submit')
  await press(page, 'Next Question')
  await press(page, "I'm Finished")
  await page.waitForURL(/assessment-builder/)
})

scenario('the results of every type can be read, also on a phone', async ({ visit, school }) => {
  // Nothing here starts a delivery, so the school has to come with a LIVE one.
  const { token } = school.db.one<{ token: string }>("SELECT token FROM delivery WHERE kind = 'LIVE'")!
  const page = await visit({ as: 'teacher', route: `resultsviewer/${token}` })
  const names = () => page.getByRole('rowheader').allInnerTexts()
  await cellOf(page, 'Student 1, Question 15').click()
  await page.getByRole('complementary').getByText('An oak leaf').waitFor()
  await press(page, 'Show names')
  await press(page, 'Name')
  // The first word of each row header is compared, in order. The expected order isn't that of the
  // first names, so sorting by those would fail here.
  expect((await names()).map((name) => name.trim().split(' ')[0])).toEqual(['Ben', 'Dana', 'Amara', 'Elias', 'Chloe'])
  await page.getByRole('rowheader', { name: 'Ben' }).click()
  // The panel fills after the click, so the count is polled until there is one region for each of
  // the 15 questions.
  await expect.poll(() => page.getByRole('complementary').getByRole('region').count()).toBe(15)
  await takePicture(page, 'delivery/student')
  expect(await findBarriers(page)).toEqual([])
  await press(page, 'Question 12')
  await takePicture(page, 'delivery/question')
  await page.setViewportSize({ width: 390, height: 844 })
  await press(page, 'Close')
  await takePicture(page, 'delivery/results-phone')
  // A page whose content sticks out sideways has a scrollWidth above the 390 pixels of the
  // viewport.
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(390)
})

scenario('the class is grouped by its results, and the groups are changed', async ({ visit, school }) => {
  const { token } = school.db.one<{ token: string }>("SELECT token FROM delivery WHERE kind = 'LIVE'")!
  const page = await visit({ as: 'teacher', route: `resultsviewer/${token}` })
  // The inner joins leave out a group without members. In LIKE, the underscore stands for exactly
  // one character, so "Group 3" matches and "Group 10" wouldn't. Members are joined in order of
  // first name, which makes "Amara Chloe" a stable value.
  const groups = () =>
    school.db.all(
      `SELECT name, group_concat(first_name, ' ' ORDER BY first_name) AS members FROM student_group
       JOIN student_group_member ON group_id = student_group.id JOIN account ON account.id = account_id
       WHERE name LIKE 'Group _' GROUP BY name ORDER BY name`,
    )
  await press(page, 'Grouping')
  const last = page.getByRole('region', { name: 'Group 3' })
  // The groups are read from the database just once below, so the page has to show the last group
  // first.
  await last.getByText('Dana').waitFor()
  // Elias was absent.
  expect(groups()).toMatchObject([{ members: 'Amara Chloe' }, { members: 'Ben' }, { members: 'Dana' }])
  // Dana loses her group with this and isn't put into another, so she is missing from the members
  // expected at the end.
  await last.locator('header .p-icon-trash-o').click()
  await page.getByRole('combobox', { name: 'Students without a group' }).fill('Eli')
  await page.getByRole('option', { name: 'Elias Sorensen' }).click()
  await page.keyboard.press('Tab')
  await page.getByRole('region', { name: 'Group 2' }).locator('.add').click()
  await takePicture(page, 'delivery/grouping')
  await press(page.getByRole('complementary'), 'Save')
  // An array in toMatchObject must also have the same length, so this proves too that Group 3 is
  // gone. Saving takes a moment, hence the poll.
  await expect.poll(groups).toMatchObject([{ members: 'Amara Chloe' }, { members: 'Ben Elias' }])
})

scenario('written answers are scored by typing numbers and Enter', async ({ visit, school }) => {
  const { token } = school.db.one<{ token: string }>("SELECT token FROM delivery WHERE kind = 'LIVE'")!
  const page = await visit({ as: 'teacher', route: `resultsviewer/${token}` })
  await press(page, 'To score (8)')
  await page.getByRole('complementary').getByRole('textbox').first().waitFor()
  await takePicture(page, 'delivery/to-score')
  // No field is clicked between the rounds: after Enter, the focus has to be in the next answer by
  // itself, or the next 1 goes astray.
  for (let count = 0; count < 8; count++) {
    await page.keyboard.type('1')
    await page.keyboard.press('Enter')
  }
  // The name is matched exactly, so a button that still carries a count, such as "To score (1)",
  // doesn't end the wait.
  await page.getByRole('button', { name: 'To score', exact: true }).waitFor()
  await takePicture(page, 'delivery/scored')
  expect(school.db.values('SELECT points FROM hand_score')).toEqual(Array(8).fill(1))
  await press(page, 'To score')
  await page.getByRole('complementary').waitFor({ state: 'detached' })
})

scenario(
  'a test is printed with the text above each drawing, and with the key only if that is asked for',
  async ({ visit, school }) => {
    const id = demoAssessmentId(school.db)
    const page = await visit({ as: 'teacher', route: `assessment-builder/${id}` })
    // An init script runs in documents loaded after this call, frames included, so it must be
    // added before printing starts. The replaced print leaves its findings on the top window,
    // where the wait below finds them even if a frame did the printing.
    await page.addInitScript(() => {
      const topOf = (part: string) => document.querySelector(part)!.getBoundingClientRect().top
      window.print = () => {
        // Compares the upper edges of the first sheet and the first room. With the sheet at 200
        // and the room at 260 this would be true; the test expects false.
        const isCovered = topOf('.ov-card-sheet') < topOf('.ov-learner-card__room')
        Object.assign(top!, { printed: { isCovered, text: document.body.textContent } })
      }
    })
    await chooseFrom(page, page.getByRole('button', { name: 'Open menu' }), 'Print')
    await page.getByText('Print questions with correct answers').click()
    await press(page, 'Print')
    const printed = await (await page.waitForFunction(() => Reflect.get(window, 'printed'))).jsonValue()
    expect(printed).toEqual({ isCovered: false, text: expect.stringMatching(/Shark.*Rome.*Draw a leaf/s) })

    const print = async (route: string) => {
      // Going to an address that differs only after the # loads no new document. Without the blank
      // page, a _printRenderReady left by the print before would end the wait too early.
      await page.goto('about:blank')
      await page.goto(`${school.url}/orvanta/${route}`)
      await page.waitForFunction('window._printRenderReady === true')
      const text = await page.locator('.assessment-printer').innerText()
      // Gives one boolean for each of the words, in this order. Questions only yields Shark
      // without Rome; answers with hidden questions yields Rome without Shark. The passage's title
      // is there both times, and "Passage 2" neither time.
      return ['Rome', 'Shark', 'Passage 1: Giants of the sea', 'Passage 2'].map((words) => text.includes(words))
    }
    expect(await print(`#!/assessment-print/${id}/QUESTIONS_ONLY/false/`)).toEqual([false, true, true, false])
    expect(await page.locator('.ov-key-mark').count()).toBe(0)
    await takePicture(page, 'delivery/print')
    expect(await print(`?#/print-assessment/itemId=${id}/showanswers=true/hidequestions=true/nodecode`)).toEqual([
      true,
      false,
      true,
      false,
    ])
  },
)
