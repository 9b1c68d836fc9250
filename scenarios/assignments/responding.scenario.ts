/*
 * Plays students and a teacher against one test school, with several pages open at once, to follow
 * assigned work from answering to scoring. The first scenario takes one student's work through
 * uploads, lost connections, rubric scoring, being given back and the closing of the assignment.
 * The second has two students edit one lesson, then scores their group and one member apart. What
 * one page does is checked on another or in the stored data, so the order of steps across pages
 * matters: some dialogs are left open on purpose while the other side acts.
 */
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { entryNamed, rubricOf } from '#tenant-server/src/resources/assignments/testAssignments.ts'
import { classIdOf, idOf } from '#tenant-server/src/resources/classes/testClasses.ts'
import { assignmentPageOf, deliveryOf } from '../support/assignmentPages.ts'
import { menuItem, thumbnail, untilSaved } from '../support/builderPage.ts'
import { classPageOf } from '../support/classPage.ts'
import { choose, press, storeQuiz } from '../support/delivery.ts'
import { expect, findBarriers, SCREENS, scenario, takePicture } from '../support/harness.ts'
import { cardOn, storedComponents } from '../support/stagePage.ts'
import { uploadsOn } from '../support/uploadsWindow.ts'

const HOUR = 60 * 60_000

scenario(
  'a student responds on her phone, is scored with the rubric, and gets her work back',
  async ({ visit, school, tolerate }) => {
    // The phone is taken offline further down, and these are the errors a browser reports when its
    // requests and sockets break off.
    tolerate(/ERR_INTERNET_DISCONNECTED|WebSocket|Failed to fetch/)
    const { db } = school
    const teacher = await visit({ as: 'teacher' })
    // Requests go through the teacher's own browser context and so carry that session. The result
    // is the data field of the JSON answer.
    const post = async (path: string, data: object) =>
      (await (await teacher.request.post(`${school.url}/fundara/${path}`, { data })).json()).data
    storeQuiz(school, 'Quick check', [SAMPLES.choice])
    const { id: assignmentId } = await post('assignment/create', { name: 'Essay' })
    // The rubric has to be saved first, because its new id is what ties it to the assignment. Its
    // three rows are the ones rated later as rows 0 to 2.
    await post('assignment/saveRubric', { id: assignmentId, rubricId: (await post('rubric/save', rubricOf(3))).id })
    for (const name of ['Quick check', 'Pancakes for four'])
      await post('assignment/addResource', { id: entryNamed(db, name).id, assignmentId })
    // Starting an hour ago and falling due in an hour keeps the assignment open for the whole run,
    // and only student1 receives it.
    await post('assignment/assignToClass', {
      ...{ assignmentId, sectionId: classIdOf(db, 'MATH5'), scored: true, score: 15 },
      ...{ startDate: school.now() - HOUR, dueDate: school.now() + HOUR, studentList: [{ id: idOf(db, 'student1') }] },
    })

    const phone = await visit({ as: 'student1', screen: 'phone', touch: true, route: 'class' })
    const amara = assignmentPageOf(phone)
    await phone.locator('.ov-module-layout__back').click()
    await classPageOf(phone).open('Maths 5B', 'My assignments')
    await phone.getByText('Essay', { exact: true }).click()
    await amara.button('Open assignment').click()
    await amara.heading('Instructions').waitFor()
    await takePicture(phone, 'assignments/instructions')
    expect(await findBarriers(phone)).toEqual([])
    await amara.button('Pancakes for four').click()
    await amara.button('Download').waitFor()
    const shownPage = phone.locator('img.ov-preview-sheet')
    await expect
      .poll(() => shownPage.evaluate((image: HTMLImageElement) => image.naturalWidth), { timeout: 30_000 })
      .toBeGreaterThan(0)
    await phone.goBack()
    await amara.button('Quick check').click()
    // The popup is awaited together with the click, since its event could pass unseen if the
    // waiting began afterwards.
    const [player] = await Promise.all([phone.waitForEvent('popup'), amara.button('Start').click()])
    await choose(player, 'Whale')
    // The window closes by itself, perhaps before the click has been reported.
    await Promise.all([player.waitForEvent('close'), press(player, 'Submit').catch(() => {})])
    // Each poll fires visibilitychange, as if the student had just come back to this tab from the
    // quiz window, and then looks for the finished mark.
    const isFinished = async () => {
      await phone.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
      return phone.getByText('Finished').isVisible()
    }
    await expect.poll(isFinished, { interval: 500, timeout: 20_000 }).toBe(true)

    await amara.button('Contents').click()
    await takePicture(phone, 'assignments/contents')
    await amara.open('Instructions')
    const files = [
      { name: 'Sketch.png', content: await phone.screenshot() },
      { name: 'Weights.csv', content: 'Whale,Tonnes\nBlue,150' },
    ]
    await uploadsOn(phone).choose(() => amara.button('Add photo or file').click(), ...files)
    await amara.button('Weights.csv').waitFor()
    const attached = phone.getByRole('list', { name: 'Attachments' }).getByRole('button')
    expect(await attached.allTextContents()).toEqual(['Sketch.png', 'Weights.csv'])
    await uploadsOn(phone).close()

    await amara.field('My response').fill('Whales breathe air')
    await phone.locator('.ov-sheet__note', { hasText: /^Saved$/ }).waitFor()
    await phone.context().setOffline(true)
    // These words are typed without a connection, so they can't reach the server before the
    // reload. Finding them in the field afterwards shows that the page kept them on the device,
    // and the saved note then shows that they were sent on.
    await phone.keyboard.type(', and give milk.')
    await phone.getByText('Not saved yet').waitFor()
    await takePicture(phone, 'assignments/writing')
    await phone.context().setOffline(false)
    await phone.reload()
    await amara.field('My response').getByText('Whales breathe air, and give milk.').waitFor()
    await phone.locator('.ov-sheet__note', { hasText: /^Saved$/ }).waitFor()
    const loaded = '<p>Whales breathe air, and give milk.</p>'
    const response = `<p>Whales are mammals.</p>${loaded}`
    // This stands for the same student writing in another place: loaded is the text that place
    // started from, and response adds a paragraph in front of it. The open phone page knows
    // nothing of that paragraph when typing goes on.
    const fromHome = { id: deliveryOf(school, 'Essay').responseOf('student1'), loaded, response }
    await phone.request.post(`${school.url}/fundara/assignment/saveResponse`, { data: fromHome })
    await amara.field('My response').press('Control+End')
    await phone.keyboard.type(' Fish lay eggs.')
    // Both edits must survive: the paragraph saved from elsewhere at the front, and the sentence
    // typed here at the end. Had the later save simply replaced the earlier one, one of them would
    // be gone.
    await amara.field('My response').getByText('Whales are mammals.').waitFor()
    await amara.field('My response').getByText('and give milk. Fish lay eggs.').waitFor()
    await amara.button('Turn in').click()
    await amara.answer('Turn in')
    await amara.field('My response').waitFor({ state: 'detached' })
    await amara.button('Sketch.png').waitFor()
    expect(await amara.button('Turn in').isDisabled()).toBe(true)

    const scoring = assignmentPageOf(teacher)
    await teacher.goto(`${school.url}/orvanta/#!/score-assignment/${deliveryOf(school, 'Essay').id}`)
    await scoring.row('Amara').click()
    await teacher.getByText('Whales are mammals.').waitFor()
    const photo = teacher.getByRole('img', { name: 'Sketch.png' })
    // The sketch is a screenshot of the phone, so it should appear at the phone's width in CSS
    // pixels, whatever the pixel density of the file.
    await expect.poll(() => photo.evaluate(({ clientWidth }) => clientWidth)).toBe(SCREENS.phone.width)
    await teacher.getByText('Sketch').click()
    await scoring.button('Download').press('Escape')
    await scoring.button('Rubric').click()
    const rating = (row: number) => teacher.getByRole('radiogroup', { name: `Row ${row}` }).getByRole('radio')
    await rating(0).first().check()
    // The arrow key moves a radio group's choice on by one, so row 1 gets its second rating. With
    // the first rating of row 0 and the last of row 2 the total is 10.
    await rating(1).first().press('ArrowRight')
    await rating(2).last().check()
    await scoring.field('Feedback').fill('Say why.')
    await takePicture(teacher, 'assignments/scoring')
    expect(await findBarriers(teacher)).toEqual([])
    await scoring.save()
    await scoring.row('Amara').getByText(/^10\b/).waitFor()
    expect((await scoring.exported())['Amara Novak']).toMatchObject({ status: 'Turned in', score: '10' })

    await scoring.button('Assignment details').click()
    // The phone may reload only once the server has answered this change, or it could still load
    // the page without its score.
    const shown = teacher.waitForResponse(/show/i)
    await teacher.getByRole('checkbox', { name: 'Show scores to students' }).and(teacher.locator(':focus')).check()
    await shown
    await phone.reload()
    await phone.getByText('Say why.').waitFor()
    await takePicture(phone, 'assignments/result')
    await amara.open('Rubric')
    // Index 2 is the third checked radio, so waiting for it proves that all three rows show their
    // rating to the student.
    await phone.getByRole('radio', { checked: true }).nth(2).waitFor()
    await takePicture(phone, 'assignments/graded rubric')

    await scoring.row('Amara').click()
    await teacher.getByText('Sketch').waitFor()
    await scoring.button('Give back to improve').click()
    await teacher.getByRole('checkbox', { name: 'Quick check' }).check()
    await scoring.button('Continue').click()
    await scoring.answer('Give back')
    await scoring.row('Amara').getByText('In progress').waitFor()
    await phone.getByText('This work has been given back.').waitFor()
    await amara.open('Instructions')
    await phone.getByText('Given back', { exact: true }).waitFor()
    // The phone's dialog is opened here and stays unanswered while the teacher closes the
    // assignment. Its answer comes much later and must meet the message that the assignment is
    // closed.
    await amara.button('Turn in').click()
    await amara.dialog.getByText('Quick check').waitFor()
    await scoring.open('Assignment details')
    await scoring.button('Close assignment').click()
    await teacher.getByText('1 work that was begun is turned in as it stands.').waitFor()
    await takePicture(teacher, 'assignments/closing')
    await scoring.answer('Close assignment')
    await teacher.getByText('Closed').waitFor()
    await scoring.row('Amara').getByText('To Score').waitFor()
    await scoring.row('Amara').click()
    // Keeping the score carries the earlier 10 over to the work turned in by the closing, without
    // rating the rubric again.
    await teacher.getByRole('checkbox', { name: 'Keep this score' }).check()
    await scoring.save()
    await scoring.row('Amara').getByText(/^10\b/).waitFor()
    await amara.answer('Turn in')
    await phone.getByText('This assignment has been closed.').waitFor()
  },
)

scenario('a table writes one lesson, and its members are scored together and alone', async ({ visit, school }) => {
  const { id, responseOf } = deliveryOf(school, 'Our class in fractions')
  // Opens the student's own response, goes from there into the shared lesson, and returns once the
  // first card's thumbnail shows that the editor has loaded.
  const write = async (as: 'student1' | 'student3') => {
    const page = await visit({ as, route: `myresponse/${responseOf(as)}` })
    await press(page, 'Our response')
    await press(page, 'Edit lesson')
    await thumbnail(page, 1).waitFor()
    return page
  }
  const [amara, chloe] = [await write('student1'), await write('student3')]
  await press(amara, 'Add Card')
  await menuItem(amara, 'Comparison').click()
  await thumbnail(chloe, 2).waitFor()
  // The new card has to be stored before leaving the editor, as Amara goes straight on to turning
  // in.
  await untilSaved(amara)
  await press(amara, 'Exit')
  await press(amara, 'Turn in')
  const lesson = chloe.url().split('/').at(-1)!
  await thumbnail(chloe, 2).click()
  await cardOn(chloe).locator('.ov-component').first().dblclick()
  await cardOn(chloe).locator('[contenteditable="true"]:focus').waitFor()
  await chloe.keyboard.type('A quarter likes pears.')
  // Amara confirms right after Chloe's last keystroke, with no wait for a save. Chloe is then
  // moved out of the editor, and the poll below checks that her sentence was stored all the same.
  await assignmentPageOf(amara).answer('Turn in')
  await amara.getByText('Your work has been turned in.').waitFor()
  await chloe.getByText('Amara Novak has turned in this work.').waitFor()
  await assignmentPageOf(chloe).heading('Instructions').waitFor()
  const written = async () => JSON.stringify(await storedComponents(chloe, lesson, 1))
  await expect.poll(written).toContain('A quarter likes pears.')

  const teacher = await visit({ as: 'teacher', route: `score-assignment/${id}` })
  const { field, row, save, exported } = assignmentPageOf(teacher)
  const score = field('Score of 20')
  await teacher.getByText('Card 1 of 2').waitFor()
  // The score field must already have the focus when the work opens. 21 lies above the maximum of
  // 20, so it is refused with a message, yet stays in the field to be corrected.
  await score.and(teacher.locator(':focus')).fill('21')
  await score.press('Enter')
  await teacher.getByText('Enter a score from 0 to 20').waitFor()
  expect(await score.inputValue()).toBe('21')
  await takePicture(teacher, 'assignments/a group')
  await score.fill('12')
  await score.press('Enter')
  await row('Amara').click()
  await teacher.getByRole('checkbox', { name: "Give another score than the group's" }).check()
  await score.fill('17.5')
  await takePicture(teacher, 'assignments/a member')
  await save()
  await teacher
    .getByRole('tree')
    .getByText(/^17\.5/)
    .waitFor()
  const blue = Object.values(await exported()).filter(({ group }) => group === 'Blue table')
  // The group's 12 reaches its three members, and Amara's own 17.5 replaces it for her alone.
  expect(blue.map((one) => one.score)).toEqual(['17.5', '12', '12'])
})
