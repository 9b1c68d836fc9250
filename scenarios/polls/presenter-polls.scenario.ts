/*
 * Browser stories that run polls from the presenter with real phone pages as the class. The
 * openClass fixture stores a one-card lesson, opens the board on it and joins a phone for each
 * name; ask and stop then start and end polls through the board's own buttons. Answers go in on
 * the phones and are read back from the board as bars or bubbles, mostly by polling, since they
 * travel through the school's server. Later stories cut the network, stop the server or block
 * parts of the page between those steps, and some compare what was stored in the lesson or the
 * database.
 */
import type { Locator, Page } from 'playwright-core'
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import { storeLesson } from '#tenant-server/src/resources/lessons/storeLesson.ts'
import { silence } from '../support/everyComponent.ts'
import { expect, findBarriers, scenario, takePicture, type Visit } from '../support/harness.ts'
import { joinClass } from '../support/learners.ts'
import {
  answerField,
  chooseOption,
  readBars,
  readBubbles,
  submitAnswer,
  submitted,
  typeAnswer,
} from '../support/polls.ts'
import { storedCards } from '../support/stagePage.ts'
import { fingerDrag, pointOf, tap } from '../support/touch.ts'

/**
 * For waits that span a reconnect, a restart or a reload. Both waitFor and expect.poll accept this
 * shape.
 */
const SLOW = { timeout: 30_000 }

const story = scenario
  /** The board on a new lesson of one card, in a new session without a class, and its guests' phones. */
  .extend('openClass', ({ school, visit }) => async (names: string[], more?: Visit) => {
    const content = '<p style="text-align: center;"><span style="font-size: 80px;">What lives in a pond?</span></p>'
    // Stored before the components are built, because its id goes into the audio component's
    // address. The first story plays this sound on a phone to see whether a pause silences it.
    const sound = school.server.files.add(silence(), { type: 'audio/wav', name: 'a', isPublic: true })
    const components = [
      { type: 'text', styles: { left: 40, top: 280, width: 1200, height: 140 }, blob: { content } },
      {
        type: 'audio',
        styles: { left: 40, top: 580, width: 600, height: 80 },
        blob: { url: `/fundara/resource/downloadResourceFile?resourceId=${sound.id}` },
      },
    ]
    const cards = [{ type: 'TEACHER' as const, styles: { width: 1280, height: 720 }, components }]
    const lesson = storeLesson(actorFor(school.db, 'teacher'), { styles: { cardAspectRatio: '16:9' }, cards })
    // Clears the sessions in the school's data before the board opens, so that the code read below
    // belongs to a session begun here.
    school.db.run('DELETE FROM class_session')
    // The extra options are spread last, so a story can override these, as the one on a large
    // touch board does.
    const board = await visit({ as: 'teacher', route: `presenter/${lesson.objectId}`, ...more })
    const code = await board.locator('.session-code').innerText()
    const attend = async (name: string) => {
      const phone = await visit({ screen: 'phone', touch: true, remote: true, address: `${school.remoteUrl}/student` })
      await joinClass(phone, school.remoteUrl, code, name)
      return phone
    }
    // The phones keep the order of the names, whichever joins first. The cast promises three pages
    // in any case: a story that passes only one name must use only the first, as the others are
    // undefined.
    const phones = (await Promise.all(names.map(attend))) as [Page, Page, Page]
    // Holds the story until the board has counted everyone, so that no poll starts before the
    // whole class is connected.
    await panelOf(board).locator(`[data-count="${names.length}"]`).waitFor()
    return { board, phones, attend, lessonId: lesson.objectId }
  })

const panelOf = (board: Page) => board.getByRole('complementary', { name: 'Class session' })
const press = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true }).click()
/**
 * The text matches as a part and in any case, so "Frog" also finds "Frog 2". The locator searches
 * again at each use, and takes the last match in page order when there are several.
 */
const bubbleOf = (board: Page, text: string) => board.locator('.bubble', { hasText: text }).last()

const isInSight = (bubble: Locator) =>
  bubble.evaluate((element) => {
    // Both rectangles are measured in the window as drawn, with scrolling and scaling included.
    // The element must lie inside a polling card; touching its edge still counts as in sight, one
    // side beyond it does not.
    const [own, card] = [element, element.closest('.polling-card')!].map((one) => one.getBoundingClientRect())
    return own!.left >= card!.left && own!.right <= card!.right && own!.top >= card!.top && own!.bottom <= card!.bottom
  })

/** Asks about the lesson's first card. */
async function ask(board: Page, kind: string, option?: Locator): Promise<void> {
  // Polls add cards to the lesson, so a further question has to go back to the first card before
  // it is asked.
  await press(board, 'Card 1')
  await press(panelOf(board), 'Poll')
  await press(panelOf(board), kind)
  await option?.click()
  // Kinds whose label ends in dots, such as "Scale...", show options first and wait for a second
  // press. The others, such as "Yes / No", start at once.
  if (kind.endsWith('...')) await press(panelOf(board), 'Start Poll')
  await board.getByText('Awaiting Responses..').waitFor()
}

/**
 * The phone serves as the witness that the stop has reached the class, so it must be one that is
 * online.
 */
async function stop(board: Page, phone: Page): Promise<void> {
  await press(panelOf(board), 'Stop')
  await phone.getByText('You’re in').waitFor()
}

story('polls with options are answered on phones, and grow as bars', async ({ openClass }) => {
  const { board, phones } = await openClass(['Ada', 'Bo'])
  const [ada, bo] = phones
  // Answers are Ada's, then Bo's; bars follow the order of the options. On the five-step scale
  // "Very sure" and "Not at all sure" are the two ends, hence 1, 0, 0, 0, 1. Ticking D gives the
  // multiple choice poll four bars, of which B and D get one each.
  const cases: [kind: string, option: Locator | undefined, answers: [string, string], bars: number[]][] = [
    ['True / False', undefined, ['True', 'True'], [2, 0]],
    ['Yes / No', undefined, ["Don't know", 'No'], [0, 1, 1]],
    ['Scale...', board.getByRole('radio', { name: 'Confidence' }), ['Very sure', 'Not at all sure'], [1, 0, 0, 0, 1]],
    ['Multiple...', board.getByRole('checkbox', { name: 'D', exact: true }), ['B', 'D'], [0, 1, 0, 1]],
  ]
  for (const [kind, option, answers, bars] of cases) {
    await ask(board, kind, option)
    await ada.getByText('What lives in a pond?').waitFor()
    await Promise.all([chooseOption(ada, answers[0]), chooseOption(bo, answers[1])])
    await expect.poll(() => readBars(board)).toEqual(bars)
    if (kind === 'Yes / No') {
      // The same sentence must be the name of the chart and appear in a status region, so that a
      // screen reader can both find the result and announce it.
      const heard = "Yes: 0, No: 1, Don't know: 1"
      await board.getByRole('group', { name: heard }).waitFor()
      await board.getByRole('status').filter({ hasText: heard }).waitFor()
    }
    // The last poll is left running, because the pause and the changed answer below need it.
    if (kind !== 'Multiple...') await stop(board, ada)
  }
  await takePicture(board, 'polls/bars')
  await takePicture(ada, 'polls/phone options')
  expect([await findBarriers(ada), await findBarriers(board)]).toEqual([[], []])

  const isStill = () => ada.locator('audio').evaluate((player: HTMLAudioElement) => player.paused)
  // Looping keeps the sound from reaching its end, which would also leave the player paused. So a
  // paused player below can only be the work of the teacher's pause.
  await ada.locator('audio').evaluate((player: HTMLAudioElement) => Object.assign(player, { loop: true }).play())
  await press(panelOf(board), 'Pause')
  await ada.getByText('Paused. Look at your teacher.').waitFor()
  await expect.poll(isStill).toBe(true)
  await press(panelOf(board), 'Resume')
  // Ada had answered B. Her new choice moves her vote instead of adding one: 0, 1, 0, 1 becomes 0,
  // 0, 0, 2.
  await chooseOption(ada, 'D')
  await expect.poll(() => readBars(board)).toEqual([0, 0, 0, 2])
  // Stopping during a pause must also lift the pause, or the phone would stay covered with no poll
  // left to resume.
  await press(panelOf(board), 'Pause')
  await ada.getByText('Paused.').waitFor()
  await stop(board, ada)
  await ada.getByText('Paused.').waitFor({ state: 'hidden' })
})

story(
  'a piece of the page that the network lost costs neither the lesson nor the poll',
  async ({ openClass, tolerate }) => {
    tolerate(/ERR_FAILED|Failed to fetch|LoadBoundary/)
    const { board, phones } = await openClass(['Ada'])
    const [ada] = phones
    // The blocks are set before the reload, since a script the page has already loaded would not
    // be requested again.
    await Promise.all([board, ada].map((page) => page.route(/(QuickPollPanel|PollView)-/, (route) => route.abort())))
    await Promise.all([board.reload(), ada.reload()])
    await ada.getByText('You’re in').waitFor()
    await press(panelOf(board), 'Poll')
    // The failure has to stay within the panel: the alert appears there, while the card's text is
    // still on the stage.
    await panelOf(board).getByRole('alert').waitFor()
    await board.locator('.ov-card-stage').getByText('What lives in a pond?').waitFor()
    await takePicture(board, 'polls/lost chooser')
    // Lifts the block for the board alone. The phone keeps its own, and meets it only once a poll
    // starts and its view is needed.
    await board.unrouteAll()
    await press(board, 'Try again')

    await ask(board, 'Yes / No')
    await ada.getByRole('alert').waitFor()
    await takePicture(ada, 'polls/lost poll')
    await ada.unrouteAll()
    await press(ada, 'Try again')
    await ada.setViewportSize({ width: 667, height: 375 })
    await chooseOption(ada, 'Yes')
    await expect.poll(() => readBars(board)).toEqual([1, 0, 0])
    const [chosen, notice] = await Promise.all(
      [ada.getByRole('radio', { name: 'Yes' }), submitted(ada)].map((one) => one.boundingBox()),
    )
    // On a phone held sideways there is little height, so the notice that the answer was sent must
    // start below the lower edge of the chosen option.
    expect(chosen!.y + chosen!.height).toBeLessThan(notice!.y)
  },
)

story('typed answers become bubbles of plain text, and a drawing goes into the lesson', async ({ openClass }) => {
  const { board, phones, lessonId } = await openClass(['Ada', 'Bo', 'Cy'])
  const [ada, bo, cy] = phones
  await ask(board, 'Text')
  await takePicture(board, 'polls/awaiting')
  await answerField(ada).pressSequentially('Ca')
  await press(panelOf(board), 'Pause')
  await ada.getByText('Paused.').waitFor()
  // So the page keeps the place of whoever works by keyboard, for a while or until something is pressed.
  await ada.locator('.ov-module__primary').evaluate((around) => {
    // Takes the focus out of the answer field during the pause. A plain element accepts focus from
    // a script only once it has a tab index, and -1 keeps it out of the tab order.
    around.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
    around.tabIndex = -1
    around.focus()
  })
  await press(panelOf(board), 'Resume')
  await ada.getByText('Paused.').waitFor({ state: 'hidden' })
  await expect.poll(() => answerField(ada).evaluate((field) => field === document.activeElement)).toBe(true)
  // Resuming brings back the same question, which must not be announced as a new one.
  expect(await ada.getByText('Your teacher has sent something new.').count()).toBe(0)
  // Typed at the page and not at the field, so the letter lands wherever the focus is. Only if
  // both the focus and the unfinished "Ca" came back does the answer read "Cat".
  await ada.keyboard.type('t')
  await submitAnswer(ada)
  // An open keyboard leaves an upright phone lower than it is wide.
  await bo.setViewportSize({ width: 390, height: 340 })
  // Differs from Ada's answer by a leading space and a small letter, yet joins it: one bubble,
  // spelled as hers, with the count 2.
  await typeAnswer(bo, ' cat')
  await typeAnswer(cy, 'x<y')
  await expect.poll(() => readBubbles(board)).toEqual(['Cat 2', 'x<y'])
  await bubbleOf(board, 'Cat').press('Enter')
  await board.getByRole('button', { name: 'Colour and poll' }).press('Escape')
  await expect.poll(() => board.locator('.bubble-menu').count()).toBe(0)
  // Escape closes the menu and must hand the focus back to the bubble it was opened from, or a
  // keyboard user would lose their place.
  await expect.poll(() => bubbleOf(board, 'Cat').evaluate((bubble) => bubble === document.activeElement)).toBe(true)
  // In a text poll a second answer takes the place of the first, so "x<y" disappears. The tag must
  // be readable as typed, character for character.
  await typeAnswer(cy, '<img src=x onerror=alert(1)>')
  await expect.poll(() => readBubbles(board)).toEqual(['Cat 2', '<img src=x onerror=alert(1)>'])
  await takePicture(ada, 'polls/phone text')
  await stop(board, ada)

  await ask(board, 'Number')
  await typeAnswer(ada, '-2.5')
  await expect.poll(() => readBubbles(board)).toEqual(['-2.5'])
  await stop(board, ada)

  await ask(board, 'Creative')
  const sheet = ada.locator('.ov-card-stage .ov-card-sheet')
  await sheet.getByText('What lives in a pond?').waitFor()
  // Waits until the pen is the active tool, so that the drag below leaves a stroke.
  await ada.getByRole('button', { name: 'Pen', pressed: true }).waitFor()
  // With nothing chosen, "Delete" rests like what can't be undone yet.
  await press(ada, 'Menu')
  const colorOf = (name: string) =>
    ada
      .getByRole('menuitem', { name })
      .locator('span')
      .last()
      .evaluate((text) => getComputedStyle(text).color)
  expect(await colorOf('Delete')).toBe(await colorOf('Restore Card'))
  await ada.keyboard.press('Escape')
  const { x, y } = await pointOf(sheet)
  await fingerDrag(ada, { x: x - 100, y: y + 60 }, { x: x + 100, y: y + 40 })
  await takePicture(ada, 'polls/phone creative')
  const addPhoto = async (name: string, buffer: Buffer) => {
    // Listening starts before the press and is awaited after it. Begun later, it could miss the
    // event; awaited sooner, it would wait for a press that never comes.
    const chooser = ada.waitForEvent('filechooser')
    await press(ada, name)
    await (await chooser).setFiles({ name: 'pond.png', mimeType: 'image/png', buffer })
  }
  // An upright photo takes the card's whole height, and its handles lie over the edge.
  await addPhoto('Camera', await cy.screenshot())
  await sheet.locator('img').waitFor()
  await takePicture(ada, 'polls/phone photo')
  // Undo takes the photo off again, so the first drawing is submitted without it.
  await press(ada, 'Undo')
  await sheet.locator('img').waitFor({ state: 'detached' })
  await ada.setViewportSize({ width: 667, height: 375 })
  await ada.getByText('Please rotate back to portrait mode').click()
  await submitAnswer(ada)
  await takePicture(ada, 'polls/phone sideways')
  // A tablet's bar has room for the camera.
  await ada.setViewportSize({ width: 820, height: 1180 })
  // The promise runs its callback at once, so this variable already holds the real release when
  // the route is set up. The empty function only gives it a value to begin with.
  let letIn = () => {}
  const held = new Promise<void>((resolve) => {
    letIn = resolve
  })
  // Uploads wait here until they are let in, which keeps the "adding" state on screen long enough
  // to be checked. Afterwards the promise stays resolved and any further upload passes directly.
  await ada.route('**/uploadResponseFile/**', (route) => held.then(() => route.continue()))
  await ada.getByRole('button', { name: 'Camera' }).click()
  await addPhoto('Upload a picture', await bo.screenshot())
  const coming = ada.getByRole('button', { name: 'Adding your photo…' })
  await coming.waitFor()
  // While the photo is on its way the button can't be pressed, so the drawing can't be submitted
  // without it.
  expect(await coming.isDisabled()).toBe(true)
  letIn()
  await sheet.locator('img').waitFor()
  await submitAnswer(ada)
  const drawing = board.locator('.bubble.card-bubble').nth(1)
  // An image that is in the page but hasn't loaded has a natural width of 0, so a larger value
  // shows that the photo itself reached the board.
  await expect
    .poll(() => drawing.locator('img').evaluate((photo: HTMLImageElement) => photo.naturalWidth))
    .toBeGreaterThan(0)
  await drawing.dblclick()
  await takePicture(board, 'polls/preview')
  await press(board, 'Add to Lesson as Card')
  // The number of components on each stored card, in lesson order. The leading 2 is the asked card
  // with its text and its sound.
  await expect
    .poll(async () => (await storedCards(board, lessonId)).map(({ components }) => components.length))
    .toEqual([2, 1, 4, 1, 1])
})

story(
  'a second poll on the same card is seen as large as the first, and found again once it is left running',
  async ({ openClass }) => {
    const { board, phones } = await openClass(['Ada'])
    const [ada] = phones
    // The width as drawn on screen, after any scaling, which is what makes the two polls
    // comparable.
    const canvasWidth = async () => (await board.locator('.bubble-canvas').boundingBox())!.width
    await ask(board, 'Word Seed')
    await typeAnswer(ada, 'Frog')
    await bubbleOf(board, 'Frog').waitFor()
    const width = await canvasWidth()
    await stop(board, ada)
    // Pressed directly instead of through ask, which would first go to Card 1. The second poll
    // must start from where the first one left the board.
    await press(panelOf(board), 'Poll')
    await press(panelOf(board), 'Word Seed')
    await typeAnswer(ada, 'Newt')
    await bubbleOf(board, 'Newt').waitFor()
    // Allows a tenth of difference: if the first canvas was 1000 wide, the second must be wider
    // than 900.
    await expect.poll(canvasWidth).toBeGreaterThan(0.9 * width)

    // It is left running, and come back to.
    await press(board, 'Menu')
    await board.getByText('Exit', { exact: true }).click()
    await press(board, 'Leave it running')
    await board.getByRole('button', { name: 'Connected class' }).click()
    await press(board, 'Back to the poll')
    await bubbleOf(board, 'Newt').waitFor()
  },
)

story('a teacher arranges bubbles by touch on a large board, and asks on from one', async ({ openClass, tolerate }) => {
  // Covers the one refusal that this story itself gives to a poll request further down.
  tolerate(/400/)
  const { board, phones, lessonId } = await openClass(['Ada'], { screen: 'board', touch: true })
  const [ada] = phones
  await ask(board, 'Word Seed')
  for (const word of ['Frog', 'Newt', 'Duck', 'frog', 'Reed']) {
    await typeAnswer(ada, word)
    // The field empties after each word, ready for the next, as one phone may send several words
    // in this kind of poll.
    expect(await answerField(ada).inputValue()).toBe('')
  }
  await takePicture(ada, 'polls/phone word seed')
  await expect.poll(() => readBubbles(board)).toEqual(['Frog 2', 'Newt', 'Duck', 'Reed'])
  const [frog, newt, duck, reed] = ['Frog', 'Newt', 'Duck', 'Reed'].map((word) => bubbleOf(board, word)) as Locator[]
  const menu = board.locator('.bubble-menu')
  const lines = board.locator('.bubble-connection')

  await fingerDrag(board, frog!, { x: 1700, y: 450 })
  // Dividing by 5 before rounding allows for small shifts: 1700 / 5 is 340, and anything from
  // 1697.5 to just under 1702.5 gives the same.
  await expect.poll(async () => Math.round((await pointOf(frog!)).x / 5)).toBe(340)
  await tap(board, newt!)
  await tap(board, menu.getByRole('button', { name: 'Colour and poll' }))
  await tap(board, menu.getByRole('button', { name: 'Green' }))
  await takePicture(board, 'polls/menu')
  // Four drags make three lines, because Newt to Frog repeats the first pair in the other
  // direction.
  for (const [from, to] of [
    [frog, newt],
    [newt, frog],
    [frog, duck],
    [frog, reed],
  ])
    await fingerDrag(board, from!.locator('.bubble-pin'), to!)
  await expect.poll(() => lines.count()).toBe(3)
  // Deleting a bubble takes its connection along: without Duck, two of the three lines remain.
  await tap(board, duck!)
  await tap(board, menu.getByRole('button', { name: 'Delete' }))
  await expect.poll(() => lines.count()).toBe(2)

  await board.mouse.dblclick(1600, 200)
  await board.keyboard.type('Amphibians')
  await fingerDrag(board, reed!, { x: 1250, y: 820 })
  // A line has no button of its own to look for, so it is tapped halfway between its bubbles. With
  // Frog near 1700, 450 and Reed near 1250, 820 that is about 1475, 635.
  const [start, end] = [await pointOf(frog!), await pointOf(reed!)]
  await tap(board, { x: (start.x + end.x) / 2, y: (start.y + end.y) / 2 })
  await tap(board, board.getByRole('button', { name: 'Delete connection' }))

  await board.mouse.dblclick(1600, 700)
  await press(board, 'Draw')
  await fingerDrag(board, { x: 800, y: 300 }, { x: 1100, y: 500 })
  await takePicture(board, 'polls/drawing a note')
  await press(board, 'Done')
  await board.locator('.teacher-bubble .ov-card-thumbnail').waitFor()
  await board.getByRole('dialog').waitFor({ state: 'detached' })
  await takePicture(board, 'polls/arranged')
  // One string for each bubble and line: text, place, border colour and line ends. Attributes that
  // an element lacks are joined as empty text, so both sorts fit in one list that can be compared
  // before and after the reload.
  const read = () =>
    board.locator('.bubble, .bubble-connection line').evaluateAll((all) =>
      all.map((one) => {
        const { left, top, borderColor } = getComputedStyle(one)
        return [one.textContent, left, top, borderColor, one.getAttribute('x1'), one.getAttribute('x2')].join()
      }),
    )
  const arranged = await read()
  expect(arranged).toHaveLength(8)
  // The arrangement must have reached the stored lesson before the page reloads, or the comparison
  // below could meet an older state.
  await expect.poll(async () => (await storedCards(board, lessonId)).at(-1)?.components.length).toBe(8)
  await board.reload()
  await expect.poll(read, SLOW).toEqual(arranged)

  await tap(board, bubbleOf(board, 'Amphibians'))
  await tap(board, menu.getByRole('button', { name: 'Colour and poll' }))
  await tap(board, menu.getByRole('button', { name: 'Poll from here' }))
  // Only the first request is answered here, with a refusal; the second goes through to the
  // school. The menu has to stay open with its message, since the same button is tapped again.
  await board.route(
    '**/startPollQuestion',
    (route) => route.fulfill({ json: { errorMsgKeys: ['presenter.error.invalidPoll'] }, status: 400 }),
    { times: 1 },
  )
  await tap(board, menu.getByRole('button', { name: 'Yes / No' }))
  await menu.getByText('This kind of poll can’t be started.').waitFor()
  await takePicture(board, 'polls/poll from here')
  await tap(board, menu.getByRole('button', { name: 'Yes / No' }))
  await ada.getByText('Amphibians').waitFor()
  await chooseOption(ada, 'Yes')
  await expect.poll(() => readBars(board)).toEqual([1, 0, 0])
  // The board may still be moving to the new poll, so each check repeats until the question and
  // the bubble it came from are wholly within the card.
  for (const shown of [board.locator('.polling-asked').getByText('Amphibians'), board.locator('.overview-bubble')])
    await expect.poll(() => isInSight(shown)).toBe(true)
  await takePicture(board, 'polls/asked from here')
  await press(board.locator('.polling-card'), 'Help')
  await takePicture(board, 'polls/help')
})

story(
  'when the teacher stops a poll, what was submitted counts, also without a network, and a drawing in progress',
  async ({ school, openClass, tolerate }) => {
    tolerate(/ERR_|WebSocket|Failed to (load|fetch)/)
    const { board, phones } = await openClass(['Ada', 'Bo'])
    const [ada, bo] = phones
    await ask(board, 'Text')
    await typeAnswer(ada, 'A frog')
    // Typed but never submitted. The database check at the end shows that stopping the poll
    // doesn't turn it into an answer.
    await answerField(bo).fill('Mr Smith is st')
    await stop(board, bo)

    await ask(board, 'Text')
    // Bo needs the question on his phone before the network goes, or there would be no field to
    // answer in.
    await answerField(bo).waitFor()
    await bo.context().setOffline(true)
    await answerField(bo).fill('A newt')
    await answerField(bo).press('Enter')
    await bo.getByText('Sending your answer…').waitFor()
    // Ada is the witness this time, because Bo's phone is offline and can't learn of the stop.
    await stop(board, ada)
    expect(await readBubbles(board)).toEqual([])
    await bo.context().setOffline(false)
    await submitted(bo).waitFor(SLOW)
    // The answer was submitted while the poll ran and arrives after it was stopped. It still
    // counts.
    await expect.poll(() => readBubbles(board)).toEqual(['A newt'])

    await ask(board, 'Creative')
    await ada.getByRole('button', { name: 'Pen', pressed: true }).waitFor()
    const { x, y } = await pointOf(ada.locator('.ov-card-stage .ov-card-sheet'))
    await fingerDrag(ada, { x: x - 100, y: y + 60 }, { x: x + 100, y: y + 40 })
    // Ada has drawn but not submitted. Unlike the half-typed text above, her drawing is handed in
    // by the stop, and her phone says so.
    await stop(board, bo)
    await board.locator('.bubble.card-bubble').nth(1).waitFor()
    await submitted(ada).waitFor()
    const answers = school.db.all<{ answer: string }>(
      "SELECT answer ->> 'answer' AS answer FROM poll_response ORDER BY rowid",
    )
    // Only the newest three rows matter. The drawing has no text under "answer" and reads as null;
    // Bo's unfinished sentence would have stood between the other two.
    expect(answers.slice(-3).map(({ answer }) => answer)).toEqual(['A frog', 'A newt', null])
  },
)

story(
  'no answer is lost or counted twice across a lost network, a restart and a reload',
  async ({ school, openClass, tolerate }) => {
    tolerate(/ERR_|WebSocket|Failed to (load|fetch)/)
    const { board, phones, attend } = await openClass(['Ada'])
    const [ada] = phones
    await ask(board, 'Word Seed')
    await typeAnswer(ada, 'Frog')
    await ada.context().setOffline(true)
    await school.stop()
    await answerField(ada).fill('Newt')
    await answerField(ada).press('Enter')
    await ada.getByText('Sending your answer…').waitFor()
    await takePicture(ada, 'polls/phone offline')
    await school.start()
    // The school is back but the phone is still offline, so it must not claim that the answer was
    // submitted.
    expect(await submitted(ada).count()).toBe(0)
    // Begins the next word while "Newt" is still waiting. Its delivery must not clear the field,
    // and the unfinished word must also survive the reload.
    await answerField(ada).fill('Half ty')
    await ada.context().setOffline(false)
    await expect.poll(() => readBubbles(board), SLOW).toEqual(['Frog', 'Newt'])
    await ada.locator('.ov-chip', { hasText: 'Newt' }).locator('.p-icon-check-circle').waitFor()
    expect(await answerField(ada).inputValue()).toBe('Half ty')
    await ada.reload()
    await expect.poll(() => ada.locator('.ov-chip').allInnerTexts()).toEqual(['Frog', 'Newt'])
    expect(await answerField(ada).inputValue()).toBe('Half ty')

    // A second learner with the same word raises the count to 2. Had the resent "Newt" been
    // counted twice, this would read 3.
    await typeAnswer(await attend('Late'), 'newt')
    await board.reload()
    await expect.poll(() => readBubbles(board), SLOW).toEqual(['Frog', 'Newt 2'])
    await panelOf(board).getByRole('button', { name: 'Stop' }).waitFor()
    await school.stop()
    await answerField(ada).fill('Toad')
    await answerField(ada).press('Enter')
    // Both Ada's word and the stop are now waiting for the school. Whichever gets through first,
    // the word was submitted before the stop and has to appear.
    await press(panelOf(board), 'Stop')
    await board.getByText('No connection to the school. Trying again…').waitFor()
    await school.start()
    await ada.getByText('You’re in').waitFor(SLOW)
    await expect.poll(() => readBubbles(board), SLOW).toEqual(['Frog', 'Newt 2', 'Toad'])
  },
)
