/*
 * Two browser stories about reading poll results after the fact. The first runs a multiple choice
 * poll from the home page, answered by one phone and one handset, and carries the session's token
 * and tracker id from the database through to the end of the class. With that tracker id it opens
 * the history page and compares chart, pie and list with the answers given. The second story
 * starts from a poll already in the school's data, reads it in the history and in the presenter,
 * and ends with another teacher who gets an error text for the same route.
 */
import { boardStory } from '../support/boardStory.ts'
import { expect, findBarriers, takePicture } from '../support/harness.ts'
import { joinClass } from '../support/learners.ts'
import { chooseOption, readBars } from '../support/polls.ts'

boardStory(
  'a quick poll from the home page is answered by phone and handset, and read after the session',
  async ({ school, visit, relay }) => {
    relay.handsets = [42]
    const board = await visit({ as: 'teacher', route: '' })
    const press = (name: string) => board.getByRole('button', { name, exact: true }).click()
    const dialog = board.getByRole('dialog')
    await board.getByRole('link', { name: 'Start a Quick Poll' }).click()
    await dialog.getByText('No students yet').waitFor()
    // Read while the session is open, because its values are needed after the board has left it:
    // the token to end the class, the tracker id to open the history.
    const session = school.db.one<{ code: string; token: string; trackerId: string }>(
      'SELECT code, token, tracker_id AS trackerId FROM class_session WHERE started_at',
    )!
    const phone = await visit({ screen: 'phone', remote: true })
    await joinClass(phone, school.remoteUrl, session.code, 'Bo')
    await expect.poll(() => relay.visitors.length).toBeGreaterThan(0)
    await dialog.getByText('Connect handsets').click()
    await press('Start naming')
    await dialog.getByRole('button', { name: 'Stop naming' }).waitFor()
    // While naming is on, a handset's response is taken as a name. The same message sent during
    // the poll below counts as an answer.
    relay.send(42, 'questionResponse', 'Ada')
    await dialog.getByRole('button', { name: 'Ada', exact: true }).waitFor()
    await press('Stop naming')
    expect(await findBarriers(board)).toEqual([])
    await takePicture(board, 'polls/modal')

    await press('Set up a multiple choice poll')
    await takePicture(board, 'polls/modal options')
    expect(await findBarriers(board)).toEqual([])
    await press('Start poll')
    await board.getByText('Awaiting Responses..').waitFor()
    await board.locator('.session-code').waitFor()
    const named = school.db.one("SELECT 1 FROM drive_entry WHERE name LIKE 'Quick poll - Multiple choice - %'")
    expect(named).toBeDefined()
    // The search covers all commands so far, so others around it don't matter. The third field may
    // vary, the rest of the text is fixed.
    await expect.poll(() => relay.commands).toContainEqual(expect.stringMatching(/^question,multipleChoice,\w+,3,1$/))
    relay.send(42, 'questionResponse', 'c')
    await chooseOption(phone, 'A')
    await takePicture(phone, 'polls/phone blank card')
    // Bo's A from the phone and Ada's lower-case c from the handset fill the first and third bars;
    // B stays at 0.
    await expect.poll(() => readBars(board)).toEqual([1, 0, 1])
    await press('Menu')
    await board.getByText('Exit', { exact: true }).click()
    await press('Stop it')
    await phone.getByText('You’re in').waitFor()
    await press('Don’t save')
    await board.getByRole('link', { name: 'Start a Quick Poll' }).waitFor()
    // Leaving the board stopped the poll but not the session: the phone went back to waiting, and
    // only this request ends its class.
    await board.request.post(`${school.url}/fundara/session/stop`, { data: { sessionToken: session.token } })
    await phone.getByText('The class has ended').waitFor()

    const page = await visit({ as: 'teacher', route: `pollHistoryViewer/${session.trackerId}` })
    await expect.poll(() => page.locator('text.ov-poll-chart__count').allTextContents()).toEqual(['1', '0', '1'])
    await page.getByRole('button', { name: 'Pie' }).click()
    await page.getByText('A - 50%').waitFor()
    await page.getByRole('button', { name: 'List' }).click()
    await page.getByText('Names').click()
    // Cells of a row are joined by tabs, so B, which nobody chose, has two in a row around its
    // empty names.
    expect(await page.locator('tbody tr').allInnerTexts()).toEqual(['A\tBo\t1', 'B\t\t0', 'C\tAda\t1'])
  },
)

boardStory(
  'the demo school’s past polls are shown to their teacher, and to no other',
  async ({ school, visit, tolerate }) => {
    const { trackerId, lessonId } = school.db.one<Record<string, string>>(
      'SELECT tracker_id AS trackerId, lesson_id AS lessonId FROM poll ORDER BY position',
    )!
    const page = await visit({ as: 'teacher', route: `pollHistoryViewer/${trackerId}` })
    await page.getByText('4 of 5 answered').waitFor()
    await page.getByText('Names').click()
    await page.locator('.poll-details').getByText('Elias Sorensen').waitFor()
    expect(await page.locator('.ov-poll-results-grid > li').count()).toBe(4)
    await takePicture(page, 'polls/history creative')
    await page.getByRole('button', { name: 'Word seed' }).click()
    await expect.poll(() => page.locator('tbody tr').first().innerText()).toMatch(/^Pizza.*3$/)
    await takePicture(page, 'polls/history words')
    await page.getByRole('button', { name: 'Multiple choice' }).click()
    await page.locator('[data-role=pollBar] svg').first().waitFor()
    await takePicture(page, 'polls/history bars')
    await page.getByRole('button', { name: 'Pie' }).click()
    // Three of the five answers are B, which makes 60%. The presenter shows the same poll as bars
    // of 1, 3 and 1 below.
    await page.getByText('B - 60%').waitFor()
    expect(await findBarriers(page)).toEqual([])
    await takePicture(page, 'polls/history pie')
    await page.setViewportSize({ width: 390, height: 844 })
    await takePicture(page, 'polls/history on a phone')

    const board = await visit({ as: 'teacher', route: `presenter/${lessonId}` })
    await board.getByRole('button', { name: /^Maths 5B, / }).click()
    await board.getByRole('button', { name: /^Maths 5B, .*: Card 1$/ }).click()
    await expect.poll(() => readBars(board)).toEqual([1, 3, 1])
    await takePicture(board, 'polls/demo card')

    // Allowed before the visit, since the refusal comes while the page loads.
    tolerate(/403/)
    const colleague = await visit({ as: 'teacher2', route: `pollHistoryViewer/${trackerId}` })
    await colleague.getByText('The poll results could not be loaded.').waitFor()
  },
)
