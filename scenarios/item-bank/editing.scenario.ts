/*
 * Plays teachers at work on a question bank in a real page, and compares what they see with what
 * the school's database holds. The first scenario edits by mouse and by finger, saves, reads the
 * stored question back, and then tries the same gestures on a protected one. The second cuts every
 * socket opened after its routes are set, to see that a page catches up once it is connected
 * again. The third leaves a bank while an option is empty, and expects the way out to be held up
 * until the words are complete.
 */
import { listBankQuestions } from '#tenant-server/src/resources/itemBanks/records.ts'
import { demoBankIds } from '#tenant-server/src/resources/itemBanks/testBanks.ts'
import { bankOf } from '../support/bankPage.ts'
import { button } from '../support/builderPage.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'
import { mouseDrag } from '../support/stagePage.ts'
import { fingerDrag, pointOf } from '../support/touch.ts'

scenario(
  'a teacher drags markers, attaches a standard, and only reads a protected question',
  async ({ visit, school }) => {
    const { own } = demoBankIds(school.db)
    // Reads the bank afresh on every call, so a call after saving sees the saved state. It takes
    // the first question whose instructions contain the words; they must match one, as the result
    // is used unchecked.
    const stored = (words: string) =>
      listBankQuestions(school.db, own).find(({ instructions }) => instructions?.includes(words))!
    // The protection is set before the page is opened, so the bank is already loaded with it.
    school.db.run('UPDATE question SET protected = 1 WHERE id = ?', stored('Choose the name of each part').id)
    const page = await visit({ as: 'teacher', route: `edit-bank/${own}`, touch: true })
    const bank = bankOf(page)
    const picture = bank.stage.locator('.ov-label-image img')
    const marker = (number: number) => button(bank.stage, `Marker ${number}`)
    // Turns fractions of the picture into a point on the screen: 0.2 across a picture 500 wide
    // that starts at x 100 gives x 200. The box is measured last, because loading the picture and
    // scrolling to it both change where it lies. A point is therefore only good until the next
    // scroll or change of size.
    async function onPicture(across: number, down: number) {
      await bank.stage.locator('.question-text .ProseMirror').waitFor()
      await picture.evaluate((image: HTMLImageElement) =>
        image.decode().then(() => image.scrollIntoView({ block: 'center' })),
      )
      const { x, y, width, height } = (await picture.boundingBox())!
      return { x: x + across * width, y: y + down * height }
    }

    await bank.choose('Drag the labels')
    const goal = await onPicture(0.2, 0.7)
    await mouseDrag(page, await pointOf(marker(1)), goal)
    await bank.untilStatus('Unsaved changes')
    await takePicture(page, 'bank markers')
    await page.setViewportSize({ width: 390, height: 844 })
    // The smaller window has laid the page out anew, so the goal is measured again and not derived
    // from the earlier one.
    await fingerDrag(page, marker(2), await onPicture(0.8, 0.3))
    await takePicture(page, 'bank markers phone')

    await button(bank.stage, 'Add standards').click()
    await page.getByRole('textbox', { name: 'Words or code' }).fill('fractions')
    await page.keyboard.press('Enter')
    await page.locator('label').filter({ hasText: 'MATH.5.1' }).click()
    await takePicture(page, 'bank standards phone')
    await button(page.getByRole('dialog'), 'Select').click()
    await button(bank.stage, 'Remove MATH.5.1').waitFor()
    await bank.save()
    const { activities, learningStandardItems } = stored('Drag the labels')
    // The goals come back as shares of the picture: 0.2 and 0.7 are stored as 20% and 70%. The
    // second marker was dragged on the narrow screen and still gets 80% and 30%, so the window's
    // size doesn't enter into it.
    expect(activities?.slice(0, 2).map(({ metadata }) => metadata?.styles)).toEqual([
      { left: '20%', top: '70%' },
      { left: '80%', top: '30%' },
    ])
    expect(learningStandardItems).toMatchObject([{ code: 'MATH.5.1' }])

    await page.setViewportSize({ width: 1280, height: 800 })
    await bank.choose('Choose the name of each part')
    await bank.stage.getByText("This question is protected and can't be changed.").waitFor()
    const elsewhere = await onPicture(0.1, 0.1)
    await mouseDrag(page, await pointOf(marker(1)), elsewhere)
    // Markers are left out since they may stay enabled here; anything else in the content that
    // could be typed in or pressed would be counted.
    const writable = '[contenteditable=true], input:read-write, button:enabled:not(.ov-label-marker)'
    expect(await bank.stage.locator('.acc-content').locator(writable).count()).toBe(0)
    expect(await button(bank.stage, 'Save').isDisabled()).toBe(true)
    await takePicture(page, 'bank protected')
    expect(await findBarriers(page)).toEqual([])
  },
)

scenario(
  'a teacher who was cut off sees what a colleague has changed meanwhile',
  async ({ visit, school, tolerate }) => {
    // The page may be telling something just as its line is cut.
    tolerate(/WebSocket is already in CLOSING or CLOSED state|ERR_FAILED/)
    const route = `edit-bank/${demoBankIds(school.db).shared}`
    const page = await visit({ as: 'teacher' })
    let isCutOff = false
    const lines: { close(): Promise<void> }[] = []
    // Keeps both ends of a socket, the page's and the server's, so that both can be closed later.
    // While the line is cut, a new attempt is closed at once and never reaches the server.
    await page.routeWebSocket(/./, (line) => (isCutOff ? line.close() : void lines.push(line, line.connectToServer())))
    // Where no socket opens, the page would go on by requests.
    await page.route(/\/eventbus\//, (request) => (isCutOff ? request.abort() : request.fallback()))
    await page.goto(new URL(`/orvanta/#!/${route}`, page.url()).href)
    // Going to an address that differs only after the # doesn't load the document again. The
    // reload does, and so its sockets are opened through the routes set above.
    await page.reload()
    const [first, second] = [bankOf(page), bankOf(await visit({ as: 'teacher2', route }))]
    const lock = second.row('hexagon').getByRole('img', { name: 'Maya Lindqvist is editing this.' })
    await first.choose('hexagon')
    await lock.waitFor()

    // Set before the sockets are closed; the other way round, a quick new attempt could still get
    // through.
    isCutOff = true
    await Promise.all(lines.map((line) => line.close()))
    // The lock leaving the colleague's page shows that the cut was noticed there. Only then is the
    // question free to be changed.
    await lock.waitFor({ state: 'detached' })
    await second.choose('hexagon')
    await second.write('Option A', 'four')
    await second.choose('two right angles')

    isCutOff = false
    // The lock's return shows that the first page is connected again, still with its question
    // chosen. After that it must show the colleague's "four" without a reload.
    await lock.waitFor()
    await first.text('Option A').filter({ hasText: 'four' }).waitFor()
  },
)

scenario('a question that can’t be saved yet isn’t lost by going back', async ({ visit, school }) => {
  const page = await visit({ as: 'teacher', route: 'drive' })
  await page.getByPlaceholder('Search in My Drive').waitFor()
  const { own } = demoBankIds(school.db)
  const address = new URL(`#!/edit-bank/${own}`, page.url()).href
  await page.goto(address)
  const bank = bankOf(page)
  await bank.choose('smallest')
  await bank.text('Option B').press('Enter')
  // Enter in one option leads to the next. Waiting for the focus keeps a late move from disturbing
  // the writing that follows.
  await bank.text('Option C').and(page.locator(':focus')).waitFor()
  await bank.write('Option C', '')
  await page.goBack()
  // Cancel keeps the teacher in the bank, so the address is unchanged below and the option can be
  // filled in. The second way back then meets no question.
  await button(page.getByRole('alertdialog', { name: 'Save Changes' }), 'Cancel').press('Enter')
  await bank.write('Option C', 'a grain of sand')
  expect(page.url()).toBe(address)
  await page.goBack()
  await page.getByPlaceholder('Search in My Drive').waitFor()
  expect(JSON.stringify(listBankQuestions(school.db, own))).toContain('a grain of sand')
})
