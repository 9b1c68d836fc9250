/*
 * Takes two kinds of drive entries through what is special to them: an activity that leaves as a
 * file and returns by upload, and a rubric that is printed. What comes out at one end, a download
 * or the printed text, is caught in the test and compared with what the drive shows.
 */
import { readFile } from 'node:fs/promises'
import { button } from '../support/builderPage.ts'
import { driveOf } from '../support/drivePage.ts'
import { gameOn } from '../support/games.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'
import { uploadsOn } from '../support/uploadsWindow.ts'

scenario('an activity is downloaded, dropped into another folder and played from there', async ({ visit }) => {
  const page = await visit({ as: 'teacher', route: 'drive' })
  const [drive, uploads] = [driveOf(page), uploadsOn(page)]
  await drive.select('Animals in French')
  // Waiting for the download starts before the click, as an event that fires earlier would be
  // missed.
  const [download] = await Promise.all([page.waitForEvent('download'), drive.act('Download')])
  const name = download.suggestedFilename()

  // The drop goes to the open folder, so Homework has to be showing its own rows first.
  await drive.folder('Homework').click()
  await drive.row('Explaining a calculation').waitFor()
  await uploads.drop({ [name]: await readFile(await download.path()) })
  await uploads.until(name, 'Imported')
  await uploads.close()
  await drive.select('Animals in French')
  await drive.details.getByText('Flash cards').waitFor()
  expect(await findBarriers(page)).toEqual([])
  await takePicture(page, 'drive/preview-activity')

  await button(drive.details, 'Play').click()
  // The class already has the focus when the question opens, so Enter alone starts the game.
  await page.getByRole('alertdialog').locator('button:focus', { hasText: 'Maths 5B' }).waitFor()
  await page.keyboard.press('Enter')
  await gameOn(page).waitFor()
})

scenario('a rubric is printed in the view that its preview shows', async ({ visit }) => {
  const page = await visit({ as: 'teacher' })
  await page.addInitScript(() => {
    window.print = () => Object.assign(top!, { printed: document.body.textContent })
  })
  // The page was loaded before the init script was added. A change after the # wouldn't load it
  // again, so the query makes the address a new one and the replaced print takes effect.
  await page.goto(new URL('/orvanta/?anew#!/drive', page.url()).href)
  const drive = driveOf(page)
  await drive.folder('Homework').click()
  await drive.select('Explaining a calculation')
  await page.getByRole('tab', { name: 'Student Criteria' }).click()
  await drive.act('Print')
  const printed = await (await page.waitForFunction(() => Reflect.get(window, 'printed'))).jsonValue()
  expect(printed).toContain('My amounts are right.')
  expect(printed).not.toContain('Reasoning')
})
