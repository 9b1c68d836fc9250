/*
 * Plays assessments live, with a teacher's page and students' phones against one school, and
 * compares what each side shows with what is stored. The first scenario goes the whole way from
 * the settings to the exported scores, and the others break in with reloads, a stopped server, the
 * end of the time or a new laptop. The pages depend on each other: students join with the class
 * code, the teacher starts, and their answers then change her counts and cells. Where the effect
 * on another side takes time, the code waits for it to show instead of going on.
 */
import { readFile } from 'node:fs/promises'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { classPageOf } from '../support/classPage.ts'
import { cellOf, choose, essayField, flip, press, storeQuiz } from '../support/delivery.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'
import { joinClass } from '../support/learners.ts'

const ESSAY = { ...SAMPLES.essay, score: 5 }
/**
 * For what takes longer than the usual polling allows, such as a page that picks up again after a
 * pause.
 */
const PATIENT = { timeout: 20_000 }

scenario(
  'a class takes an assessment, and the teacher watches, scores an essay and exports',
  async ({ visit, school }) => {
    const quiz = storeQuiz(school, 'Quick check', [SAMPLES.choice, SAMPLES.typedBlanks, ESSAY])
    // The drive comes first, so there is a page in the history that going back from the running
    // assessment could lead to.
    const teacher = await visit({ as: 'teacher', route: 'drive' })
    await teacher.getByRole('tree').first().waitFor()
    await teacher.goto(`${school.url}/orvanta/#!/${quiz.route}`)
    for (const name of ['Show Answer Feedback', 'Show answer on']) await flip(teacher, name)
    await takePicture(teacher, 'delivery/settings')
    const amara = await visit({ as: 'student1', screen: 'phone', touch: true, remote: true })
    const dana = await visit({ screen: 'phone', touch: true, remote: true })
    // Amara is signed in and joins without giving a name, while Dana is a guest and has to give
    // one.
    await joinClass(amara, school.remoteUrl, 'MATH5')
    await joinClass(dana, school.remoteUrl, 'MATH5', 'Dana')
    await press(teacher, 'Start Assessment')
    await teacher.getByRole('timer').waitFor()
    // The assessment must still be running for the teacher after a reload, not only in the page
    // that started it.
    await teacher.reload()
    await teacher.getByRole('timer').waitFor()
    await takePicture(teacher, 'delivery/running')
    await teacher.evaluate(() => history.back())
    await press(teacher.getByRole('alertdialog', { name: 'Leave the running assessment?' }), 'Stay')
    await press(teacher, 'Responses Remaining: 2')
    await press(teacher, 'Show names')

    // Three tries, Shark, Trout and Shark, all wrong. The key must stay hidden before each of them
    // and appears only after the last, when no retry is left.
    for (const left of ['2 retries available.', '1 retry available.', 'Correct answer is:']) {
      expect(await dana.getByText('Correct answer is:').count()).toBe(0)
      await choose(dana, left.startsWith('1') ? 'Trout' : 'Shark')
      await press(dana, 'Submit')
      await dana.getByText(left).waitFor()
    }
    expect(await dana.locator('.ov-answer-lines').innerText()).toContain('Whale')
    await takePicture(dana, 'delivery/key')
    expect(await findBarriers(dana)).toEqual([])
    await cellOf(teacher, 'Dana Haddad, Question 1: Incorrect').waitFor()
    await choose(amara, 'Whale')
    await press(amara, 'Submit')
    await amara.getByText('Correct, well done!').waitFor()

    // The two go the same way with small differences: Dana's last word holds markup that must come
    // out as plain text, and each leaves through another Exit button.
    for (const [phone, last, exits] of [
      [amara, 'mat', '.ov-question-toolbar'],
      [dana, '<b>hat</b>', '.learner-header'],
    ] as const) {
      await press(phone, 'Next question')
      for (const [index, word] of ['cat', 'sat', last].entries())
        await phone.getByRole('textbox', { name: `Blank ${index + 1}` }).fill(word)
      await phone.keyboard.press('Enter')
      // One mark for each of the three blanks, right or wrong, as the two phones do not give the
      // same last word.
      await expect.poll(() => phone.getByRole('img', { name: /^(Correct|Incorrect)$/ }).count()).toBe(3)
      await takePicture(phone, 'delivery/blanks')
      await press(phone, 'Next question')
      await essayField(phone).fill('To save water in winter.')
      await press(phone, 'Submit')
      await phone.getByRole('heading', { name: 'Assessment Completed' }).waitFor()
      await takePicture(phone, 'delivery/summary')
      await phone.locator(exits).getByRole('button', { name: 'Exit' }).click()
      await phone.locator('.ov-learner__waiting').waitFor()
    }
    await teacher.getByRole('button', { name: 'Responses Remaining: 0' }).waitFor()
    // innerText gives what is read on the screen, so the tags show up here only if they were not
    // taken as markup.
    expect(await cellOf(teacher, 'Dana Haddad, Question 2').innerText()).toContain('3 = <b>hat</b>')
    await takePicture(teacher, 'delivery/live-results')
    expect(await findBarriers(teacher)).toEqual([])
    await press(teacher, 'Stop')

    await press(teacher, 'Score answers')
    await teacher.getByRole('heading', { name: 'Results: Quick check' }).waitFor()
    await press(teacher, 'Show names')
    await cellOf(teacher, 'Amara Novak, Question 3: Waits').click()
    // The keys go to whatever has the focus, so the box must hold it before the 3 is typed.
    await teacher.getByRole('textbox', { name: 'Points (of 5)' }).and(teacher.locator(':focus')).waitFor()
    await teacher.keyboard.type('3')
    // The 3 is not saved yet, so opening another cell asks first, and so does going back below;
    // Keep scoring leaves it in place both times.
    await cellOf(teacher, 'Dana Haddad, Question 3').click()
    await press(teacher, 'Keep scoring')
    await teacher.evaluate(() => history.back())
    await teacher.getByRole('button', { name: 'Keep scoring' }).press('Enter')
    await press(teacher, 'Save')
    await teacher.getByText('The scores are saved.').waitFor()
    // After a reload the score can only come from the school, which proves that it was stored.
    await teacher.reload()
    await press(teacher, 'Show names')
    await cellOf(teacher, 'Amara Novak, Question 3: Partly correct 3').waitFor()
    // The download is awaited together with the press, since it might begin before a later
    // listener is there.
    const [download] = await Promise.all([teacher.waitForEvent('download'), press(teacher, 'Export')])
    // The points of the three questions and their sum: 2 + 2 + 3 = 7, with the 3 that was typed
    // for the essay.
    expect(await readFile(await download.path(), 'utf8')).toContain('Novak,Amara,2,2,3,7')
    await press(teacher, 'Exit')
    await teacher.waitForURL(/#!\/drive/)
  },
)

scenario('no answer is lost to a reload, a lost school or the end of the time', async ({ visit, school, tolerate }) => {
  // The school is stopped on purpose below, and the failed connections that follow must not fail
  // the scenario.
  tolerate(/ERR_(CONNECTION|SOCKET)|ERR_EMPTY_RESPONSE|ERR_INCOMPLETE|WebSocket|Failed to fetch/)
  const quiz = storeQuiz(school, 'Against the clock', [ESSAY, SAMPLES.choice], {
    ...{ allottedTime: 10, showSummaryOnAssessmentCompletion: true },
  })
  // The answers to this assessment alone, in the order in which they were stored.
  const answers = () =>
    school.db.all<{ answer: string }>(
      `SELECT answer FROM attempt JOIN student_delivery own ON own.token = student_token
       JOIN delivery ON delivery.token = delivery_token WHERE assessment_id = ? ORDER BY seq`,
      quiz.assessmentId,
    )
  const teacher = await visit({ as: 'teacher', route: quiz.route })
  await press(teacher, 'Start Assessment')
  await teacher.getByRole('timer').waitFor()
  const phone = await visit({ screen: 'phone', touch: true, remote: true })
  await joinClass(phone, school.remoteUrl, 'MATH5', 'Elias')
  await essayField(phone).fill('Half a thought')
  await press(teacher, 'Pause')
  await teacher.getByRole('heading', { name: 'Assessment Paused' }).waitFor()
  // The reload comes during the pause, so the half-written essay has to outlast both.
  await phone.reload()
  await phone.locator('.ov-learner__message').getByRole('heading', { name: /pause/i }).waitFor()
  await press(teacher, 'Play')
  await expect.poll(() => essayField(phone).innerText(), PATIENT).toBe('Half a thought')
  await teacher.close()

  // The answer is submitted while no server is there; the phone keeps it and says so, and sends it
  // once the school is back.
  await school.stop()
  await press(phone, 'Submit')
  await phone.getByText('Your answer hasn’t been sent yet.').waitFor()
  await takePicture(phone, 'delivery/waiting')
  await school.start()
  await choose(phone, 'Whale')
  // Read once and without polling: choosing Whale has needed the second question on the phone, and
  // by then the essay must be stored.
  expect(answers()).toEqual([{ answer: expect.stringContaining('Half a thought') }])

  // The question about leaving stays open while the time runs out, to see that it does not remain
  // above the last page.
  await phone.evaluate(() => history.back())
  const question = phone.getByRole('alertdialog', { name: 'Leave the running assessment?' })
  await question.waitFor()
  const sql = 'SELECT deadline FROM delivery WHERE assessment_id = ?'
  // Moves the school's clock right to the stored deadline instead of waiting for it.
  school.setClock(school.db.one<{ deadline: number }>(sql, quiz.assessmentId)!.deadline)
  // Whale was chosen but not submitted, and still becomes the second answer when the time ends.
  await expect.poll(answers, PATIENT).toHaveLength(2)
  await phone.getByRole('heading', { name: 'Time is up' }).waitFor()
  expect(await question.count()).toBe(0)
  await takePicture(phone, 'delivery/time-is-up')
  await phone.locator('.ov-question-toolbar').getByRole('button', { name: 'Exit' }).click()
  await phone.locator('.ov-learner__waiting').waitFor()
})

scenario(
  'a teacher whose laptop has started anew finds the running assessment where she arrives',
  async ({ visit, school }) => {
    const quiz = storeQuiz(school, 'Winter exam', [SAMPLES.choice])
    const before = await visit({ as: 'teacher', route: quiz.route })
    const amara = await visit({ as: 'student1', screen: 'phone', remote: true })
    await joinClass(amara, school.remoteUrl, 'MATH5')
    await press(before, 'Start Assessment')
    await before.getByRole('timer').waitFor()
    // Closing the context drops its cookies and storage as well, so the next visit cannot know of
    // the assessment from the browser.
    await before.context().close()

    const teacher = await visit({ as: 'teacher', route: '' })
    await press(teacher, 'Connected class: Maths 5B “Winter exam” is running.')
    await press(teacher, 'Back to the assessment')
    await teacher.getByRole('timer').waitFor()

    const list = await visit({ as: 'teacher', route: `class/${quiz.classId}` })
    await list.getByRole('link', { name: /Winter exam.*Running/ }).waitFor()
    // This choose belongs to the class page and hides the imported one, which picks an answer on a
    // phone, for the rest of the scenario.
    const { open, answer, choose } = classPageOf(list)
    await open('Maths 5B', 'Assessments')
    await list.getByRole('option', { name: /Winter exam.*Running/ }).click()
    await takePicture(list, 'classes/a running assessment')
    await choose('Delete')
    // Deleting a running assessment brings a warning first; after Cancel it must still be there to
    // go back to.
    await list.getByText('Your students are taking it now').waitFor()
    await answer('Cancel')
    await press(list, 'Back to the assessment')
    await list.getByRole('timer').waitFor()
  },
)
