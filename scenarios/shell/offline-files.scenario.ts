/*
 * Plays through a teacher's work with lesson files on her own computer: creating, saving,
 * reopening, recovering after a crash and converting documents. Each story gets its own documents
 * folder and opens lessons through the wheel's Apps panel or as an argument of the shell. The
 * builder edits an unpacked working copy, which describe reads back, while the file in the
 * documents folder changes on saving. Dialogs are either answered in advance through controls or
 * operated as real windows, so an answer has to be set before the step that asks.
 */
import { once } from 'node:events'
import { mkdir, readdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import type { LessonCard } from '#common/entities/LessonDocument.ts'
import { ArchiveService } from '#common/files/ArchiveService.ts'
import { button, openPanel as openBuilderPanel, panelOn } from '../support/builderPage.ts'
import { makeLessonFiles, writeLessonFile } from '../support/lessonFiles.ts'
import { blackPicture, lockPdf, makePdf } from '../support/makePdf.ts'
import {
  closeByUser,
  expect,
  openPanel,
  pressLast,
  pressLastKey,
  shellScenario,
  takePicture,
} from '../support/shellHarness.ts'

const filesScenario = shellScenario
  .extend('documents', async ({ dataFolder }) => {
    const folder = join(dataFolder, 'documents')
    await mkdir(folder)
    return folder
  })
  .extend('openApps', ({ findPage }) => async (): Promise<Page> => {
    const wheel = await findPage('wheel')
    await openPanel(wheel, 'Apps')
    await wheel.getByRole('heading', { name: 'Apps' }).waitFor()
    return wheel
  })

filesScenario(
  'a teacher creates a lesson, saves it, closes it and finds it again',
  async ({ display, startShell, openApps, findPage, controls, documents }) => {
    void startShell()
    const wheel = await openApps()
    await wheel.getByText('No files to show').waitFor()
    await takePicture(display, wheel, 'apps panel empty')
    await wheel.getByRole('button', { name: 'Create new' }).click()
    await wheel.getByRole('button', { name: 'Lesson', exact: true }).click()
    const builder = await findPage(/lesson-builder-offline/)
    await builder.getByRole('heading', { name: 'Untitled Lesson' }).waitFor()

    const file = join(documents, 'Angles in a triangle.ovl')
    // Set before Save is pressed, because the dialog takes its answer as soon as it is asked.
    await controls.answerDialog(file)
    await edit(builder, 'The sum of the angles')
    await button(builder, 'Save').click()
    await builder.getByText('The lesson is saved.').waitFor()
    const unpacked = join(documents, 'unpacked')
    await ArchiveService.extractZip(file, unpacked)
    // The folder in the archive keeps the title from before the first save, while the name inside
    // lesson.json follows the chosen file.
    expect(await readdir(unpacked)).toEqual(['Untitled Lesson'])
    // The first record in metadata.json names the folder that holds the lesson's data.
    const [record] = JSON.parse(await readFile(join(unpacked, 'Untitled Lesson', 'metadata.json'), 'utf8'))
    const saved = await readFile(join(unpacked, 'Untitled Lesson', record.id, 'json', 'lesson.json'), 'utf8')
    expect(JSON.parse(saved)).toMatchObject({
      id: null,
      name: 'Angles in a triangle',
      cards: [
        { id: null, type: 'SEGMENT' },
        { id: null, type: 'TEACHER' },
      ],
    })

    // Listening has to begin before the press, or a quick close would be missed and the wait would
    // never end.
    const closed = builder.waitForEvent('close')
    await pressLast(builder.getByRole('button', { name: 'Exit' }))
    await closed
    await openApps()
    const row = wheel.getByRole('button', { name: 'Angles in a triangle' })
    await row.waitFor()
    await expect.poll(() => display.colors([1105, 400])).toEqual(['#ffffff'])
    await display.takePicture('apps panel')
    await row.click()
    const again = await findPage(/lesson-builder-offline/)
    await again.getByRole('heading', { name: 'Angles in a triangle' }).waitFor()
    expect(await describe(again)).toBe('The sum of the angles')
  },
)

filesScenario(
  'work that no file has is asked for, offered again after a crash, and saved by the keyboard alone',
  async ({ display, startShell, openApps, findPage, controls, documents, programs }) => {
    void startShell()
    const wheel = await openApps()
    await wheel.getByRole('button', { name: 'Create new' }).click()
    await wheel.getByRole('button', { name: 'Lesson', exact: true }).click()
    const builder = await findPage(/lesson-builder-offline/)
    await builder.getByRole('heading', { name: 'Untitled Lesson' }).waitFor()
    await edit(builder, 'new')
    // Closing the builder and closing the wheel must both ask. The first question has to be gone
    // before the next round, which would otherwise find it again.
    for (const page of [builder, wheel]) {
      await closeByUser(page)
      const question = await findPage('dialog')
      await question.getByText('Save changes?').waitFor()
      const closed = question.waitForEvent('close')
      await pressLast(question.getByRole('button', { name: 'Close' }))
      await closed
    }
    expect(await describe(builder)).toBe('new')

    const shell = programs.at(-1)!
    const ended = once(shell, 'exit')
    // SIGKILL can't be handled, so the shell gets no chance to save or tidy up. Its end is awaited
    // because a start beside a running shell would not become a new one.
    shell.kill('SIGKILL')
    await ended
    void startShell()
    await findPage('wheel')
    await expect.poll(() => controls.notices(), { timeout: 30_000 }).toMatchObject([{ title: 'Unsaved changes found' }])
    await (await openApps()).getByRole('button', { name: 'Untitled Lesson' }).click()
    const again = await findPage(/lesson-builder-offline/)
    await again.getByRole('heading', { name: 'Untitled Lesson' }).waitFor()
    expect(await describe(again)).toBe('new')

    const file = join(documents, 'Fractions.ovl')
    // Puts a file in the way, so that saving under this name has to ask before it replaces
    // anything. Its text shows later whether it was touched.
    await writeFile(file, 'another lesson')
    await button(again, 'Save').click()
    const dialog = await findPage('dialog')
    await dialog.getByRole('button', { name: 'documents' }).click()
    const name = dialog.getByLabel('File name')
    await name.fill('Fractions 1/2')
    await dialog.keyboard.press('Enter')
    await dialog.getByText('can’t contain /').waitFor()
    await name.fill('Fractions')
    await dialog.keyboard.press('Enter')
    await dialog.getByText('Replace this file?').waitFor()
    await takePicture(display, dialog, 'save dialog replace')
    await dialog.keyboard.press('Escape')
    // After Escape the keyboard must be back in the name field, or the teacher would need the
    // mouse to go on.
    await expect.poll(() => name.evaluate((field) => field === document.activeElement)).toBe(true)
    expect(await readFile(file, 'utf8')).toBe('another lesson')

    await dialog.getByRole('button', { name: 'New folder' }).click()
    // Typed without a click, so the new folder's name field has to have taken the focus by itself.
    await dialog.keyboard.type('Maths')
    await dialog.keyboard.press('Enter')
    // The new folder is empty, so this message proves that the dialog has moved into it. The name
    // field still holds "Fractions", and Enter then saves without another question.
    await dialog.getByText('Nothing to choose here').waitFor()
    await name.focus()
    await pressLastKey(dialog, 'Enter')
    await again.getByText('The lesson is saved.').waitFor()
    expect(await readdir(join(documents, 'Maths'))).toEqual(['Fractions.ovl'])
  },
)

filesScenario(
  'after a crash the teacher goes on with the last change, or opens the file as it was saved',
  async ({ startShell, openApps, findPage, controls, documents, programs, display }) => {
    void startShell()
    const file = join(documents, 'Angles.ovl')
    // Edits the lesson, kills the shell and starts the next one. The edit returns only once the
    // working copy has the text, so the kill can't come too early for it to be found again.
    const crash = async (builder: Page, description: string) => {
      await edit(builder, description)
      const shell = programs.at(-1)!
      const ended = once(shell, 'exit')
      shell.kill('SIGKILL')
      await ended
      void startShell()
    }
    // The answer is the number of a button in the question: 0 goes on with the last change, 1
    // opens the file as it was saved.
    const reopen = async (choice: number) => {
      const wheel = await openApps()
      const row = wheel.getByRole('button', { name: 'Angles' })
      await row.getByText('Not saved').waitFor()
      await display.takePicture('apps panel crashed')
      await controls.answerDialog(choice)
      await row.click()
      const builder = await findPage(/lesson-builder-offline/)
      await builder.getByRole('heading', { name: 'Angles' }).waitFor()
      return builder
    }
    const wheel = await openApps()
    await wheel.getByRole('button', { name: 'Create new' }).click()
    await wheel.getByRole('button', { name: 'Lesson', exact: true }).click()
    const first = await findPage(/lesson-builder-offline/)
    await first.getByRole('heading', { name: 'Untitled Lesson' }).waitFor()
    await controls.answerDialog(file)
    await edit(first, 'saved')
    // The only save in this story. After it the file says "saved" throughout, whatever the working
    // copies say, and that is what the last line expects.
    await first.evaluate('desktop.lessonService.saveLessonLocal()')
    await crash(first, 'not saved')

    const continued = await reopen(0)
    expect(await describe(continued)).toBe('not saved')
    await crash(continued, 'lost')
    const discarded = await reopen(1)
    expect(await describe(discarded)).toBe('saved')
  },
)

filesScenario(
  'Quit asks about unsaved changes: the cross stays, and leaving them is no crash',
  async ({ display, startShell, openApps, findPage, controls, documents }) => {
    const { good } = await makeLessonFiles(documents)
    const ended = startShell([good])
    const builder = await findPage(/lesson-builder-offline/)
    await builder.getByRole('heading', { name: 'Good' }).waitFor()
    await edit(builder, 'unsaved')
    const wheel = await findPage('wheel')
    await openPanel(wheel, 'Menu')
    const quit = wheel.getByText('Quit', { exact: true })
    await quit.click()
    const question = await findPage('dialog')
    const cross = question.getByRole('button', { name: 'Close' })
    await cross.waitFor()
    await takePicture(display, question, 'save question')
    const closed = question.waitForEvent('close')
    // The cross means neither yes nor no: the shell keeps running and the change stays in the
    // builder.
    await pressLast(cross)
    await closed
    expect(await describe(builder)).toBe('unsaved')

    // From here on the question is answered in advance, so Quit goes through and the first start
    // ends with 0.
    await controls.answerDialog(0)
    await pressLast(quit)
    expect(await ended).toBe(0)
    void startShell()
    const row = (await openApps()).getByRole('button', { name: 'Good' })
    // The mark "Not saved" belongs to work left by a crash, and an orderly end must not produce
    // it.
    expect(await row.textContent()).not.toContain('Not saved')
  },
)

filesScenario(
  'a second file asks for the changes of the first, and a cancel keeps everything as it was',
  async ({ startShell, openApps, findPage, controls, documents, dataFolder }) => {
    void startShell()
    const wheel = await openApps()
    await wheel.getByRole('button', { name: 'Create new' }).click()
    await wheel.getByRole('button', { name: 'Lesson', exact: true }).click()
    const builder = await findPage(/lesson-builder-offline/)
    await builder.getByRole('heading', { name: 'Untitled Lesson' }).waitFor()
    const second = join(documents, 'Second.ovl')
    // Saves the same lesson twice. The first save makes Second.ovl, and the one with true asks for
    // a place again and makes First.ovl, which is the file the builder then works on.
    await controls.answerDialog(second)
    await builder.evaluate('desktop.lessonService.saveLessonLocal()')
    await controls.answerDialog(join(documents, 'First.ovl'))
    await builder.evaluate('desktop.lessonService.saveLessonLocal(true)')
    await edit(builder, 'unsaved')

    const copies = join(dataFolder, 'lessons', 'extracted')
    const before = await readdir(copies)
    const address = builder.url()
    await openApps()
    // An answer without a value cancels the question about unsaved changes.
    await controls.answerDialog()
    await wheel.getByRole('button', { name: 'Second' }).click()
    // A dialog that nobody answered would stand open now.
    await expect.poll(() => openDialogs(wheel)).toBe(0)
    expect(builder.url()).toBe(address)
    expect(await describe(builder)).toBe('unsaved')
    // Polled because a working copy made for the second file may take a moment to disappear.
    await expect.poll(() => readdir(copies)).toEqual(before)

    // Begins like a ZIP archive and ends at once, so it can be chosen but not unpacked.
    await writeFile(join(documents, 'Broken.ovl'), 'PK')
    await openApps()
    await controls.answerDialog(join(documents, 'Broken.ovl'))
    await wheel.getByRole('button', { name: 'Browse this computer' }).click()
    const message = await findPage('dialog')
    await message.getByText('This file can’t be read').waitFor()
    await pressLast(message.getByRole('button', { name: 'OK' }))
    expect(await describe(builder)).toBe('unsaved')

    await controls.answerDialog(0)
    // The wait for the close is set up together with the click, since the old builder may go
    // before the click has returned.
    await Promise.all([builder.waitForEvent('close'), wheel.getByRole('button', { name: 'Second' }).click()])
    const next = await findPage(/lesson-builder-offline/)
    await next.getByRole('heading', { name: 'Second' }).waitFor()
    // The first lesson's working copy is gone, and the one left belongs to the second.
    expect(await readdir(copies)).toHaveLength(1)
  },
)

filesScenario(
  'a double click opens a lesson, and a file that can’t be opened says why and leaves that one alone',
  async ({ startShell, openApps, findPage, documents, dataFolder }) => {
    const files = await makeLessonFiles(documents)
    const earlier = ['One', 'Two', 'Three', 'Four', 'Five']
    // Has to come before the start, because it creates the folder and the list that the shell
    // finds there.
    await useFiles(dataFolder, documents, earlier)
    void startShell([files.good])
    const builder = await findPage(/lesson-builder-offline/)
    await builder.getByRole('heading', { name: 'Good' }).waitFor()
    await edit(builder, 'unsaved')
    const copies = join(dataFolder, 'lessons', 'extracted')
    const before = await readdir(copies)

    for (const [file, reason] of [
      [files.damaged, 'It may be damaged'],
      [files.twoRoots, 'doesn’t hold exactly one lesson'],
      [files.leaving, 'tries to write outside its own folder'],
    ] as const) {
      // With a shell already running, another start passes its file on and ends with 0, even when
      // the file turns out to be unreadable.
      expect(await startShell([file])).toBe(0)
      const message = await findPage('dialog')
      await message.getByText(reason).waitFor()
      const closed = message.waitForEvent('close')
      await pressLast(message.getByRole('button', { name: 'OK' }))
      await closed
      expect(await describe(builder)).toBe('unsaved')
      expect(await readdir(copies)).toEqual(before)
      // This file would appear if an entry of the archive had been written outside the lesson's
      // own folder.
      expect(await readdir(dataFolder)).not.toContain('escaped.txt')
    }
    const wheel = await openApps()
    const titles = wheel.locator('.recent-resources .shell-row__title')
    // The list holds five lessons: "Good" came in at the top and pushed "Five" out, and none of
    // the three refused files got in.
    await expect.poll(() => titles.allTextContents()).toEqual(['Good', 'One', 'Two', 'Three', 'Four'])
  },
)

filesScenario(
  'a lesson with 500 MB of films opens, and the wheel can be used meanwhile',
  async ({ startShell, openApps, findPage, controls, documents }) => {
    const file = join(documents, 'Films.ovl')
    await writeLessonFile(file, 500)
    void startShell()
    const wheel = await openApps()
    await controls.answerDialog(file)
    await wheel.getByRole('button', { name: 'Browse this computer' }).click()
    // Pressed while the lesson is still being unpacked, to show that the wheel goes on answering.
    await wheel.getByRole('button', { name: 'Create new' }).click()
    // A press on it would have to be quicker than the lesson, which closes the panel.
    await wheel.getByRole('button', { name: 'Back' }).waitFor()
    const builder = await findPage(/lesson-builder-offline/)
    await builder.getByRole('heading', { name: 'Films' }).waitFor()
  },
)

filesScenario(
  'a PDF document becomes a lesson with its pages in order, unless the teacher cancels',
  async ({ startShell, openApps, findPage, controls, documents, display }) => {
    void startShell()
    // Gives each page its own red, from 0 for the first in steps of 12 up to 228 for the last, so
    // a page that is missing or out of place shows in the result.
    const colors = Array.from({ length: 20 }, (_, page) => page * 12)
    // A picture that would take more memory than the computer has is left out.
    const deck = makePdf(
      colors.map((red) => `${red / 255} 1 0.2`),
      3,
      blackPicture(16_000),
    )
    await writeFile(join(documents, 'deck.pdf'), deck)
    const wheel = await openApps()
    await wheel.getByRole('button', { name: 'Files you can convert' }).click()
    await wheel.getByText('Notebook files').waitFor()
    await takePicture(display, wheel, 'apps panel convert info')
    await wheel.getByRole('dialog').getByRole('button', { name: 'Close' }).click()

    // 4000 pages keep the conversion busy long enough for Cancel to be pressed while it is still
    // counting.
    await writeFile(join(documents, 'long.pdf'), makePdf(Array(4000).fill('1 1 0.9'), 50))
    await controls.answerDialog(join(documents, 'long.pdf'))
    await wheel.getByRole('button', { name: 'Turn a file into a lesson' }).click()
    await wheel.getByText(/\d+ \/ 4000/).waitFor()
    await display.takePicture('apps panel converting')
    await wheel.getByRole('button', { name: 'Cancel' }).click()
    await wheel.getByText(/\d+ \/ 4000/).waitFor({ state: 'hidden' })

    await controls.answerDialog(join(documents, 'deck.pdf'))
    await wheel.getByRole('button', { name: 'Turn a file into a lesson' }).click()
    const builder = await findPage(/lesson-builder-offline/)
    await builder.getByRole('heading', { name: 'deck' }).waitFor()
    expect(await builder.evaluate(readPages)).toEqual(colors.map((red) => [595, 842, red]))
    // The lesson lies beside its document. There is no long.ovl, so the cancelled conversion left
    // nothing behind.
    expect((await readdir(documents)).sort()).toEqual(['deck.ovl', 'deck.pdf', 'long.pdf'])
  },
)

filesScenario(
  'a document that can’t be converted says why, and a lesson that is there already is replaced only on demand',
  async ({ startShell, openApps, findPage, controls, documents }) => {
    void startShell()
    const wheel = await openApps()
    const pdf = makePdf(['1 0 0'])
    // Answers are used up in the order they are set: the first picks the document, and any others
    // go to the questions that follow. Without them, a question opens as a real window.
    const convert = async (name: string, content: Buffer, ...answers: number[]) => {
      await writeFile(join(documents, name), content)
      for (const answer of [join(documents, name), ...answers]) await controls.answerDialog(answer)
      await wheel.getByRole('button', { name: 'Turn a file into a lesson' }).click()
    }
    const refusals: Array<[string, Buffer, RegExp]> = [
      ['torn.pdf', pdf.subarray(0, 300), /may be damaged/],
      ['locked.pdf', lockPdf(pdf), /protected by a password/],
      ['board.flipchart', pdf, /converter is missing/],
    ]
    for (const [name, content, reason] of refusals) {
      await convert(name, content)
      const message = await findPage('dialog')
      await message.getByText(reason).waitFor()
      const closed = message.waitForEvent('close')
      await pressLast(message.getByRole('button', { name: 'OK' }))
      await closed
    }

    const lesson = join(documents, 'deck.ovl')
    await writeFile(lesson, 'made before')
    await convert('deck.pdf', pdf)
    const question = await findPage('dialog')
    await question.getByText('already holds a lesson').waitFor()
    await pressLast(question.getByRole('button', { name: 'Cancel' }))
    // The status goes away when the conversion has ended, so the checks after it can't run ahead
    // of a late write.
    await wheel.getByRole('status').waitFor({ state: 'hidden' })
    expect(await readFile(lesson, 'utf8')).toBe('made before')
    const names = ['board.flipchart', 'deck.ovl', 'deck.pdf', 'locked.pdf', 'torn.pdf']
    expect((await readdir(documents)).sort()).toEqual(names)

    // The extra 0 agrees to the replacement, so this time no question stays open and the builder
    // appears.
    await convert('deck.pdf', pdf, 0)
    const builder = await findPage(/lesson-builder-offline/)
    await builder.getByRole('heading', { name: 'deck' }).waitFor()
  },
)

/**
 * The part of the page's globals that the evaluated functions use. It exists for the type checker
 * and leaves nothing behind at run time.
 */
interface LessonPage {
  desktop: { lessonService: { getFullyLoadedLesson(containerFolder?: string): Promise<{ cards: LessonCard[] }> } }
}

/** Changes nothing but the first card's notes, which no undo knows of, and waits until the working copy has them. */
async function edit(builder: Page, notes: string): Promise<void> {
  const panel = panelOn(builder)
  // Later calls find the panel open already and go straight to its text field.
  if (!(await panel.isVisible())) await openBuilderPanel(builder, 'Card Notes')
  await panel.getByRole('textbox').fill(notes)
  await expect.poll(() => describe(builder)).toBe(notes)
}

/**
 * Reads the notes from the working copy, not from the screen, whose folder is the last part of the
 * builder's address. Index 1 is meant, as index 0 is the segment card that each new lesson begins
 * with. The result is the text inside the paragraph, such as "saved" from "<p>saved</p>", or
 * undefined if there are no notes. Notes should be a single paragraph, since the tags between two
 * would be returned as well.
 */
async function describe(builder: Page): Promise<string | undefined> {
  const { cards } = await builder.evaluate(() =>
    (globalThis as unknown as LessonPage).desktop.lessonService.getFullyLoadedLesson(location.href.split('/').pop()),
  )
  return /<p>(.*)<\/p>/.exec(String(cards[1]?.notes))?.[1]
}

/** Lessons that were used before the story begins, the newest first. */
async function useFiles(dataFolder: string, documents: string, names: string[]): Promise<void> {
  const files = names.map((name, place) => ({
    filePath: join(documents, `${name}.ovl`),
    accessDate: new Date(Date.UTC(2026, 4, 20 - place)).toISOString(),
  }))
  await Promise.all(files.map(({ filePath }) => writeLessonFile(filePath)))
  // Fails if the folder exists already, so this can't be called after a shell has created it.
  await mkdir(join(dataFolder, 'lessons'))
  await writeFile(join(dataFolder, 'lessons', 'recent.json'), JSON.stringify(files))
}

/**
 * Counts across all windows of the shell, as they share the browser context of the page that is
 * passed in.
 */
function openDialogs(page: Page): number {
  return page
    .context()
    .pages()
    .filter((other) => /\/dialog\.html/.test(other.url())).length
}

/** Size and red share of each card's picture. */
async function readPages(): Promise<number[][]> {
  const { lessonService } = (globalThis as unknown as LessonPage).desktop
  const { cards } = await lessonService.getFullyLoadedLesson(location.href.split('/').pop())
  return Promise.all(
    cards.slice(1).map(async ({ components }) => {
      const picture = new Image()
      picture.src = components![0]!.blob!.url!
      await picture.decode()
      // The picture is drawn at full size on a canvas of one pixel, so just its top left corner
      // lands there. The first byte is red: the sixth page, coloured 60 / 255, gives [595, 842,
      // 60].
      const canvas = new OffscreenCanvas(1, 1).getContext('2d')!
      canvas.drawImage(picture, 0, 0)
      return [picture.width, picture.height, canvas.getImageData(0, 0, 1, 1).data[0]!]
    }),
  )
}
