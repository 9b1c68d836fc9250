/*
 * Imports classes from Google Classroom and syncs one of them, against a server started here for
 * the whole file and closed after it. The scenario changes that server's courses and its `failure`
 * directly, and then watches what the teacher's page makes of it.
 */
import { afterAll } from 'vitest'
import { startStandInClassroom } from '#tenant-server/src/resources/googleClassroom/standInClassroom.ts'
import { classPageOf } from '../support/classPage.ts'
import { expect, scenario, takePicture } from '../support/harness.ts'

const google = await startStandInClassroom()
afterAll(google.close)
scenario.override('moreOptions', google.options)

scenario('a teacher imports her Google classes and syncs one', async ({ visit, onTestFinished }) => {
  const page = await visit({ as: 'teacher', route: 'class' })
  const { button, open, roster, heading, node } = classPageOf(page)
  const beginImport = async () => {
    await button('New class').click()
    await page.getByRole('menuitem', { name: 'Import from Google Classroom' }).click()
  }
  await open('Reading Club', 'Roster')
  await beginImport()
  await button('Cancel').click()
  await heading('Roster').waitFor()

  await beginImport()
  await button('Connect Google Classroom').click()
  await page.getByText('2 classes to import').waitFor()
  await takePicture(page, 'classes/importing')
  await button('Import classes').click()
  await node('Drama').waitFor()
  await heading('Roster').waitFor()
  await open('Biology', 'Roster')
  await expect.poll(roster).toEqual(['Ivo Berg', 'Amara Novak', 'Zoe Quinn'])

  const { students } = google.courses[0]!
  // Zoe Quinn leaves the course at the source only, so the next sync that succeeds has someone to
  // remove.
  const zoe = students.pop()!
  google.failure = { path: /courses/, status: 503 }
  // Registered before the steps that may fail, so the shared server gets its student back and
  // stops failing however the scenario ends.
  onTestFinished(() => {
    students.push(zoe)
    google.failure = undefined
  })
  await button('Sync class').click()
  await page.getByText('The class could not be synced.').waitFor()
  // A sync that fails must leave the roster as it was: still three, although the course now has
  // two.
  expect(await roster()).toHaveLength(3)
  google.failure = undefined
  await button('Sync class').click()
  await page.getByText('The class is up to date.').waitFor()
  await expect.poll(roster).toEqual(['Ivo Berg', 'Amara Novak'])
})
