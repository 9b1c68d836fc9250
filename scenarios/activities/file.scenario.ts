/*
 * Follows one activity in a file through the desktop program: made, saved, lost in a crash,
 * recovered, saved on leaving, uploaded, exported and opened once more. `expectEverything` checks
 * the same two rows and one picture after each opening, so a loss shows at the stage where it
 * happens. The program's own dialogs get their answers from `controls` before the step that opens
 * them, either a path or the number of a button. `readWorkingCopy` and `downloadExport` reach what
 * the windows don't show.
 */
import { once } from 'node:events'
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import sharp from 'sharp'
import {
  cellOf,
  chooseGame,
  chooseInBuilderMenu,
  fillRows,
  textsOfTable,
  widthsOfCellPictures,
} from '../support/activityBuilder.ts'
import { button } from '../support/builderPage.ts'
import { PASSWORD } from '../support/StorySchool.ts'
import { expect, pressLast, takePicture } from '../support/shellHarness.ts'
import { namesIn, pressOnWheel, schoolScenario, signInFor } from '../support/whiteboardHarness.ts'

const BUILDER = /edit-activity-offline/
const PATIENT = { timeout: 20_000 }
/**
 * Positions of the buttons in the program's dialogs, counted from 0.
 */
const [CONTINUE, SAVE] = [0, 2]

/**
 * Texts and pictures may arrive at different times after a window opens, so each is polled for up
 * to 20 seconds. The 64 is the width of the picture the scenario draws.
 */
async function expectEverything(builder: Page): Promise<void> {
  await expect.poll(() => textsOfTable(builder), PATIENT).toEqual(['whale', 'la baleine', 'seal', 'le phoque'])
  await expect.poll(() => widthsOfCellPictures(builder), PATIENT).toEqual([64])
}

/**
 * Waiting for the close begins before the click, since the window may be gone before the click has
 * returned.
 */
const exit = (builder: Page) => Promise.all([builder.waitForEvent('close'), pressLast(button(builder, 'Exit'))])

schoolScenario(
  'an activity in a file outlasts a crash, is saved on leaving, uploaded, and opened again from its export',
  async ({ startShell, findPage, controls, programs, documents, dataFolder, display, school }) => {
    const [picture = '', file = '', exported = ''] = ['whale.png', 'Sea.ova', 'Export.ova'].map((name) =>
      join(documents, name),
    )
    await sharp({ create: { width: 64, height: 48, channels: 3, background: 'teal' } }).toFile(picture)
    void startShell()
    const wheel = await findPage('wheel')
    await pressOnWheel(wheel, 'Apps')
    await button(wheel, 'Create new').click()
    await button(wheel, 'Activity').click()

    const first = await findPage(BUILDER)
    await chooseGame(first, 'Flash cards')
    await fillRows(first, ['Front', 'Back'], [['whale', 'la baleine']])
    // The answer lies ready before Save asks where to put the file.
    await controls.answerDialog(file)
    await button(first, 'Save').click()
    await first.getByRole('heading', { name: 'Sea' }).waitFor()
    await controls.answerDialog(picture)
    await button(first, 'Add a picture: Front, row 1').click()
    await button(first, 'Remove the picture: Front, row 1').waitFor()
    await fillRows(first, ['Front', 'Back'], [[], ['seal', 'le phoque']])
    // The second row exists only in the working copy, because the file was saved before it was
    // typed. Killing the program before the row is on the disk would leave nothing to recover.
    await expect.poll(() => readWorkingCopy(dataFolder)).toContain('le phoque')
    const shell = programs.at(-1)!
    // SIGKILL gives the program no chance to save or tidy up. The next start waits until the
    // process is really gone.
    shell.kill('SIGKILL')
    await once(shell, 'exit')

    void startShell()
    const restarted = await findPage('wheel')
    await pressOnWheel(restarted, 'Apps')
    await controls.answerDialog(CONTINUE)
    await restarted.getByRole('button', { name: 'Sea' }).click()
    const recovered = await findPage(BUILDER)
    await expectEverything(recovered)
    // Recovered work is not yet in the file, so it has to be marked as unsaved, and leaving asks
    // about it.
    await recovered.getByRole('banner').getByText('Unsaved').waitFor()
    await controls.answerDialog(SAVE)
    await exit(recovered)

    // What is opened now can only come from the file, which proves that saving on leaving included
    // the second row.
    await controls.openFile(file)
    const reopened = await findPage(BUILDER)
    await expectEverything(reopened)
    await takePicture(display, reopened, 'activity file')
    await signInFor(await findPage('wheel'), 'Class')
    await chooseInBuilderMenu(reopened, 'Upload to Orvanta')
    await reopened.getByText('The activity is in your drive.').waitFor()
    await exit(reopened)

    await writeFile(
      exported,
      await downloadExport(
        school.url,
        school.db.one<{ id: string }>("SELECT object_id AS id FROM drive_entry WHERE name = 'Sea'")!.id,
      ),
    )
    await controls.openFile(exported)
    const last = await findPage(BUILDER)
    await expectEverything(last)
    // With row 2 emptied only the row with the picture is left to play, so the picture has to turn
    // up in the preview.
    await cellOf(last, 'Front', 2).clear()
    await cellOf(last, 'Back', 2).clear()
    await button(last, 'Preview').click()
    await button(last, 'Play').click()
    // The picture may be a style or a source, but has to come from a local file and not from the
    // server.
    await last
      .locator('.activity-player [style*="file:"], .activity-player [src^="file:"][src$=".png"]')
      .first()
      .waitFor({ state: 'attached' })
    await takePicture(display, last, 'activity file preview')
  },
)

/**
 * Each `down` enters the first entry that isn't metadata.json, three levels below 'extracted', so
 * the names of those folders needn't be known. If an entry is missing, the path leads nowhere, the
 * read is rejected and the caller's poll tries again.
 */
function readWorkingCopy(dataFolder: string): Promise<string> {
  const down = (folder: string) => join(folder, namesIn(folder).find((name) => name !== 'metadata.json') ?? '')
  return readFile(
    join(down(down(down(join(dataFolder, 'activities', 'extracted')))), 'json', 'learningactivity.json'),
    'utf8',
  )
}

async function downloadExport(school: string, id: string): Promise<Buffer> {
  const signedIn = await fetch(`${school}/fundara/login/submit`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ userId: 'teacher', password: PASSWORD }),
  })
  // `fetch` keeps no cookies in Node, so they are carried over by hand. Only the part before the
  // first semicolon belongs in the header: 'a=1; Path=/' and 'b=2; HttpOnly' become 'a=1; b=2'.
  const headers = {
    Cookie: signedIn.headers
      .getSetCookie()
      .map((cookie) => cookie.split(';')[0])
      .join('; '),
  }
  const answer = await fetch(`${school}/fundara/learningActivity/export?learningActivityId=${id}`, { headers })
  return Buffer.from(await answer.arrayBuffer())
}
