/*
 * Builds activities in the web builder as a teacher and as a student and follows them into saving,
 * delivery and play. The first scenario walks through the whole builder and reloads to see what
 * was really stored. The second makes saving fail by answering in the server's place, then checks
 * what is kept, what is dropped on leaving and what a colleague may see. The third does the short
 * way on a phone. Cells are addressed by column title and row number, counted from 1.
 */
import sharp from 'sharp'
import { addFileEntry } from '#tenant-server/src/resources/drive/core/addFileEntry.ts'
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import {
  cellOf,
  changeGame,
  chooseGame,
  chooseInBuilderMenu,
  fillRows,
  textsOfTable,
  widthsOfCellPictures,
} from '../support/activityBuilder.ts'
import { button, untilSaved } from '../support/builderPage.ts'
import { driveOf } from '../support/drivePage.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'

scenario(
  'a teacher makes flash cards, is told what is missing, previews, saves and delivers them',
  async ({ visit, school }) => {
    // The width of 64 is what the story looks for after the reload, to know this picture again.
    const png = await sharp({ create: { width: 64, height: 48, channels: 3, background: 'gold' } })
      .png()
      .toBuffer()
    // Put straight into the teacher's drive before the page opens, so that the drive panel has
    // something to choose.
    addFileEntry(actorFor(school.db, 'teacher'), school.files.add(png, { type: 'image/png', name: 'Sun.png' }))
    const page = await visit({ as: 'teacher' })
    await page.getByTitle('Create Activity').click()
    await chooseGame(page, 'Matching')
    await fillRows(page, ['Item', 'Match'], [['sun', 'le soleil']])
    await changeGame(page, 'Flash cards')
    // The row typed for the matching game has to carry over to the cards, so the empty list leaves
    // row 1 alone. 'moon' comes without a back, which is the gap the preview has to report.
    await fillRows(page, ['Front', 'Back'], [[], ['moon'], ['star', 'l’étoile']])
    await button(page, 'Add a picture: Front, row 1').click()
    await page.locator('.drive-browser-panel').getByText('Sun.png').click()
    await takePicture(page, 'activity builder drive')
    await button(page.locator('.drive-browser-panel'), 'Select').click()

    await button(page, 'Preview').click()
    await page.getByRole('alert').getByText('Row 2: fill in column 2.').waitFor()
    expect(await cellOf(page, 'Back', 2).getAttribute('aria-invalid')).toBe('true')
    expect(await findBarriers(page)).toEqual([])
    await takePicture(page, 'activity builder problems')
    await cellOf(page, 'Back', 2).fill('la lune')
    // Filling the gap is enough to clear the message, without another preview.
    await page.getByRole('alert').waitFor({ state: 'detached' })
    await button(page, 'Library').click()
    await takePicture(page, 'activity builder library')
    await button(page, 'Night').click()
    await button(page, 'Preview').click()
    await button(page, 'Play').click()
    await button(page, 'Flip').waitFor()
    await takePicture(page, 'activity builder preview')
    // Nothing has been saved yet, so going back from the preview has to bring the unsaved work
    // with it.
    await page.goBack()

    await chooseInBuilderMenu(page, 'Properties')
    const properties = page.getByRole('dialog', { name: 'Activity Properties' })
    // Two blanks are not empty, but still have to be refused as a name.
    await properties.getByLabel('Name').fill('  ')
    await button(properties, 'Save').click()
    await properties.getByText('Enter a name.').waitFor()
    expect(await findBarriers(page)).toEqual([])
    await takePicture(page, 'activity builder properties')
    await properties.getByLabel('Name').fill('The sky')
    await properties.getByText('Delivery Settings').click()
    await properties.getByLabel('Number of items to play').fill('2')

    await button(properties, 'Save').click()
    // The address gets its id of 32 characters with the first save. Reloading earlier would not
    // open the stored activity.
    await page.waitForURL(/#!\/edit-activity\/\w{32}$/)

    await page.reload()
    await page.getByRole('heading', { name: 'The sky' }).waitFor()
    await expect.poll(() => widthsOfCellPictures(page)).toEqual([64])
    // The texts come row by row, front before back. The first row is the one typed for the
    // matching game.
    expect(await textsOfTable(page)).toEqual(['sun', 'le soleil', 'moon', 'la lune', 'star', 'l’étoile'])
    expect(await page.getByLabel('Number of items to play').inputValue()).toBe('2')
    expect(await button(page, 'Library').getAttribute('aria-pressed')).toBe('true')
    await untilSaved(page)

    // This change is still unsaved when the delivery starts.
    await cellOf(page, 'Front', 3).fill('a star')
    await button(page, 'Deliver').click()
    await button(page.getByRole('alertdialog', { name: /^Play / }), 'Science 5').click()
    await page.waitForURL(/#!\/presenter\//)
    await button(page, 'Play').waitFor()
  },
)

scenario(
  'work outlasts a server that is away, leaving asks first, and a colleague gets nothing',
  async ({ visit, tolerate }) => {
    // The failures are made on purpose below, so their traces are expected.
    tolerate(/learningActivity|GATEWAY_TIMEOUT/)
    const page = await visit({ as: 'teacher', route: 'drive' })
    const drive = driveOf(page)
    await drive.select('Animals in French')
    await drive.details.getByRole('button', { name: /^Edit/ }).first().click()
    await cellOf(page, 'Back', 1).fill('la chatte')

    // Answers in place of the server, which never sees these requests until `unrouteAll` lifts the
    // rule.
    await page.route('**/learningActivity', (route) => route.fulfill({ status: 500, body: '{}' }))
    await button(page, 'Save').click()
    const failure = page.getByRole('alertdialog', { name: "The activity wasn't saved" })
    await button(failure, 'Not now').click()
    await page.getByRole('banner').getByText('Unsaved').waitFor()
    await button(page, 'Save').click()
    await failure.waitFor()
    await page.unrouteAll()
    // Nobody clicks Save again: once the server answers and the dialog is closed, the work has to
    // get stored by itself. The next line needs `exact`, because 'Unsaved' contains 'saved' as
    // well.
    await page.keyboard.press('Escape')
    await page.getByRole('banner').getByText('Saved', { exact: true }).waitFor()
    await takePicture(page, 'activity builder')

    const colleague = await visit({ as: 'teacher2', address: page.url() })
    await colleague.getByText("The activity couldn't be loaded.").waitFor()

    await cellOf(page, 'Back', 2).fill('given up')
    // `page.goBack()` would wait for a navigation that the question holds up. Going back inside
    // the page returns at once, and the dialog can be answered.
    await page.evaluate(() => history.back())
    await button(page.getByRole('dialog'), 'Cancel').click()
    await button(page, 'Exit').click()
    await button(page, "Don't Save").click()
    await drive.row('Animals in French').waitFor()
    await page.goto(colleague.url())
    // The saved 'la chatte' is still there, and row 2 reads 'le chien' again because 'given up'
    // was not saved.
    await expect.poll(() => textsOfTable(page)).toEqual(expect.arrayContaining(['la chatte', 'le chien']))
  },
)

scenario('a student makes cards on a phone and plays them', async ({ visit }) => {
  const page = await visit({ as: 'student1', screen: 'phone', route: 'edit-activity/directory' })
  await page.getByRole('dialog', { name: 'Choose an activity' }).waitFor()
  await takePicture(page, 'activity templates phone')
  await chooseGame(page, 'Flash cards')
  await fillRows(
    page,
    ['Front', 'Back'],
    [
      ['7 × 8', '56'],
      ['What do plants need, besides light, to make their own food?', 'Water and air'],
    ],
  )
  expect(await findBarriers(page)).toEqual([])
  await takePicture(page, 'activity builder phone')
  await button(page, 'Play').click()
  // The address carries an id although Save was never clicked, so playing stores the cards first.
  await page.waitForURL(/#!\/activity-player\/\w{32}$/)
  await button(page, 'Play').click()
  await button(page, 'Flip').waitFor()
})
