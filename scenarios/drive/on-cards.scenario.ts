/*
 * Two browser scenarios bring uploaded material onto a lesson card and check that it works there.
 * Both store a lesson on the server, open it in the builder, insert through the panel and poll the
 * stored cards until the new component has arrived. The first then exports the lesson and imports
 * it again through the drive, where the preview has to page through the document. The second goes
 * from the builder to the stage, where the widget's script has to run.
 */
import { numberedPdf, zipOf } from '#tenant-server/src/resources/imports/testImports.ts'
import { button, openBuilder, panelOn, text, untilSaved } from '../support/builderPage.ts'
import { driveOf } from '../support/drivePage.ts'
import { expect, scenario, takePicture } from '../support/harness.ts'
import { cardOn, openStage, storedCards, storeLesson } from '../support/stagePage.ts'
import { uploadsOn } from '../support/uploadsWindow.ts'

scenario(
  'a PDF is uploaded in the builder and paged through on its card, also after a trip as a file',
  async ({ visit }) => {
    const page = await visit({ as: 'teacher' })
    const [drive, uploads, panel] = [driveOf(page), uploadsOn(page), panelOn(page)]
    const lesson = await storeLesson(page, [text('title', 'Rain')])
    await openBuilder(page, lesson)
    await button(page, 'Insert').click()
    await panel.getByText('Science').waitFor()
    const rain = { name: 'Rain.pdf', content: numberedPdf(2) }
    // Choosing gives back whether the file chooser takes several files, and the one in the builder
    // must take a single file.
    expect(await uploads.choose(() => button(panel, 'Upload').click(), rain), 'takes several').toBe(false)
    await uploads.until('Rain.pdf', 'Uploaded')
    await uploads.close()
    await takePicture(page, 'drive/upload-in-builder')
    await button(panel, 'Insert in new card').click()
    // Index 1 is the new card, as the lesson was stored with one card at index 0. Until the save
    // arrives the optional chaining gives undefined, so the poll goes on instead of throwing.
    await expect.poll(async () => (await storedCards(page, lesson))[1]?.components[0]?.type).toBe('document')
    // The export is asked of the server, so it must not start while the builder still has
    // something to save.
    await untilSaved(page)

    const exported = await page.request.get(new URL(`/fundara/lesson/export?lessonId=${lesson}`, page.url()).href)
    await page.goto(new URL('/orvanta/#!/drive', page.url()).href)
    await drive.folder('Science').click()
    await drive.row('The water cycle').waitFor()
    await uploads.choose(() => button(page, 'Upload').click(), { name: 'Back.ovl', content: await exported.body() })
    await uploads.until('Back.ovl', 'Imported')
    await uploads.close()
    await drive.select('On stage')
    await drive.act('Preview')
    const dialog = page.getByRole('dialog', { name: 'On stage' })
    await button(dialog, 'Next').click()
    // The first Next turned from the title card to the document's card; this one is looked up
    // inside the document and turns its page.
    await button(dialog.locator('.ov-card-document'), 'Next').click()
    const shown = dialog.getByRole('img', { name: 'Page 2 of 2' })
    // An image has a naturalHeight of 0 until it has loaded, so this waits for the picture itself
    // and not just for its element.
    await expect.poll(() => shown.evaluate((picture: HTMLImageElement) => picture.naturalHeight)).toBe(1920)
    await takePicture(page, 'drive/document-on-card')
  },
)

scenario('the school’s widget is put on a card, and runs there', async ({ visit, school }) => {
  const admin = await visit({ as: 'admin' })
  // The script works out the sum, so "Rolled 6" can be read on the stage only if it ran; the
  // source holds just 2 + 4.
  const buffer = await zipOf({ 'index.html': '<script>document.write("Rolled ", 2 + 4)</script>' })
  const multipart = { file: { name: 'Dice.zip', mimeType: 'application/zip', buffer } }
  await admin.request.post(`${school.url}/fundara/resource/upload`, { multipart })

  const page = await visit({ as: 'teacher' })
  const lesson = await storeLesson(page, [text('chance', 'Chance')])
  await openBuilder(page, lesson)
  await button(page, 'Toolbox').click()
  await page.getByText('Widgets', { exact: true }).click()
  await panelOn(page).getByText('Dice', { exact: true }).click()
  await button(panelOn(page), 'Insert').click()
  // The widget joins the card that is there already: component 0 is the stored text, so it becomes
  // component 1.
  await expect.poll(async () => (await storedCards(page, lesson))[0]?.components[1]?.type).toBe('widget')
  await openStage(page, lesson, 'present')
  await cardOn(page).frameLocator('iframe').getByText('Rolled 6').waitFor()
})
