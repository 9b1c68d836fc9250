/*
 * Tries the tools around a presented card: a teacher's at the board, a student's on a phone, and
 * the camera on a tablet. The `board` fixture presents a lesson to the class, and `attend` depends
 * on it, so a story that asks only for a student's page has a board as well. Students join first
 * and are sent the card afterwards. Within a story the undo steps are counted, so an added action
 * shifts what a later Undo takes back.
 */
import type { Page } from 'playwright-core'
import { button, menuItem, text } from '../support/builderPage.ts'
import { expect, findBarriers, scenario, takePicture, type Visit } from '../support/harness.ts'
import { joinClass, pictureWidths } from '../support/learners.ts'
import { presentToClass, sendCard } from '../support/presenting.ts'
import { cardOn, onCard, storeLesson } from '../support/stagePage.ts'
import { fingerDrag, tap } from '../support/touch.ts'

scenario.override('needsFullBrowser', true)

const panelOn = (page: Page) => page.locator('.ov-lesson-tools-panel')

const story = scenario
  .extend('board', async ({ school, visit }) => {
    const board = await visit({ as: 'teacher' })
    await presentToClass(board, school, await storeLesson(board, [text(crypto.randomUUID(), 'Draw a triangle')]))
    return board
  })
  /** A guest, or a student who is signed in, with the board's card before them. */
  .extend('attend', ({ school, visit, board }) => async (screen: Visit['screen'], as?: Visit['as']) => {
    const page = await visit({ screen, as, touch: true })
    // A guest has to give a name; for a student who is signed in none is passed.
    await joinClass(page, school.url, 'MATH5', as ? undefined : 'Dana Haddad')
    await sendCard(board)
    // The card arrives some time after it is sent, and this button tells that the tools are there
    // to be used.
    await button(page, 'Selector').waitFor()
    return page
  })

async function expectPanelInWindow(page: Page): Promise<void> {
  const { x, y, width, height } = (await panelOn(page).boundingBox())!
  const window = page.viewportSize()!
  // The smallest of the distances to the left, top, right and bottom edges. It is negative as soon
  // as the panel sticks out on one side.
  expect(Math.min(x, y, window.width - x - width, window.height - y - height)).toBeGreaterThanOrEqual(0)
}

story('at the board a teacher covers the card, changes pens and colours shapes', async ({ board }) => {
  const click = async (...names: string[]) => {
    for (const name of names) await button(board, name).click()
  }
  const cover = cardOn(board).locator('.ov-revealer')
  await click('Add Tool')
  await takePicture(board, 'tools/the presenter’s toolbox')
  await menuItem(board, 'Revealer').click()
  await cover.locator('rect').waitFor()
  await click('Add Tool')
  await menuItem(board, 'Spotlight').click()
  // The question may come as a dialog with this title or as an alert dialog; either will do.
  await button(
    board.getByRole('dialog', { name: 'Replace Revealer?' }).or(board.getByRole('alertdialog')),
    'Yes',
  ).click()
  // A mask is never painted itself, so waiting for it to be visible would be in vain.
  await cover.locator('mask').waitFor({ state: 'attached' })
  expect(await cover.count()).toBe(1)
  // One step takes back the replacement as a whole, the other the first cover. Were the
  // replacement stored as two steps, a cover would be left.
  await click('Undo', 'Undo')
  await cover.waitFor({ state: 'detached' })

  await click('Pen: Options', 'Highlighter')
  expect(await findBarriers(board)).toEqual([])
  await takePicture(board, 'tools/the pen')
  await board.keyboard.press('Escape')
  await panelOn(board).waitFor({ state: 'detached' })
  // The panel is closed by now, so this presses the toolbar's own button, which has to carry the
  // name of the pen chosen last.
  await click('Eraser', 'Highlighter')
  await board.getByRole('button', { name: 'Highlighter', exact: true, pressed: true }).waitFor()

  await click('Add Shape')
  await takePicture(board, 'tools/the shapes')
  await click('Rect')
  // Rect has brought one shape, and the double click has to add two more without a new choice.
  await button(board, 'Add Shape').dblclick()
  const shapes = cardOn(board).locator('.ov-shape path[fill]')
  await expect.poll(() => shapes.count()).toBe(3)
  const fill = await shapes.last().getAttribute('fill')
  await click('Component Properties', '#ff0000')
  await takePicture(board, 'tools/the properties')
  expect(await shapes.last().getAttribute('fill')).not.toBe(fill)
  await click('Undo')
  await expect.poll(() => shapes.last().getAttribute('fill')).toBe(fill)
  // The fill must stay as it was while the border changes: #9900ff is 153, 0, 255 in decimal.
  await click('Component Properties', 'Border Color', '#9900ff')
  expect([await shapes.last().getAttribute('fill'), await shapes.last().getAttribute('stroke')]).toEqual([
    fill,
    'rgba(153,0,255,1)',
  ])
})

story('on a phone a student draws, writes, undoes and adds a photo', async ({ attend }) => {
  const phone = await attend('phone')
  const bar = phone.locator('.ov-lesson-tools-toolbar').first()
  // The content is no wider than the bar, so no tool is hidden behind a sideways scroll.
  expect(await bar.evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth)).toBe(0)
  // An untouched canvas has only zeros, so one other byte means ink.
  const hasInk = () =>
    cardOn(phone)
      .locator('canvas')
      .first()
      .evaluate((canvas: HTMLCanvasElement) =>
        canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height).data.some(Boolean),
      )

  await tap(phone, button(phone, 'Pen: Options'))
  await expectPanelInWindow(phone)
  await takePicture(phone, 'tools/the pen on a phone')
  await tap(phone, button(phone, '#ff0000'))
  await tap(phone, button(phone, 'Pen').first())
  await fingerDrag(phone, await onCard(phone, 200, 250), await onCard(phone, 600, 400))
  await expect.poll(hasInk).toBe(true)

  await tap(phone, button(phone, 'Text'))
  // Keys go to whatever has the focus, so typing before the new text box has it would lose
  // letters.
  await cardOn(phone).locator('[contenteditable=true]:focus').waitFor()
  await phone.keyboard.type('Mine')
  const boxOfText = async () => (await cardOn(phone).locator('.ov-text-box', { hasText: 'Mine' }).boundingBox())!
  const { x, y, width, height } = await boxOfText()
  // The finger takes hold of the letters themselves, 15 pixels in from the left at half height,
  // and not of the box's rim.
  const letters = { x: x + 15, y: y + height / 2 }
  await fingerDrag(phone, letters, { x: letters.x + 30, y: letters.y + 40 })
  await expect
    .poll(boxOfText)
    .toEqual({ x: expect.closeTo(x + 30, 0), y: expect.closeTo(y + 40, 0), width: expect.closeTo(width, 0), height })
  await tap(phone, button(phone, 'Menu'))
  const entries = ['Restore Card', 'Delete']
  await expect.poll(() => phone.getByRole('menuitem').allInnerTexts()).toEqual(entries)
  await expectPanelInWindow(phone)
  expect(await findBarriers(phone)).toEqual([])
  await takePicture(phone, 'tools/the menu on a phone')
  await phone.keyboard.press('Escape')
  // The two steps are the drag and the text with all its letters. The stroke was drawn earlier and
  // must survive both; `tap` sees to it that they don't become a double tap.
  await tap(phone, button(phone, 'Undo'))
  await tap(phone, button(phone, 'Undo'))
  await cardOn(phone).getByText('Mine').waitFor({ state: 'detached' })
  expect(await hasInk()).toBe(true)

  const page = { name: 'page.png', mimeType: 'image/png', buffer: await phone.screenshot() }
  // Listening starts before the tap, as the chooser could otherwise open unnoticed. The promise is
  // awaited only after it.
  const chooser = phone.waitForEvent('filechooser')
  await tap(phone, button(phone, 'Camera'))
  await (await chooser).setFiles(page)
  // The chosen picture shows the phone's own window, so it is recognised by that width.
  await expect.poll(() => pictureWidths(phone)).toEqual([phone.viewportSize()!.width])

  // Turns the page round without changing its language, to see that the panels still open within
  // the window.
  await phone.evaluate(() => document.documentElement.setAttribute('dir', 'rtl'))
  for (const opener of ['Add Shape', 'Eraser: Options']) {
    await tap(phone, button(phone, opener))
    await expectPanelInWindow(phone)
    await takePicture(phone, `tools/${opener} from right to left`)
    await phone.keyboard.press('Escape')
  }
})

for (const as of [undefined, 'student1'] as const)
  story(`a photo by ${as ?? 'a guest'} covers the card, and the camera is off afterwards`, async ({ attend }) => {
    const tablet = await attend('tablet', as)
    // Granted before the camera is opened, so that no question from the browser stands in the way.
    await tablet.context().grantPermissions(['camera'])
    await tap(tablet, button(tablet, 'Camera'))
    await button(tablet, 'Take a picture').waitFor()
    // A handle keeps hold of the stream itself in the browser, so it can still be asked once the
    // video has gone from the page.
    const camera = await tablet
      .locator('video')
      .evaluateHandle((video: HTMLVideoElement) => video.srcObject as MediaStream)

    const chooser = tablet.waitForEvent('filechooser')
    await tap(tablet, button(tablet, 'Upload a picture'))
    // Name and type say PNG but the bytes are plain text, so only an attempt to read the picture
    // can find out.
    await (await chooser).setFiles({ name: 'notes.png', mimeType: 'image/png', buffer: Buffer.from('Dear diary') })
    await tablet.getByRole('alert').getByText("This picture can't be opened.").waitFor()
    expect(await pictureWidths(tablet)).toEqual([])
    await takePicture(tablet, 'tools/the camera')

    await tap(tablet, button(tablet, 'Take a picture'))
    await expect.poll(() => pictureWidths(tablet)).toEqual([1280])
    const photo = cardOn(tablet).locator('img')
    // A signed-in student's photo is loaded from the server, while a guest's lives in the page as
    // a data address.
    expect(await photo.getAttribute('src')).toMatch(as ? /downloadResourceFile/ : /^data:image\/jpeg/)
    // Both boxes list x, y, width and height in the same order, so they can be compared number by
    // number, to within half a pixel.
    const whole = Object.values((await cardOn(tablet).boundingBox())!)
    await expect
      .poll(async () => Object.values((await photo.boundingBox())!))
      .toEqual(whole.map((length) => expect.closeTo(length, 0)))
    // A stream stops being active once all its tracks have ended, which is what switches the
    // camera off.
    expect(await camera.evaluate((stream) => stream.active)).toBe(false)
  })
