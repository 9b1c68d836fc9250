import { afterAll } from 'vitest'
import { startStandInCloud } from '#tenant-server/src/resources/drive/outside/standInCloud.ts'
import { startTestServer } from '#tenant-server/src/testServer.ts'
import { driveOf } from '../support/drivePage.ts'
import { expect, PASSWORD, scenario } from '../support/harness.ts'

const cloud = await startStandInCloud()
afterAll(cloud.close)
scenario.override('moreOptions', {
  driveSources: { ...cloud.sources, userRepositories: true },
  privateHosts: ['127.0.0.1', 'localhost'],
})

scenario('a cloud drive connects and lists, and its revoked token brings back the connect view', async ({ visit }) => {
  const page = await visit({ as: 'teacher2', route: 'drive' })
  const drive = driveOf(page)
  await drive.folder('Dropbox').click()
  await page.getByRole('button', { name: 'Connect', exact: true }).click()
  await expect.poll(drive.names).toEqual(['Maths', 'Moon.svg'])
  await drive.select('Moon.svg')
  await drive.details.getByRole('button', { name: 'Add to My Drive' }).click()
  await page.getByText('"Moon.svg" was added to My Drive.').waitFor()
  await drive.details.getByRole('button', { name: 'Add to My Drive' }).click()
  await page.getByRole('alertdialog', { name: 'This name is in use' }).getByRole('button', { name: 'No' }).click()

  cloud.revoke()
  await drive.row('Maths').getByText('Maths').click()
  await page.getByText('The connection to Dropbox was lost.').waitFor()
  await page.getByRole('button', { name: 'Connect', exact: true }).waitFor()
  await drive.folder('My Drive').click()
  await expect.poll(drive.names).toEqual(['Moon.svg'])
})

scenario('pictures come from a drive on another server, and from the web', async ({ visit, tolerate }) => {
  const other = await startTestServer()
  const page = await visit({ as: 'admin', route: 'drive' })
  const drive = driveOf(page)
  await drive.folder('Another Orvanta server').click()
  await page.getByLabel('Server address').fill(other.url)
  await page.getByLabel('User name').fill('teacher')
  await page.getByLabel('Password', { exact: true }).fill(PASSWORD)
  await page.keyboard.press('Enter')
  await drive.row('Science').getByText('Science').click()
  await drive.select('The water cycle')
  await drive.details.getByRole('button', { name: 'Add to My Drive' }).click()
  await page.getByRole('button', { name: 'Add here' }).click()
  await page.getByText('"The water cycle" was added').waitFor()

  await page.getByRole('button', { name: /^Source:/ }).click()
  await page.getByRole('menuitem', { name: 'Web images' }).click()
  tolerate(/eclipse\.svg/)
  await page.getByPlaceholder('Search in Web images').fill('moon eclipse')
  await page.keyboard.press('Enter')
  await drive.select('eclipse')
  await drive.row('moon').getByTitle('Select moon').click()
  await drive.details.getByRole('heading', { name: '2 selected items' }).waitFor()
  const leave = () => page.keyboard.press('Escape')
  await page.route('**/drive/addFromWeb', (route) => leave().then(() => route.continue()), { times: 1 })
  await drive.details.getByRole('button', { name: 'Add to My Drive' }).click()
  await page.getByText('"moon" was added').waitFor()
  await page.getByText('This address did not answer.').waitFor()
  await drive.details.getByRole('heading', { name: 'eclipse' }).waitFor()
  await drive.folder('My Drive').click()
  await expect.poll(drive.names).toEqual(expect.arrayContaining(['moon', 'The water cycle']))
})
