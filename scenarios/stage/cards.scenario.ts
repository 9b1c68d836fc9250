/*
 * Drives the lesson stage in browser pages: a scenario stores or looks up a lesson, opens it as
 * one or two teachers, and holds what the pages show against what the school has stored. Stored
 * state is mostly polled, because saving and passing changes on to another page end some time
 * after the input. Several checks mean something only because an earlier wait proved that the
 * thing in question had happened, so their order matters.
 */
import type { Locator, Page } from 'playwright-core'
import type { Component, NewComponent } from '#lesson/model/Component.ts'
import { ATTACK, drawPicture, everyComponent } from '../support/everyComponent.ts'
import { storeActivity } from '../support/games.ts'
import { expect, scenario, takePicture } from '../support/harness.ts'
import {
  cardOn,
  componentOn,
  mouseDrag,
  onCard,
  openRoute,
  openStage,
  openToColleagues,
  storedCards,
  storedComponents,
  storeLesson,
} from '../support/stagePage.ts'
import { pointOf } from '../support/touch.ts'

const textBox = (id: string, content = ''): NewComponent => ({
  id,
  type: 'text',
  blob: { content },
  styles: { left: 100, top: 100, width: 300, height: 40 },
})

const tool = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

/**
 * Waits for the focus, as keys sent earlier would miss the text. Control+End then puts the caret
 * behind what is already there, wherever the double click left it.
 */
async function openForTyping(page: Page, id: string): Promise<void> {
  const { x, y } = await pointOf(componentOn(page, id))
  await page.mouse.dblclick(x, y)
  await page.locator('.ov-card-text:focus').waitFor()
  await page.keyboard.press('Control+End')
}

scenario('text that is typed just before leaving is stored, and its box has grown with it', async ({ visit }) => {
  const page = await visit({ as: 'teacher' })
  const lesson = await storeLesson(page, [textBox('note')], [])
  const stored = async () => (await storedComponents(page, lesson))[0]!
  await openStage(page, lesson)

  await openForTyping(page, 'note')
  await page.keyboard.type('Three quarters of a pizza are left')
  const lines = () => componentOn(page, 'note').boundingBox()
  await expect.poll(async () => (await lines())!.height).toBeGreaterThan(70)
  const linesWhileTyping = await lines()
  await tool(page, 'Card 2').click()
  await expect.poll(async () => (await stored()).blob.content).toContain('pizza are left')
  await expect.poll(async () => (await stored()).styles.height).toBeGreaterThan(70)

  await tool(page, 'Card 1').click()
  await expect.poll(lines).toEqual(linesWhileTyping)
  await openForTyping(page, 'note')
  await page.keyboard.type(' over')
  await page.evaluate(() => location.assign('#!/'))
  await expect.poll(async () => (await stored()).blob.content).toContain('left over')

  await openStage(page, lesson)
  // Opens the text near its beginning and skips Control+End, so the caret has to stay where the
  // click was: "Only Three" comes out only if no word got selected and replaced.
  await componentOn(page, 'note').dblclick({ position: { x: 9, y: 20 } })
  await page.locator('.ov-card-text:focus').waitFor()
  await page.keyboard.type('Only ')
  // Tab mustn't take the focus out of the text. The keys after it, and " today" further down, are
  // typed without opening the box again.
  await page.keyboard.press('Tab')
  await page.keyboard.type('?')
  await page.keyboard.press('Backspace')
  await expect.poll(async () => (await stored()).blob.content).toContain('Only Three')

  await page.keyboard.press('Control+End')
  await page.keyboard.type(' today')
  page.on('dialog', (dialog) => dialog.accept())
  await page.reload()
  await expect.poll(async () => (await stored()).blob.content).toContain('over today')
})

scenario(
  'a teacher who types and draws loses nothing to what a colleague does meanwhile',
  async ({ visit, school }) => {
    const [a, b] = await Promise.all([visit({ as: 'teacher' }), visit({ as: 'teacher2' })])
    const styles = { left: 450, top: 300, width: 200, height: 150, fill: '#dadada' }
    // The `top` given here replaces the 300 in the spread. The shapes begin at 450 across, clear
    // of the text box, which ends at 400, and of all strokes.
    const beneath = (id: string, top: number) => ({
      id,
      type: 'shape',
      blob: { url: 'rect' },
      styles: { ...styles, top },
    })
    const lesson = await storeLesson(a, [beneath('first', 100), beneath('second', 300), textBox('shared')])
    openToColleagues(school, lesson)
    await Promise.all([openStage(a, lesson), openStage(b, lesson)])

    // Makes one addition and one removal in the colleague's page. It returns only when the shape
    // has gone from the first teacher's page too, so a foreign change has surely arrived there in
    // the middle of what that teacher was doing.
    async function colleagueDrawsAndRemoves(id: string, y: number): Promise<void> {
      await tool(b, 'Pen').click()
      await mouseDrag(b, await onCard(b, 50, y), await onCard(b, 300, y))
      await tool(b, 'Select').click()
      const { x, y: down } = await pointOf(componentOn(b, id))
      await b.mouse.click(x, down)
      await b.keyboard.press('Delete')
      await componentOn(a, id).waitFor({ state: 'detached' })
    }

    await openForTyping(a, 'shared')
    await a.keyboard.type('One half')
    await colleagueDrawsAndRemoves('first', 520)
    await a.keyboard.type(' and another')

    await tool(a, 'Pen').click()
    const [start, middle, end] = await Promise.all([50, 200, 350].map((x) => onCard(a, x, 400)))
    await a.mouse.move(start!.x, start!.y)
    await a.mouse.down()
    await a.mouse.move(middle!.x, middle!.y, { steps: 5 })
    // The button is still down here: the stroke has come to 200 on its way from 50 to 350 when the
    // colleague's changes arrive.
    await colleagueDrawsAndRemoves('second', 560)
    await a.mouse.move(end!.x, end!.y, { steps: 5 })
    await a.mouse.up()

    const types = async () => (await storedComponents(a, lesson)).map(({ type }) => type).sort()
    await expect.poll(types).toEqual(['scribble', 'scribble', 'scribble', 'text'])
    const widths = (await storedComponents(a, lesson))
      .filter(({ type }) => type === 'scribble')
      .map(({ styles }) => styles.width)
    // Only the interrupted stroke can be this wide: it runs from 50 to 350, which is 300, while
    // the colleague's run from 50 to 300, which is 250. Had it been cut at the interruption, it
    // would measure about 150.
    expect(Math.max(...widths.map(Number))).toBeGreaterThan(295)
    await expect.poll(() => componentOn(b, 'shared').innerText()).toBe('One half and another')
  },
)

scenario(
  'a card with every kind of component shows alike everywhere, and runs nothing of ours',
  async ({ visit, school, tolerate }) => {
    tolerate(/polyline requires|Card -> draw|sandbox|CORS|ERR_FAILED/)
    const page = await visit({ as: 'teacher' })
    const heard: string[] = []
    await page.exposeFunction('hear', (text: string) => heard.push(text))
    // An init script runs in each frame, so the condition keeps the listener to the top window. It
    // applies to documents loaded from now on and therefore comes before the stage is opened.
    await page.addInitScript(`if (top === self) addEventListener('message', ({ data }) => hear(String(data)))`)
    const game = await storeActivity(page, 'FLASH_CARD', [['cat', 'le chat']])
    const lesson = await storeLesson(page, await everyComponent(school, game), { type: 'POLL' })
    const [card] = await storedCards(page, lesson)

    /** In card pixels. */
    async function boxesOn(sheet: Locator): Promise<number[]> {
      await sheet.locator('[data-component-id=words] .katex').waitFor({ state: 'attached' })
      await sheet.locator('[data-component-id=game]').getByText('Flash cards').first().waitFor({ state: 'attached' })
      await sheet.locator('.ov-instrument__body').waitFor()
      await page.evaluate(() => document.fonts.ready)
      for (const id of ['missing', 'broken'])
        await sheet.locator(`[data-component-id=${id}] .p-icon-no-image-icon`).waitFor()
      return sheet.evaluate((element) => {
        const whole = element.getBoundingClientRect()
        return [...element.querySelectorAll('.ov-component, .ov-card-text strong, .ov-instrument__body')].flatMap(
          (part) => {
            const { x, y, width, height } = part.getBoundingClientRect()
            // Taking off the card's corner and scaling to a width of 800 makes cards of different
            // sizes comparable: on a card 390 wide, a part 39 from the left edge gives 39 * 800 /
            // 390 = 80.
            return [x - whole.x, y - whole.y, width, height].map((length) => (length * 800) / whole.width)
          },
        )
      })
    }

    await openStage(page, lesson)
    // A precision of -0.5 allows a difference below 10^0.5 / 2, about 1.6 card pixels. The
    // matchers are made once, from the builder, and serve for the thumbnail, the presentation and
    // the phone.
    const alike = (await boxesOn(cardOn(page))).map((length) => expect.closeTo(length, -0.5))
    // Four numbers for each of 42 parts. Without the count, a part that is missing everywhere
    // would go unnoticed.
    expect(alike).toHaveLength(4 * 42)
    await takePicture(page, 'stage/every component in the builder')
    const thumbnail = page
      .locator('.ov-card-thumbnail .ov-card-sheet')
      .filter({ has: page.locator('[data-component-id=words]') })
    expect(await boxesOn(thumbnail)).toEqual(alike)
    expect(await thumbnail.locator('iframe, video, audio, [contenteditable=true]').count()).toBe(0)
    await tool(page, 'Poll card').click()
    await page.getByRole('heading', { name: 'Poll Results' }).waitFor()

    await openStage(page, lesson, 'present')
    expect(await boxesOn(cardOn(page))).toEqual(alike)
    // A hand that slips beside a game's buttons doesn't carry the game off.
    await mouseDrag(page, await onCard(page, 645, 495), await onCard(page, 560, 420))
    expect(await boxesOn(cardOn(page))).toEqual(alike)
    await componentOn(page, 'uploaded').frameLocator('iframe').getByText('Uploaded page').waitFor()
    // Has to come before the checks that find nothing: this message shows that a script has run,
    // so they can't pass merely by being too early. It doesn't begin with "session", so the filter
    // leaves it out.
    await expect.poll(() => heard).toContain('no session')
    await takePicture(page, 'stage/every component presented')
    expect(await page.evaluate(() => Reflect.get(window, 'reached'))).toBeUndefined()
    expect(heard.filter((text) => text.startsWith('session'))).toEqual([])
    await page.locator('.polling-thumbnail-card').waitFor()
    await tool(page, 'Card 2').click()
    await page.locator('.ov-card-stage .polling-card').waitFor()

    await page.setViewportSize({ width: 390, height: 844 })
    await openRoute(page, `card-view/${card!.id}`)
    expect(await boxesOn(cardOn(page))).toEqual(alike)
    expect((await cardOn(page).boundingBox())!.width).toBe(390)
    await takePicture(page, 'stage/every component on a phone')

    // The same script does get through where nothing holds it.
    await page.evaluate(ATTACK)
    await expect.poll(() => heard.some((text) => text.startsWith('session'))).toBe(true)
  },
)

scenario(
  'a dropped picture shows at once, and the lesson gets its address when the upload is done',
  async ({ visit, school }) => {
    const page = await visit({ as: 'teacher' })
    const lesson = await storeLesson(page, [])
    await openStage(page, lesson)
    // Gets its real value in the next statement, as a promise runs its executor at once. The
    // upload then hangs until `letThrough` is called, which leaves time to look at the lesson in
    // between.
    let letThrough = () => {}
    const uploadMayEnd = new Promise<void>((resolve) => (letThrough = resolve))
    await page.route('**/resource/upload/imageURI', (route) => uploadMayEnd.then(() => route.continue()))

    const dataTransfer = await page.evaluateHandle(
      (bytes) => {
        const transfer = new DataTransfer()
        transfer.items.add(new File([new Uint8Array(bytes)], 'hills.png', { type: 'image/png' }))
        return transfer
      },
      [...(await drawPicture(1600, 600))],
    )
    await cardOn(page).dispatchEvent('drop', { dataTransfer })

    const picture = cardOn(page).locator('.ov-picture img')
    const stored = async () =>
      (await storedComponents(page, lesson)).map(({ blob, styles }) => [blob.url, styles.width, styles.height])
    await picture.waitFor()
    // The picture of 1600 by 600 is halved to 800 by 300, as wide as the card. The address reads
    // "temp" as long as the upload is held back.
    await expect.poll(stored).toEqual([['temp', 800, 300]])
    letThrough()
    await expect
      .poll(stored)
      .toEqual([[expect.stringMatching(/^\/fundara\/resource\/downloadResourceFile\?resourceId=\w+$/), 800, 300]])

    // One Undo has to remove the whole picture, so the change from "temp" to the real address
    // mustn't count as a step of its own.
    await tool(page, 'Undo').click()
    await expect.poll(stored).toEqual([])
    await tool(page, 'Redo').click()
    openToColleagues(school, lesson)
    const colleague = await visit({ as: 'teacher2' })
    await openStage(colleague, lesson)
    const shown = cardOn(colleague).locator('.ov-picture img')
    // The natural width is 0 until the file has loaded, and then that of the file, whatever size
    // it is shown at. So 1600 proves that the colleague got the picture itself.
    await expect.poll(() => shown.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(1600)
  },
)

scenario(
  'the demo lesson is presented with its actions, and its thumbnails send nothing',
  async ({ visit, school }) => {
    const page = await visit({ as: 'teacher' })
    const { id: lesson } = school.db.one<{ id: string }>(
      "SELECT object_id AS id FROM drive_entry WHERE name = 'Fractions' AND object_type = 'LESSON'",
    )!
    // The buttons number the cards without segments, so these have to go before an index can
    // become a button's name.
    const cards = (await storedCards(page, lesson)).filter(({ type }) => type !== 'SEGMENT')
    const sent: string[] = []
    page.on('websocket', (socket) => socket.on('framesent', ({ payload }) => sent.push(String(payload))))

    // Goes to the first card with a component that fits: an index of 2 presses Card 3. The wait
    // looks inside the stage, as thumbnails show cards too.
    async function goTo(has: (component: Component) => unknown): Promise<[Component, Component[]]> {
      const index = cards.findIndex(({ components }) => components.some(has))
      await tool(page, `Card ${index + 1}`).click()
      await page.locator(`.ov-card-stage [data-card-id="${cards[index]!.id}"]`).waitFor()
      return [cards[index]!.components.find(has)!, cards[index]!.components]
    }

    await openStage(page, lesson, 'present')
    await takePicture(page, 'stage/demo lesson presented')
    // Proves that frames are being heard at all, without which the empty list of edits would say
    // nothing.
    await expect.poll(() => sent.some((frame) => frame.includes('lesson.'))).toBe(true)
    const edits = () => sent.filter((frame) => /component\w*(Update|Create|Sort)|cardComponents/.test(frame))
    expect(edits()).toEqual([])

    const [answer, onItsCard] = await goTo(({ blob }) => blob.actions?.builder?.showAndHide?.hideComponentModels)
    const button = onItsCard.find(({ blob }) => blob.content?.includes('Show the answer'))!
    await componentOn(page, answer.id).waitFor({ state: 'detached' })
    for (const [pressed, state] of [
      [button, 'visible'],
      [answer, 'detached'],
    ] as const) {
      const { x, y } = await pointOf(componentOn(page, pressed.id))
      await page.mouse.click(x, y)
      await componentOn(page, answer.id).waitFor({ state })
    }

    await expect.poll(edits).not.toEqual([])

    const [piece, others] = await goTo(({ blob }) => blob.actions?.trigger?.target)
    const goal = others.find(({ blob }) => blob.targetId === piece.blob.actions?.trigger?.target)!
    const placeOf = (component: Component) => pointOf(componentOn(page, component.id))
    const [home, goalPlace] = [await placeOf(piece), await placeOf(goal)]
    await mouseDrag(page, goalPlace, { x: goalPlace.x - 60, y: goalPlace.y - 60 })
    await page.mouse.move(home.x, home.y)
    await page.mouse.down()
    const corner = await onCard(page, 30, 30)
    await page.mouse.move(corner.x, corner.y, { steps: 5 })
    // Without this, a piece that never moved would also pass for one that went back.
    await expect.poll(() => placeOf(piece)).not.toEqual(home)
    await page.mouse.up()
    await expect.poll(() => placeOf(piece)).toEqual(home)
    expect(await placeOf(goal)).toEqual(goalPlace)
    await mouseDrag(page, home, goalPlace)
    await expect.poll(async () => Math.abs((await placeOf(piece)).x - goalPlace.x)).toBeLessThan(10)
  },
)

scenario('a text keeps its lines when it is opened for typing', async ({ visit }) => {
  const page = await visit({ as: 'teacher' })
  const item = '<li><span style="font-size: 40px;">Equal parts of one <em>whole</em></span></li>'
  const content = `<p>Two quarters of a cake are as much as one <em>half</em></p><p></p><ul>${item}</ul>`
  await openStage(page, await storeLesson(page, [textBox('list', content)]))
  await componentOn(page, 'list').getByText('whole').waitFor()
  await page.evaluate(() => document.fonts.ready)
  // The second word stands below the empty paragraph, so a line above it that changes its height
  // shows as a shift.
  const places = () =>
    Promise.all(
      ['half', 'whole'].map((word) => componentOn(page, 'list').getByText(word, { exact: true }).boundingBox()),
    )
  // A precision of 0 allows less than half a pixel. Width and height are left out of the
  // comparison.
  const still = (await places()).map((box) => ({ x: expect.closeTo(box!.x, 0), y: expect.closeTo(box!.y, 0) }))
  await openForTyping(page, 'list')
  expect(await places()).toMatchObject(still)
})
