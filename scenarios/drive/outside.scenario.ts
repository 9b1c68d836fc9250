/*
 * The drive is connected to sources beyond the school: a cloud started here for all scenarios, a
 * second test server started by each scenario that needs one, and a search for web images. The
 * cloud has to run before the server options are set, because they contain its sources. Each
 * scenario looks through a source, adds something to My Drive and checks what became of it there.
 * What is added has to hold by itself, while a lost connection or a failed address is reported on
 * the page.
 */
import type { Page } from 'playwright-core'
import { afterAll } from 'vitest'
import { startStandInCloud } from '#tenant-server/src/resources/drive/outside/standInCloud.ts'
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import { storeLesson } from '#tenant-server/src/resources/lessons/storeLesson.ts'
import { startTestServer } from '#tenant-server/src/testServer.ts'
import { driveOf } from '../support/drivePage.ts'
import { expect, PASSWORD, scenario } from '../support/harness.ts'

/**
 * Awaited at the top level, since the options below read the cloud's sources as soon as they are
 * built.
 */
const cloud = await startStandInCloud()
afterAll(cloud.close)
// userRepositories stands after the spread, so it stays true whatever the cloud's sources contain.
scenario.override('moreOptions', {
  driveSources: { ...cloud.sources, userRepositories: true },
  privateHosts: ['127.0.0.1', 'localhost'],
})

scenario('a cloud drive connects and lists, and its revoked token brings back the connect view', async ({ visit }) => {
  const page = await visit({ as: 'teacher2', route: 'drive' })
  const drive = driveOf(page)
  await drive.folder('Dropbox').click()
  await page.getByRole('button', { name: 'Connect', exact: true }).click()
  // The comparison covers order and length too: the folder comes before the file, and nothing else
  // is listed.
  await expect.poll(drive.names).toEqual(['Maths', 'Moon.svg'])
  await drive.select('Moon.svg')
  await drive.details.getByRole('button', { name: 'Add to My Drive' }).click()
  await page.getByText('"Moon.svg" was added to My Drive.').waitFor()
  // The same file is added once more to meet its own name in My Drive. The answer No must leave
  // one Moon.svg, which the last check of the scenario relies on.
  await drive.details.getByRole('button', { name: 'Add to My Drive' }).click()
  await page.getByRole('alertdialog', { name: 'This name is in use' }).getByRole('button', { name: 'No' }).click()

  // Nothing on the page changes at this moment; the loss comes to light with the next step, when
  // Maths is opened.
  cloud.revoke()
  await drive.row('Maths').getByText('Maths').click()
  await page.getByText('The connection to Dropbox was lost.').waitFor()
  await page.getByRole('button', { name: 'Connect', exact: true }).waitFor()
  await drive.folder('My Drive').click()
  await expect.poll(drive.names).toEqual(['Moon.svg'])
})

/**
 * Expects the drive to be open, and returns as soon as Enter is pressed. It doesn't wait for the
 * connection, so callers go on with a step that waits for something in the other server's list.
 */
async function connectTo(page: Page, serverUrl: string): Promise<void> {
  await driveOf(page).folder('Another Orvanta server').click()
  await page.getByLabel('Server address').fill(serverUrl)
  await page.getByLabel('User name').fill('teacher')
  await page.getByLabel('Password', { exact: true }).fill(PASSWORD)
  await page.keyboard.press('Enter')
}

scenario(
  'a lesson on another server shows its cards, with a picture that comes through the own school, and plays once it is added',
  async ({ visit, school }) => {
    const other = await startTestServer()
    // The id is read from the other server's database and the address made from it is relative, so
    // the picture has to be fetched from that server although the page belongs to the school.
    const fileId = other.db.value<string>("SELECT object_id FROM drive_entry WHERE name = 'The water cycle'")
    const url = `/fundara/resource/downloadResourceFile?resourceId=${fileId}`
    const picture = { type: 'image', blob: { url }, styles: { left: 0, top: 0, width: 800, height: 600 } }
    storeLesson(actorFor(other.db, 'teacher'), { name: 'Rain', cards: [{ type: 'TEACHER', components: [picture] }] })

    const page = await visit({ as: 'teacher2', route: 'drive' })
    const drive = driveOf(page)
    await connectTo(page, other.url)
    await drive.select('Rain')
    const shown = drive.details.locator('.ov-card-previewer__card img')
    // A picture that is still loading or broken has a naturalWidth of 0, so a greater value shows
    // that its content came through.
    await expect.poll(() => shown.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)
    expect(await shown.getAttribute('src')).toContain(`${school.url}/fundara/resource/outsideFile/`)
    const play = drive.details.getByRole('button', { name: 'Play', exact: true })
    // Counting doesn't wait, so it comes after the picture has loaded; earlier, a panel that was
    // still empty would give 0 as well.
    expect(await play.count()).toBe(0)

    await drive.details.getByRole('button', { name: 'Add to My Drive' }).click()
    await page.getByRole('button', { name: 'Add here' }).click()
    await page.getByText('"Rain" was added').waitFor()
    await drive.folder('My Drive').click()
    // Science stands in the other server's list. Once its row is gone, that list has been
    // replaced, and Rain below is the added lesson and not the outside one of the same name.
    await drive.row('Science').waitFor({ state: 'detached' })
    await drive.select('Rain')
    // A locator looks anew each time it is used, so the one that counted 0 above can find the
    // button now.
    await play.waitFor()
    await expect.poll(() => shown.getAttribute('src')).not.toContain('outsideFile')
  },
)

scenario('pictures come from a drive on another server, and from the web', async ({ visit, tolerate }) => {
  const other = await startTestServer()
  const page = await visit({ as: 'admin', route: 'drive' })
  const drive = driveOf(page)
  await connectTo(page, other.url)
  await drive.row('Science').getByText('Science').click()
  await drive.select('The water cycle')
  await drive.details.getByRole('button', { name: 'Add to My Drive' }).click()
  await page.getByRole('button', { name: 'Add here' }).click()
  await page.getByText('"The water cycle" was added').waitFor()

  await page.getByRole('button', { name: /^Source:/ }).click()
  await page.getByRole('menuitem', { name: 'Web images' }).click()
  // Of the two pictures chosen below, eclipse is the one that can't be fetched, so errors that
  // name it are allowed before the search brings it up.
  tolerate(/eclipse\.svg/)
  await page.getByPlaceholder('Search in Web images').fill('moon eclipse')
  await page.keyboard.press('Enter')
  await drive.select('eclipse')
  await drive.row('moon').getByTitle('Select moon').click()
  await drive.details.getByRole('heading', { name: '2 selected items' }).waitFor()
  const leave = () => page.keyboard.press('Escape')
  // Escape is pressed while the request is held back, so the answer comes after the person has
  // turned away. With times set to 1, later requests pass untouched.
  await page.route('**/drive/addFromWeb', (route) => leave().then(() => route.continue()), { times: 1 })
  await drive.details.getByRole('button', { name: 'Add to My Drive' }).click()
  await page.getByText('"moon" was added').waitFor()
  await page.getByText('This address did not answer.').waitFor()
  // One of two succeeded: moon was added, and the selection shrinks from two items to eclipse, the
  // one that is still to be dealt with.
  await drive.details.getByRole('heading', { name: 'eclipse' }).waitFor()
  await drive.folder('My Drive').click()
  await expect.poll(drive.names).toEqual(expect.arrayContaining(['moon', 'The water cycle']))
})
