/*
 * Files get into the drive by dropping, by the file chooser and by the import menu, and the
 * uploads window has to report what became of each. The scenarios slow down, hold back or cut off
 * the network to catch the moments in between, such as cancelling or a file that disappears
 * halfway. Imports go further and turn slides or a table into a lesson or an assessment. They
 * share a temporary folder and one converters object, which the slides scenario changes while the
 * server is running.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll } from 'vitest'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import type { Converters } from '#tenant-server/src/resources/conversions/programs.ts'
import { numberedPdf, standInOffice, standInSlides } from '#tenant-server/src/resources/imports/testImports.ts'
import { chime } from '#tenant-server/src/resources/uploads/demo.ts'
import { button, menuItem, thumbnail } from '../support/builderPage.ts'
import { driveOf } from '../support/drivePage.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'
import { uploadsOn } from '../support/uploadsWindow.ts'

const PICTURE =
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4 3"><circle cx="2" cy="1.5" r="1" fill="gold"/></svg>'
const NO_OFFICE =
  "This school's server can't convert office files. Save the file as PDF, or ask your administrator to install LibreOffice."

/**
 * Holds real files on disk for the scenarios that need them, and is removed with its contents
 * after the last one.
 */
const folder = await mkdtemp(join(tmpdir(), 'orvanta-office-'))
afterAll(() => rm(folder, { recursive: true }))
/**
 * The server's options carry this very object. The slides scenario sets office on it later, so it
 * must be changed in place; a new object would not reach the server.
 */
const converters: Converters = {}
scenario.override('moreOptions', { converters })

/**
 * Gives back a function instead of clicking at once, because choosing a file takes the step that
 * opens the chooser. The names are clicked in order, from the menu down into its submenu.
 */
const fromNewMenu =
  (page: Page, ...names: string[]) =>
  async () => {
    await button(page, 'New').click()
    for (const name of names) await menuItem(page, name).click()
  }

scenario('dropped files are uploaded and looked at, and one that is too large is never sent', async ({ visit }) => {
  const page = await visit({ as: 'teacher', route: 'drive' })
  const [drive, uploads] = [driveOf(page), uploadsOn(page)]
  await drive.folder('Science').click()
  // Counts the upload requests that leave the page; for other addresses the right side of && isn't
  // evaluated.
  let sent = 0
  page.on('request', (request) => request.url().endsWith('/resource/upload') && sent++)
  // The script that starts uploads is held until letIn is called, so the files are dropped and
  // another entry is selected before anything can be sent.
  const { promise: held, resolve: letIn } = withResolvers<void>()
  await page.route('**/assets/startUpload-*.js', (route) => held.then(() => route.continue()))
  // The film is given by its size alone: 101 * 1024 * 1024 is 105,906,176 bytes, just above the
  // limit of 100 MB, or 104,857,600.
  await uploads.drop({
    'Sun.svg': PICTURE,
    'Rain.pdf': numberedPdf(5),
    'Bell.wav': chime(),
    'Film.mp4': 101 * 1024 * 1024,
  })
  // Whoever goes on with something else is left at that, also before the page can send anything.
  await drive.select('The water cycle')
  letIn()
  await uploads.until('Film.mp4', 'This file is larger than 100 MB.')
  for (const name of ['Sun.svg', 'Rain.pdf', 'Bell.wav']) {
    await uploads.until(name, 'Uploaded')
    await drive.row(name).waitFor()
  }
  // Four files were dropped and three requests left, so the film was turned down without being
  // sent.
  expect(sent).toBe(3)
  // Uploads that finish must not take the selection away from the lesson chosen in the meantime.
  expect(await drive.details.getByRole('heading', { name: 'The water cycle' }).isVisible()).toBe(true)
  expect(await findBarriers(page)).toEqual([])
  await takePicture(page, 'drive/uploads')
  await uploads.close()

  await drive.select('Rain.pdf')
  const next = button(drive.details, 'Next')
  // The document opens at page 1, so four clicks lead to page 5, where Next has to be disabled.
  for (const number of [2, 3, 4, 5]) {
    await next.click()
    await drive.details.getByText(`Page ${number} of 5`).waitFor()
  }
  expect(await next.isDisabled()).toBe(true)
  const shown = drive.details.getByRole('img', { name: 'Page 5 of 5' })
  await expect
    .poll(() => shown.evaluate((picture: HTMLImageElement) => picture.naturalHeight), { timeout: 60_000 })
    .toBe(1920)
  await takePicture(page, 'drive/preview-document')
  await page.keyboard.press('ArrowLeft')
  await drive.details.getByText('Page 4 of 5').waitFor()

  await drive.select('Bell.wav')
  // A handle keeps hold of this one element even after it has left the page. A locator would look
  // for an audio player again below and find none.
  const sound = (await drive.details.locator('audio').elementHandle())!
  // Looping keeps the sound from ending and so pausing by itself, which would make the later check
  // pass for the wrong reason. Muted sound may start without a gesture of the user.
  await sound.evaluate((player: HTMLAudioElement) => Object.assign(player, { loop: true, muted: true }).play())
  await takePicture(page, 'drive/preview-sound')
  await drive.select('Sun.svg')
  await expect.poll(() => sound.evaluate((player: HTMLAudioElement) => player.paused)).toBe(true)

  // Science is open while the file is dropped on My Drive in the folder tree, so it has to land in
  // the folder under the pointer and not in the open one.
  await uploads.drop({ 'Leaf.svg': PICTURE }, drive.folder('My Drive'))
  await uploads.until('Leaf.svg', 'Uploaded')
  await drive.folder('My Drive').click()
  await drive.row('Leaf.svg').waitFor()
})

scenario('an upload is cancelled, and until then leaving the page asks first', async ({ visit }) => {
  const page = await visit({ as: 'teacher2', route: 'drive', screen: 'phone' })
  const uploads = uploadsOn(page)
  // dispatchEvent returns false when a listener has prevented a cancelable event, so the negation
  // is true exactly when the page would ask before leaving.
  const asksFirst = () => page.evaluate(() => !dispatchEvent(new Event('beforeunload', { cancelable: true })))
  await page.getByRole('listbox', { name: 'Resources' }).waitFor({ state: 'attached' })
  // The page has to be complete before the network is slowed down.
  await expect.poll(driveOf(page).crumbs).toEqual(['My Drive'])
  const network = await page.context().newCDPSession(page)
  await network.send('Network.enable')
  // At 50,000 bytes a second the 20,000,000 bytes below take about 400 seconds, so the upload is
  // still running when it is cancelled. Downloads stay unlimited with -1.
  await network.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: 0,
    downloadThroughput: -1,
    uploadThroughput: 50_000,
  })
  await uploads.drop({ 'Film.mp4': 20_000_000 })
  await uploads.row('Film.mp4').getByRole('progressbar').waitFor()
  await expect.poll(asksFirst).toBe(true)
  // It covers nothing of the page.
  const [list, drive] = await Promise.all(
    [uploads.window, page.locator('.ov-drive-page')].map((one) => one.boundingBox()),
  )
  // The page has to end where the window begins, with one pixel allowed for rounding.
  expect(drive!.y + drive!.height).toBeLessThanOrEqual(list!.y + 1)
  await takePicture(page, 'drive/uploads-phone')
  await button(uploads.window, 'Collapse').click()
  await uploads.row('Film.mp4').waitFor({ state: 'detached' })
  await button(uploads.window, 'Expand').click()
  await button(uploads.window, 'Cancel Film.mp4').click()
  // The cancelled film was the only upload, so the window goes with it, and leaving no longer
  // asks.
  await uploads.window.waitFor({ state: 'detached' })
  await expect.poll(asksFirst).toBe(false)
})

scenario('a file whose stick has been drawn out is named, and the others go on', async ({ visit, tolerate }) => {
  tolerate(/ERR_(INTERNET_DISCONNECTED|FILE_NOT_FOUND)/)
  const page = await visit({ as: 'teacher', route: 'drive' })
  const uploads = uploadsOn(page)
  const [gone, kept] = ['Sun.svg', 'Moon.svg'].map((name) => join(folder, name)) as [string, string]
  // These are written to disk because one has to vanish after it was chosen, which content handed
  // over from memory could not do.
  await Promise.all([gone, kept].map((path) => writeFile(path, PICTURE)))
  // The wait for the chooser starts before the click, or its event could be missed.
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), button(page, 'Upload').click()])
  // Offline comes before the choice so that neither file gets through. Sun.svg is removed once the
  // page is trying again, and the network then returns to one missing file and one good one.
  await page.context().setOffline(true)
  await chooser.setFiles([gone, kept])
  await page.getByText('Trying again').waitFor()
  await rm(gone)
  await page.context().setOffline(false)
  await uploads.until('Sun.svg', 'This file is no longer there.')
  await uploads.until('Moon.svg', 'Uploaded')
})

scenario('slides stay a file without LibreOffice, and with it become a lesson that opens', async ({ visit }) => {
  // Starts without a converter, whatever was set before, so that the first import fails and leaves
  // the slides as a file.
  converters.office = undefined
  const page = await visit({ as: 'teacher', route: 'drive' })
  const [drive, uploads] = [driveOf(page), uploadsOn(page)]
  const importSlides = fromNewMenu(page, 'Import a lesson', 'From slides')
  await drive.row('Science').waitFor()
  await uploads.choose(importSlides, { name: 'Clouds.pptx', content: await standInSlides() })
  await uploads.until('Clouds.pptx', NO_OFFICE)
  await drive.details.getByText(NO_OFFICE).waitFor()
  await drive.details.getByRole('link', { name: 'Download' }).waitFor()
  await takePicture(page, 'drive/import-failed')
  await button(uploads.window, 'Dismiss Clouds.pptx').click()

  // The running server has a converter from here on. The file was kept after the failed import, so
  // it can be converted without uploading it again.
  converters.office = await standInOffice(folder)
  await button(drive.details, 'Convert to lesson').click()
  await uploads.until('Clouds.pptx', "Each slide is a picture, and can't be edited.")
  await button(drive.details, 'Play').waitFor()
  // The name promises slides but the content is plain text, so reading fails, and no half-made
  // lesson may be left in the list.
  await uploads.choose(importSlides, { name: 'Letter.pptx', content: 'Dear class' })
  await uploads.until('Letter.pptx', "This file can't be read.")
  expect(await drive.row('Letter').count()).toBe(0)
  await uploads.close()

  await drive.select('Clouds')
  await drive.details.getByRole('tab', { name: /Cards\s*12/ }).waitFor()
  await button(drive.details, 'Edit lesson').click()
  await thumbnail(page, 2).waitFor()
  await page.getByRole('main').locator('img[src*=resourceId]').first().waitFor()
})

scenario('a table of questions becomes an assessment, and the row that was left out is named', async ({ visit }) => {
  const page = await visit({ as: 'teacher', route: 'drive' })
  const [drive, uploads] = [driveOf(page), uploadsOn(page)]
  // The third question has no correct letter. With the heading as row 1 it stands in row 4, which
  // the message names, and four of the five questions remain.
  const content = 'question;correct;A;B\nOne?;A;yes;no\nTwo?;B;yes;no\nThree?;;yes;no\nFour?;A;yes;no\nFive?;B;yes;no'
  await drive.row('Science').waitFor()
  await uploads.choose(fromNewMenu(page, 'Import questions', 'Multiple choice (CSV)'), { name: 'Check.csv', content })
  await uploads.until('Check.csv', 'Row 4 has no letter')
  await drive.select('Check')
  await drive.details.getByRole('tab', { name: /Questions\s*4/ }).click()
  await drive.details.getByText('Five?').waitFor()
  await takePicture(page, 'drive/import-questions')
  // The link opens a new tab, so the wait for that page has to begin together with the click.
  const [help] = await Promise.all([page.context().waitForEvent('page'), uploads.window.getByRole('link').click()])
  await help.getByText('question,correct,A,B,C').waitFor()
})
