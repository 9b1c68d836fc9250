/*
 * Plays a teacher's work with lesson files from end to end: pictures, PDFs, activities, sounds and
 * films go into the lesson builder, and the lesson goes on to a file, the school or the
 * whiteboard. Each story starts the shell and steers its windows as pages, and what was kept is
 * read back from the saved file or the working copy. Pictures are told apart by width alone, so a
 * story gives each picture it makes a width of its own, and pictureWidths then shows which ones
 * arrived and in what order.
 */
import { mkdir, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { crc32, deflateSync } from 'node:zlib'
import type { Page } from 'playwright-core'
import sharp from 'sharp'
import { pack } from '#common/files/ArchiveService.ts'
import type { NewComponent } from '#lesson/model/Component.ts'
import { openComponent } from '#lesson/model/storedForm.ts'
import { button, carouselOn, menuItem, openCardMenu, thumbnail } from '../support/builderPage.ts'
import { openCapturePanel } from '../support/captureHarness.ts'
import { findBarriers, PASSWORD } from '../support/harness.ts'
import { launchBrowser } from '../support/launchBrowser.ts'
import { writeLessonFile } from '../support/lessonFiles.ts'
import { makePdf } from '../support/makePdf.ts'
import type { StorySchool } from '../support/StorySchool.ts'
import { expect, pressLast, takePicture } from '../support/shellHarness.ts'
import { cardOn, mouseDrag } from '../support/stagePage.ts'
import {
  drawStrokes,
  namesIn,
  pressOnWheel,
  readLessonFile,
  schoolScenario,
  signInFor,
  WHITEBOARD,
  workingCopies,
} from '../support/whiteboardHarness.ts'

const PATIENT = { timeout: 30_000 }
const BUILDER = /lesson-builder-offline/

const story = schoolScenario
  /** Makes a picture of this width among the teacher's own files, and gives its path. */
  .extend('makePicture', async ({ dataFolder }) => {
    // Without the recursive option mkdir rejects when the folder exists, so it runs once in the
    // fixture's set-up and not in the returned function, which a story may call many times.
    await mkdir(join(dataFolder, 'own'))
    return async (name: string, width: number, background = '#e08030') => {
      const path = join(dataFolder, 'own', name)
      // sharp chooses the format by the extension of the path, so "Cloud.JPG" is a JPEG and
      // "two.gif" a GIF. The height is 300 for all of them.
      await sharp({ create: { width, height: 300, channels: 3, background } }).toFile(path)
      return path
    }
  })
  .extend('createLesson', ({ findPage }) => async (): Promise<Page> => {
    const wheel = await findPage('wheel')
    await pressOnWheel(wheel, 'Apps')
    await button(wheel, 'Create new').click()
    await button(wheel, 'Lesson').click()
    const builder = await findPage(BUILDER)
    await cardOn(builder).waitFor()
    return builder
  })

story(
  'a lesson takes the teacher’s own files along into its file, and from there to the school',
  async ({
    startShell,
    findPage,
    controls,
    createLesson,
    makePicture,
    documents,
    dataFolder,
    display,
    school,
    onTestFinished,
  }) => {
    // The promise settles only when the shell has ended, so waiting for it here would stop the
    // story before its first step.
    void startShell()
    const first = await createLesson()
    const own = (name: string) => join(dataFolder, 'own', name)
    const insert = async (path: string) => {
      // The answer has to be in place before the press, as the press is what brings up the file
      // dialog.
      await controls.answerDialog(path)
      await button(first, 'Insert').click()
    }

    await insert(await makePicture('Cloud.JPG', 401))
    // An image that is still loading has a natural width of 0, so the widths are polled until the
    // picture has really come.
    await expect.poll(() => pictureWidths(first), PATIENT).toEqual([401])
    // The background is set second but listed first by pictureWidths, so 400 stands before 401
    // from here on.
    await controls.answerDialog(await makePicture('sky.png', 400, '#a0d0f0'))
    await openCardMenu(first, 1)
    await menuItem(first, 'Change background').click()
    await drop(first, await makePicture('one.png', 402), await makePicture('two.gif', 403))
    await expect.poll(() => pictureWidths(first), PATIENT).toEqual([400, 401, 402, 403])
    await writeFile(own('rain.pdf'), makePdf(['1 0.8 0.8', '0 1 0', '0 0 1']))
    await insert(own('rain.pdf'))
    await expect.poll(() => pictureWidths(first), PATIENT).toEqual([400, 401, 402, 403, 595])
    // The first page was painted with 1 0.8 0.8, and 0.8 × 255 = 204 = cc, so #ffcccc on the
    // screen means that page one of the three is showing.
    await expect.poll(() => display.colors([738, 650]), PATIENT).toEqual(['#ffcccc'])
    await takePicture(display, first, 'offline builder')
    expect(await findBarriers(first)).toEqual([])

    await writeFile(own('notes.txt'), 'Rain')
    await writeFile(own('torn.pdf'), '%PDF')
    await writeFile(own('endless.png'), endlessPicture())
    // One file is of a kind that isn't accepted, one has nothing but the first bytes of a PDF, and
    // one is a valid PNG that is far too large to unpack. Each has to be refused by name and with
    // its reason.
    for (const [name, reason] of [
      ['notes.txt', 'This kind of file can’t be used here'],
      ['torn.pdf', 'It may be damaged'],
      ['endless.png', 'It may be damaged'],
    ] as const) {
      await drop(first, own(name))
      const message = await findPage('dialog')
      await message.getByText(`“${name}” was not inserted`).waitFor()
      await message.getByText(reason).waitFor()
      // Waiting for the close event starts before the press, or a quick close would be missed. The
      // window must be gone before the next round, which looks for a dialog again.
      await Promise.all([message.waitForEvent('close'), pressLast(button(message, 'OK'))])
    }
    // This activity becomes the second card. Its background of width 404 lies inside the packed
    // activity and not among the lesson's own pictures.
    await writeActivityFile(own('pairs.ova'), await makePicture('ice.png', 404))
    await insert(own('pairs.ova'))
    await thumbnail(first, 2).waitFor()

    const file = join(documents, 'Water.ovl')
    // Key code 83 is the S key, while the key's own value is a Cyrillic letter. The shortcut for
    // saving therefore has to work by the code and not by the letter.
    await controls.answerDialog(file)
    // A keyboard with Russian letters.
    await first.evaluate(() => dispatchEvent(new KeyboardEvent('keydown', { key: 'ы', keyCode: 83, ctrlKey: true })))
    await first.getByText('The lesson is saved.').waitFor()
    await Promise.all([first.waitForEvent('close'), pressLast(button(first, 'Exit'))])
    const { lesson, resources, folders } = await readLessonFile(file)
    expect(JSON.stringify(lesson)).not.toContain('file:')
    // Two inserted or chosen pictures, two dropped ones and the PDF make five, in the order they
    // came: the JPEG is number 0 and the PDF number 4. The path keeps the capitals of ".JPG",
    // while the thumbnail's path has them lowered.
    expect(resources).toHaveLength(5)
    expect(resources[0]).toMatchObject({
      path: expect.stringMatching(/\.JPG$/),
      thumbnailPath: expect.stringMatching(/\.jpg\.png$/),
    })
    expect(resources[4]).toMatchObject({ converted: true, convertedPages: 3 })
    expect(folders).toHaveLength(5)

    // Nothing is left on this computer but the file.
    expect(workingCopies(dataFolder)).toEqual([])
    // With the teacher's folder deleted and no working copy left, the pictures that show up below
    // can only come out of the lesson file.
    await rm(own(''), { recursive: true })
    await controls.openFile(file)
    const builder = await findPage(BUILDER)
    await expect.poll(() => pictureWidths(builder), PATIENT).toEqual([400, 401, 402, 403, 595])
    expect(await activityBackgroundWidth(builder)).toBe(404)

    // Nobody is signed in yet, so the first press only leads to a request to do so. The upload
    // itself needs the second press.
    await button(builder, 'Upload Lesson').click()
    await builder.getByText('Sign in on the wheel').waitFor()
    await signInFor(await findPage('wheel'), 'Class')
    await button(builder, 'Upload Lesson').click()
    await builder.getByText('The lesson is in your drive.').waitFor()
    // Uploading must not bring paths of this computer into the saved file either.
    expect(JSON.stringify((await readLessonFile(file)).lesson)).not.toContain('file:')

    // A browser apart from the shell shows that the lesson is complete at the school. It is closed
    // by the hook, so also when an expectation fails.
    const browser = await launchBrowser({ full: false })
    onTestFinished(() => browser.close())
    const page = await browser.newPage()
    await signIn(page, school)
    // The drive entry bears the name of the file without its extension: Water.ovl is found as
    // Water.
    const { id } = school.db.one<{ id: string }>("SELECT object_id AS id FROM drive_entry WHERE name = 'Water'")!
    await page.goto(`${school.url}/orvanta/#!/planner/${id}`)
    // The background isn't expected among the images here, as it is checked by the style of its
    // element on the next line.
    await expect.poll(() => pictureWidths(page), PATIENT).toEqual(expect.arrayContaining([401, 402, 403]))
    expect(await cardOn(page).locator('.ov-card-background').getAttribute('style')).toContain('resourceId=')
    expect(await activityBackgroundWidth(page)).toBe(404)

    // With the school stopped the same press has to end in a message, not in a silent failure.
    await school.stop()
    await button(builder, 'Upload Lesson').click()
    await builder.getByText('The lesson didn’t reach your school').waitFor()
  },
)

story(
  'a capture goes to the window on top, and Present hands the lesson to the whiteboard',
  async ({ startShell, findPage, controls, createLesson, makePicture, documents, dataFolder, display }) => {
    void startShell()
    const builder = await createLesson()
    await controls.answerDialog(await makePicture('cloud.png', 401))
    await button(builder, 'Insert').click()
    await expect.poll(() => pictureWidths(builder), PATIENT).toEqual([401])

    const wheel = await findPage('wheel')
    const whiteboard = await findPage(WHITEBOARD)
    // The builder stays open while the whiteboard comes up over it, so there are two windows that
    // could take the capture.
    await pressOnWheel(wheel, 'Whiteboard')
    await button(wheel, 'Close the wheel').click()
    await openCapturePanel(wheel)
    await button(wheel, 'Screen').click()
    await wheel.locator('.thumbnail-list li').click()
    await button(wheel, 'To lesson').click()
    // The capture is 1280 wide and the builder's picture 401, so the widths tell which of the two
    // windows received it.
    await expect.poll(() => pictureWidths(whiteboard), PATIENT).toEqual([1280])
    expect(await pictureWidths(builder)).toEqual([401])

    // Present closes the builder, and the whiteboard changes from the capture to the lesson's
    // picture.
    await Promise.all([builder.waitForEvent('close'), pressLast(button(builder, 'Present'))])
    await expect.poll(() => pictureWidths(whiteboard), PATIENT).toEqual([401])
    // What was on the board before, the capture, has been put in a file of its own and not been
    // lost. It is opened again at the end of the story.
    expect(namesIn(documents).filter((name) => name.startsWith('Whiteboard'))).toHaveLength(1)
    await takePicture(display, whiteboard, 'lesson on the whiteboard')

    // A bounding box lists x, y, width and height in this order, which the destructuring below
    // relies on.
    const placeOf = async () => Object.values((await cardOn(whiteboard).locator('.ov-component').boundingBox())!)
    const placed = await placeOf()
    const [x, y, width, height] = placed as [number, number, number, number]
    const centre = { x: x + width / 2, y: y + height / 2 }
    await mouseDrag(whiteboard, centre, { x: centre.x + 60, y: centre.y + 40 })
    await expect.poll(placeOf).not.toEqual(placed)
    const moved = await placeOf()

    // What the builder had changed is in no file yet.
    const file = join(documents, 'Clouds.ovl')
    // In the first round the dialog gives no path, so nothing may be saved and the lesson has to
    // stay on the board as it is. The second round finds the picture still in its moved place and
    // then saves to the file.
    for (const answer of [undefined, file]) {
      await chooseInMenu(whiteboard, 'Exit')
      await controls.answerDialog(answer)
      expect(await placeOf()).toEqual(moved)
      await button(whiteboard.getByRole('dialog').or(whiteboard.getByRole('alertdialog')), 'Save').click()
    }
    // The address ends here once the lesson has left the board. While one is shown, more follows
    // after a slash.
    await expect.poll(() => whiteboard.url(), PATIENT).toMatch(/lesson-whiteboard$/)
    const { lesson, resources } = await readLessonFile(file)
    // A picture of 401 by 300 at left 199.5 and top 150 has equal room on both sides within 800 by
    // 600, as 2 × 199.5 + 401 = 800 and 2 × 150 + 300 = 600. The drag by 60 and 40 has left no
    // trace in the file.
    expect(resources).toHaveLength(1)
    // What the class has only moved is where it was.
    expect(lesson.cards?.[1]?.components).toMatchObject([{ styles: { left: 199.5, top: 150 } }])
    expect(workingCopies(dataFolder)).toEqual([])

    await controls.openFile(file)
    const again = await findPage(BUILDER)
    await cardOn(again).waitFor()
    await Promise.all([again.waitForEvent('close'), pressLast(button(again, 'Present'))])
    // This is the file with the capture, so a width of 1280 shows that it has replaced the
    // presented lesson.
    await controls.answerDialog(join(documents, namesIn(documents).find((name) => name.startsWith('Whiteboard'))!))
    await chooseInMenu(whiteboard, 'Open')
    await expect.poll(() => pictureWidths(whiteboard), PATIENT).toEqual([1280])
    expect(workingCopies(dataFolder)).toHaveLength(1)
  },
)

story(
  'a film gets its first frame as its picture, one without pictures is a sound, and neither covers the other',
  async ({ startShell, createLesson, documents, dataFolder }) => {
    void startShell()
    const builder = await createLesson()
    const [film, sound, song] = ['film.webm', 'sound.webm', 'song.mp3'].map((name) => join(documents, name))
    // The film is recorded in the builder's page, because MediaRecorder and canvas exist only in a
    // browser.
    await writeFile(film!, Buffer.from(await builder.evaluate(recordFilm)))
    // Plain text under a film's extension stands for a film that yields no frame, so it has to be
    // treated as a sound.
    await writeFile(sound!, 'no pictures')
    await writeFile(song!, 'no pictures')
    await drop(builder, sound!, song!, film!)
    // The expression is evaluated in the page. The lesson is the only one open, so its working
    // copy is the first in the list, and what was dropped on the stage is in cards[1].
    const stored = `desktop.lessonService.getFullyLoadedLesson('${workingCopies(dataFolder)[0]}')`
    const components = () =>
      builder.evaluate<NewComponent[]>(`${stored}.then(({ cards }) => cards[1].components ?? [])`)
    await expect
      .poll(async () => (await components()).map((one) => openComponent(one).type), PATIENT)
      .toEqual(['audio', 'audio', 'video'])
    const placed = (await components()).map(({ styles }) => styles)
    expect(placed).toMatchObject([{ top: 50, height: 54 }, { top: 120, height: 54 }, { top: expect.any(Number) }])
    // The second sound begins at 120 and is 54 high, so it ends at 174, and the film has to begin
    // below that.
    expect(placed[2]!.top).toBeGreaterThan(174)
    const firstFrame = sharp(fileURLToPath((await components())[2]!.blob!.thumbnail!))
    const { data, info } = await firstFrame.raw().toBuffer({ resolveWithObject: true })
    // The first three bytes are red, green and blue of the top left point. Video compression
    // shifts colours a little, so red and blue are held to limits and not to 255 and 0.
    expect([info.width, info.height, data[0]! > 200, data[2]! < 60]).toEqual([320, 240, true, true])
  },
)

story(
  'Quit asks about what was written on a lesson on the whiteboard',
  async ({ startShell, findPage, documents, display }) => {
    const file = join(documents, 'Angles.ovl')
    await writeLessonFile(file)
    // The promise is kept this time, as it gives the exit code when the shell has ended.
    const ended = startShell([file])
    const builder = await findPage(BUILDER)
    await cardOn(builder).waitFor()
    await Promise.all([builder.waitForEvent('close'), pressLast(button(builder, 'Present'))])
    // The pattern asks for something after the slash, so it matches a board with a lesson on it
    // and not an empty one.
    const whiteboard = await findPage(/lesson-whiteboard\/./)
    await button(whiteboard, 'Pen').click()
    await drawStrokes(whiteboard, [
      [300, 300],
      [500, 300],
    ])
    const wheel = await findPage('wheel')
    await pressOnWheel(wheel, 'Menu')
    await wheel.getByText('Quit', { exact: true }).click()
    const question = await findPage('dialog')
    await button(question, 'Save').waitFor()
    await takePicture(display, question, 'quit over the whiteboard')
    await pressLast(button(question, 'Save'))
    // Only after the shell has ended is the file read, so the stroke must have been saved before
    // the exit.
    expect(await ended).toBe(0)
    expect((await readLessonFile(file)).lesson.cards![1]!.components).toHaveLength(1)
  },
)

/** A few red frames. */
async function recordFilm(): Promise<number[]> {
  const canvas = Object.assign(document.createElement('canvas'), { width: 320, height: 240 })
  const pen = Object.assign(canvas.getContext('2d')!, { fillStyle: 'red' })
  const recorder = new MediaRecorder(canvas.captureStream(), { mimeType: 'video/webm' })
  const pieces: Blob[] = []
  // Empty pieces are left out, as the loop below counts the pieces to know when enough has been
  // recorded.
  recorder.ondataavailable = ({ data }) => data.size > 0 && pieces.push(data)
  recorder.start(50)
  // A captured canvas gives a new frame only when it is painted, so the same red is painted again
  // on every animation frame until four pieces have come.
  while (pieces.length < 4) {
    pen.fillRect(0, 0, 320, 240)
    await new Promise(requestAnimationFrame)
  }
  recorder.stop()
  // The stop event comes later than the call and after the last piece of data, so the handler can
  // still be set here, and the film is complete when it runs.
  await new Promise((onstop) => Object.assign(recorder, { onstop }))
  // The result of an evaluate call is passed between processes, and a plain array of numbers gets
  // through where a Blob would not.
  return [...new Uint8Array(await new Blob(pieces).arrayBuffer())]
}

/** Of the pictures that the card shows, the background first; one that can't be loaded has none. */
function pictureWidths(page: Page): Promise<number[]> {
  return cardOn(page)
    .locator('img')
    .evaluateAll((pictures: HTMLImageElement[]) => pictures.map(({ naturalWidth }) => naturalWidth))
}

async function drop(page: Page, ...files: string[]): Promise<void> {
  const { x, y } = (await cardOn(page).boundingBox())!
  // Script in a page can't make a drag that carries real paths, so the events are sent through the
  // browser's debugging protocol. They have to come in the order of a true drag: enter, over,
  // drop.
  const session = await page.context().newCDPSession(page)
  const data = { items: [], files, dragOperationsMask: 1 }
  for (const type of ['dragEnter', 'dragOver', 'drop'] as const)
    await session.send('Input.dispatchDragEvent', { type, x: x + 50, y: y + 50, data })
}

async function chooseInMenu(presenter: Page, name: string): Promise<void> {
  await button(presenter, 'Menu').click()
  await presenter.getByText(name, { exact: true }).click()
}

async function signIn(page: Page, { url }: StorySchool): Promise<void> {
  await page.goto(`${url}/orvanta/#!/login`)
  await page.locator('input[type=password]').waitFor()
  await page.getByRole('textbox').first().fill('teacher')
  await page.locator('input[type=password]').fill(PASSWORD)
  await page.locator('input[type=password]').press('Enter')
  // The password field disappears when the sign-in has succeeded. Going on earlier could load the
  // next page without a session.
  await page.locator('input[type=password]').waitFor({ state: 'detached' })
}

/** One flash card, before a picture of its own. */
function writeActivityFile(path: string, background: string): Promise<void> {
  // The names have to agree across the entries: the activity's background is p1, resources.json
  // gives p1 the path p1/p1.png, and that picture lies under the activity's resource folder. Both
  // texts have sortSeq 0 and differ in columnNumber, which makes them the two sides of one card.
  const json = (value: unknown) => Buffer.from(JSON.stringify(value))
  const activity = {
    ...{ id: 'a1', name: 'Pairs', activityType: 'FLASH_CARD', theme: 'BLUE' },
    ...{ metadata: '{"themeMode":"CUSTOM"}', backgroundResourceId: 'p1' },
    activityItemDTOs: ['ice', 'la glace'].map((text, columnNumber) => ({ sortSeq: 0, columnNumber, text })),
  }
  // JSON made here goes in as a Buffer, while the background is given as the path of a file.
  return pack(
    path,
    new Map<string, string | Buffer>([
      ['Pairs/metadata.json', json([{ version: 3, id: 'a1', type: 'LEARNINGACTIVITY', isParent: true }])],
      ['Pairs/a1/json/learningactivity.json', json(activity)],
      ['Pairs/a1/json/resources.json', json([{ id: 'p1', path: 'p1/p1.png' }])],
      ['Pairs/a1/resource/p1/p1.png', background],
    ]),
  )
}

/** The width of the picture behind the activity on the second card's thumbnail, once it is loaded. */
function activityBackgroundWidth(page: Page): Promise<number> {
  return carouselOn(page)
    .locator('.learning-activity')
    .evaluate(async (activity) => {
      // A CSS background has no size that can be asked for, so its address is loaded once more as
      // an image. If that fails, decode rejects, and the scenario fails with it.
      const picture = new Image()
      picture.src = /url\("(.*)"\)/.exec(getComputedStyle(activity).backgroundImage)?.[1] ?? ''
      await picture.decode()
      return picture.naturalWidth
    })
}

/** Half a billion white points in sixty kilobytes. */
function endlessPicture(): Buffer {
  // The picture has 22,000 × 22,000 = 484 million points of one bit. Each row takes a filter byte
  // and 22,000 / 8 = 2750 bytes, so about 60 million zero bytes are deflated to a thousandth of
  // that.
  const side = 22_000
  const head = Buffer.alloc(13)
  head.writeUInt32BE(side)
  head.writeUInt32BE(side, 4)
  // Byte 8 is the bit depth. The bytes after it stay 0, which means greyscale, the standard
  // methods and no interlacing.
  head[8] = 1
  const chunk = (type: string, data: Buffer) => {
    const content = Buffer.concat([Buffer.from(type), data])
    const [length, sum] = [Buffer.alloc(4), Buffer.alloc(4)]
    // A PNG chunk's length counts the data alone, but its checksum covers the type as well. Both
    // have to be right, so that the size is the only thing wrong with the picture.
    length.writeUInt32BE(data.length)
    sum.writeUInt32BE(crc32(content))
    return Buffer.concat([length, content, sum])
  }
  const rows = deflateSync(Buffer.alloc(side * (1 + side / 8)))
  const chunks = [chunk('IHDR', head), chunk('IDAT', rows), chunk('IEND', Buffer.alloc(0))]
  // latin1 writes \x89 as one byte; UTF-8 would make two of it and spoil the signature.
  return Buffer.concat([Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'), ...chunks])
}
