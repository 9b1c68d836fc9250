/*
 * Starts the school's server with different arguments on folders of its own and checks what
 * becomes of them. The first scenario follows one folder through several runs, from the
 * administrator's link to a class and a forgotten password, and finally reads the database itself.
 * The other two check that a run is refused where it would create or take over the wrong school. A
 * refused run has no address, and stopping any run answers with what it printed.
 */
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { Store } from '#tenant-server/src/store/Store.ts'
import { temporaryFolder } from '#tenant-server/src/testServer.ts'
import { expect, scenario } from '../support/harness.ts'
import { runSchool } from '../support/runSchool.ts'
import { acceptTerms, setupOf, signInAs } from '../support/setupPage.ts'

async function choosePassword(page: Page, password: string): Promise<void> {
  await page.locator('input[type=password]').first().fill(password)
  await page.locator('input[type=password]').last().fill(password)
  // The wait for the response is set up before Enter is pressed, as a quick answer could otherwise
  // be missed.
  await Promise.all([page.waitForResponse(/password\/reset$/), page.keyboard.press('Enter')])
}

scenario('somebody begins a school, and its first teacher makes a class', async ({ visit }) => {
  const folder = temporaryFolder()
  const first = await runSchool(folder, '--school', 'Hill School')
  await first.stop()
  const { url, link, stop } = await runSchool(folder)
  // The old link is moved to the second run's address, so that it reaches a running server. It
  // must be refused there because of the link itself, not because nobody answers.
  const page = await visit({ address: first.link?.replace(first.url ?? '', url ?? '') })
  const isUsedUp = () => page.getByText('This link has been used or is too old').waitFor()
  await isUsedUp()
  // Going to a blank page first makes the next visit a fresh load. Addresses that differ only
  // after the # would otherwise leave the old page in place.
  await page.goto('about:blank')
  await page.goto(link ?? '')
  await choosePassword(page, 'hilltop77')
  await page.goto('about:blank')
  await page.goto(link ?? '')
  await isUsedUp()

  await page.goto(`${url}/orvanta/#!/login`)
  await signInAs(page, 'admin', 'hilltop77')
  await acceptTerms(page)
  await page.getByRole('button', { name: 'Administrator' }).click()
  await page.getByText('Setup', { exact: true }).click()
  const { create, field, button, heading } = setupOf(page)
  await heading('Staff (1)')
  await create('New staff member')
  const entries = { 'First name': 'Ines', 'User name': 'ines', Email: 'ines@hill.example', Password: 'meadow31' }
  for (const [label, text] of Object.entries(entries)) await field(label).fill(text)
  // Saving stays impossible until the password has been repeated.
  expect(await button('Save').isDisabled()).toBe(true)
  await field('Repeat the password').fill('meadow31')
  await button('Save').click()
  await heading('Staff (2)')

  const teacher = await visit({ address: `${url}/orvanta/#!/login` })
  await signInAs(teacher, 'ines', 'meadow31')
  await acceptTerms(teacher)
  await teacher.getByRole('link', { name: 'Classes', exact: true }).first().click()
  await teacher.getByRole('button', { name: 'New class' }).first().click()
  await teacher.getByLabel('Class name').fill('Art 6')
  await teacher.getByRole('button', { name: 'Create with class code' }).click()
  await teacher.getByRole('heading', { name: 'Roster' }).first().waitFor()
  // The pages leave before the server stops, so that neither keeps asking a server that is gone.
  for (const open of [page, teacher]) await open.goto('about:blank')
  await stop()

  expect(await (await runSchool(folder)).stop()).not.toMatch(/reset-password|demo/)
  // An unknown login resets nothing; the answer names the administrators there are.
  expect(await (await runSchool(folder, '--reset-password', 'ann')).stop()).toContain('The administrators are admin.')
  // The login is "admin", so this also shows that capitals don't matter here.
  const wayIn = await runSchool(folder, '--reset-password', 'Admin')
  await page.goto(wayIn.link ?? '')
  await choosePassword(page, 'hilltop78')
  await page.goto(`${wayIn.url}/orvanta/#!/login`)
  await signInAs(page, 'admin', 'hilltop78')
  await page.getByRole('button', { name: 'Administrator' }).waitFor()
  await page.goto('about:blank')
  await wayIn.stop()
  // Opened only after the last run has stopped, so the file is no longer in the server's use.
  const db = new Store(join(folder, 'school.sqlite'))
  const names = 'SELECT login AS name FROM account UNION SELECT title FROM class UNION SELECT name FROM product'
  const kept = db.all<{ name: string }>(names).map(({ name }) => name)
  db.close()
  // Nothing but the two accounts and the class may be there, so a product or person from the demo
  // would show up. The capital sorts "Art 6" before the lower-case names.
  expect(kept.toSorted()).toEqual(['Art 6', 'admin', 'ines'])
})

scenario('a public address never gets a demo by mistake', async () => {
  // Only the path is made up here. The folder doesn't exist, and the refused run must not create
  // it either.
  const folder = join(temporaryFolder(), 'misspelt')
  const refused = await runSchool(folder, '--public-url', 'https://hill.example')
  expect(refused.url).toBeUndefined()
  expect(await refused.stop()).toContain('There is no school in')
  expect(existsSync(folder)).toBe(false)
})

scenario('the demo’s folder isn’t made a school of one’s own', async () => {
  const folder = temporaryFolder()
  // A run without a school's name fills the empty folder with the demo, which the next run then
  // has to recognise.
  await (await runSchool(folder)).stop()
  const refused = await runSchool(folder, '--school', 'Hill School')
  expect(refused.url).toBeUndefined()
  expect(await refused.stop()).toContain('Name another folder with --data')
})
