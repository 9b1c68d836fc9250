/*
 * Covers assessments that a student takes at her own pace, set up directly through the server's
 * functions instead of the teacher's pages. Two tokens matter: one for the delivery, found in the
 * player's address, and one for the student's own part in it, under which her attempts are stored.
 * The scenarios move one student between routes, tabs and devices, and finally count in the
 * database what was kept.
 */
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { findStudent } from '#tenant-server/src/resources/assessmentEngine/records.ts'
import { startSelfPaced } from '#tenant-server/src/resources/assessmentEngine/selfPaced.ts'
import { cellOf, choose, essayField, press, storeQuiz } from '../support/delivery.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'

scenario(
  'a student begins at her own pace, leaves, and ends in the player with a drawing',
  async ({ visit, school }) => {
    const settings = { allowNavigateQuestionSet: true, showSummaryOnAssessmentCompletion: true }
    // The teacher is split off because startSelfPaced takes her as its first argument and the rest
    // of the quiz, with the students, as its second.
    const { teacher, ...quiz } = storeQuiz(school, 'Homework', [SAMPLES.choice, SAMPLES.creative], settings)
    const { id } = school.db.one<{ id: string }>("SELECT id FROM account WHERE login = 'student1'")!
    const { token } = startSelfPaced(teacher, { ...quiz, studentIds: [id] })
    // The student's own token within the delivery; the self-paced route needs both, and the
    // attempts are looked up by this one.
    const own = findStudent(school.db, token, id)!.token

    const stranger = await visit({ route: `assessment-player/${token}` })
    await stranger.getByRole('textbox', { name: 'Class code' }).waitFor()
    // Without a sign-in the page asks for a class code, whereas this classmate is known but not
    // among studentIds, and is told so.
    const classmate = await visit({ as: 'student2', route: `assessment-player/${token}` })
    await classmate.getByText('This assessment isn’t open to you.').waitFor()

    const page = await visit({ as: 'student1', route: `self-paced-assessment/${own}/${token}` })
    await choose(page, 'Whale')
    await press(page, 'Submit')
    await page.getByText('Draw a leaf.').waitFor()
    await press(page, 'Questions')
    await page.getByRole('button', { name: 'Which is a mammal?' }).click()
    await press(page, 'Go to Question')
    await page.getByText('Your answer was submitted.').waitFor()
    await press(page, 'Next question')
    await page.getByText('Draw a leaf.').waitFor()

    // Another route to the same delivery. It must go on at the drawing, as the first question is
    // already submitted.
    await page.goto(`${school.url}/orvanta/#!/assessment-player/${token}`)
    await page.locator('.learner-footer').waitFor()
    await page
      .getByRole('button', { name: /^Pen\b/ })
      .first()
      .click()
    const card = (await page.locator('.ov-learner-card__room').boundingBox())!
    await page.mouse.move(card.x + card.width / 2, card.y + 100)
    await page.mouse.down()
    // The steps send eight moves between the two points, so the pen gets a line and not a single
    // jump.
    await page.mouse.move(card.x + card.width / 2 + 120, card.y + 160, { steps: 8 })
    await page.mouse.up()
    await takePicture(page, 'delivery/drawing')
    await press(page, 'Submit')
    await page.getByRole('heading', { name: 'Assessment Completed' }).waitFor()

    const results = await visit({ as: 'teacher', route: `resultsviewer/${token}` })
    await cellOf(results, 'Student 1, Question 2: Waits').click()
    // Picks the attempt that has a card stored with it, which is where the drawing is looked for.
    const stored = school.db.one<{ card: string }>(
      'SELECT card FROM attempt WHERE student_token = ? AND card NOT NULL',
      own,
    )
    // One stroke of the pen makes one component on the card.
    expect(JSON.parse(stored!.card).components).toHaveLength(1)
  },
)

scenario(
  'an essay begun on the laptop can still be read and copied once an answer from the phone counts',
  async ({ visit, school }) => {
    const { teacher, ...quiz } = storeQuiz(school, 'Homework', [SAMPLES.essay, SAMPLES.choice])
    const { id } = school.db.one<{ id: string }>("SELECT id FROM account WHERE login = 'student1'")!
    const { token } = startSelfPaced(teacher, { ...quiz, studentIds: [id] })
    const route = `assessment-player/${token}`
    const laptop = await visit({ as: 'student1', route })
    await essayField(laptop).fill('Whales are mammals.')
    // A tab of the same context shares the laptop's storage, so it opens with the essay that was
    // begun there.
    const tab = await laptop.context().newPage()
    await tab.goto(laptop.url())
    await essayField(tab).getByText('Whales are mammals.').click()
    // The click puts the cursor somewhere in the sentence; only from its end does the typing
    // continue the text.
    await essayField(tab).press('Control+End')
    await tab.keyboard.type(' They breathe air, and they give milk.')
    await tab.close()
    // Sends the event that a browser gives when a tab comes to the front. It is sent again at each
    // poll, because the other tab's text may not be there to pick up the first time.
    const comeBack = async () => {
      await laptop.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
      return essayField(laptop).getByText('They breathe air').isVisible()
    }
    await expect.poll(comeBack).toBe(true)

    const phone = await visit({ as: 'student1', screen: 'phone', touch: true, route })
    // The phone has its own context and submits another text, so the laptop is left with an essay
    // that can no longer count.
    await essayField(phone).fill('They give milk.')
    await press(phone, 'Submit')
    await phone.getByText('Which is a mammal?').waitFor()

    await press(laptop, 'Submit')
    const dialog = laptop.getByRole('alertdialog')
    // The late text is shown in full, with the sentence from the closed tab, so that the student
    // can still copy it.
    await dialog.getByText('They breathe air').waitFor()
    await takePicture(laptop, 'delivery/left text')
    expect(await findBarriers(laptop)).toEqual([])
    await press(dialog, 'Close')
    await laptop.getByText('Which is a mammal?').waitFor()
    // One attempt in the whole delivery: the phone's answer is stored, and the laptop's late
    // Submit has added none.
    expect(
      school.db.all(
        'SELECT 1 FROM attempt WHERE student_token IN (SELECT token FROM student_delivery WHERE delivery_token = ?)',
        token,
      ),
    ).toHaveLength(1)
  },
)
