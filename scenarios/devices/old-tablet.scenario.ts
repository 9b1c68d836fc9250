/*
 * Takes devices with old browsers through the app: a student's tablet in a class session, a
 * teacher's tablet in the drive, and a phone that is turned away. They open on a blank page, so
 * that makeOld or the init script is applied before anything of the school loads.
 */
import { makeOld } from '../support/devices/makeOld.ts'
import { driveOf } from '../support/drivePage.ts'
import { expect, scenario, takePicture } from '../support/harness.ts'
import { joinClass } from '../support/learners.ts'
import { presentToClass, sendCard } from '../support/presenting.ts'

scenario('a student joins and takes part with an old tablet', async ({ school, visit }) => {
  const board = await visit({ as: 'teacher' })
  const tablet = await visit({ screen: 'tablet', touch: true, address: 'about:blank' })
  await makeOld(tablet)
  const lesson = school.db.one<{ id: string }>("SELECT object_id AS id FROM drive_entry WHERE name = 'Fractions'")!
  await presentToClass(board, school, lesson.id)
  await joinClass(tablet, school.remoteUrl, 'MATH5', 'Elias Sorensen')
  // The card is sent after the tablet has joined, so it has to reach a student who is already
  // waiting.
  await sendCard(board)
  await tablet.locator('.ov-card-stage').waitFor()
  await takePicture(tablet, 'devices/old tablet')
})

scenario('a teacher reaches every entry of a menu with an old tablet', async ({ school, visit, signIn }) => {
  const tablet = await visit({ address: 'about:blank', touch: true })
  await makeOld(tablet)
  await signIn(tablet, 'teacher')
  await tablet.goto(`${school.url}/orvanta/#!/drive`)
  const { select, act } = driveOf(tablet)
  await select('Fractions')
  await act('Preview')
})

scenario('who comes with a browser that is no longer served reads that', async ({ school, visit }) => {
  const phone = await visit({ screen: 'phone', address: 'about:blank' })
  await phone.addInitScript(() => {
    // With this answer to whatever is asked, the page must take the browser for one that lacks
    // what it needs.
    CSS.supports = () => false
  })
  // It stops loading the rest.
  await phone.goto(`${school.url}/student`, { waitUntil: 'commit' })
  await phone.getByRole('heading', { name: 'This browser is too old for Orvanta' }).waitFor()
  expect(await phone.getByRole('alert').textContent()).toContain('Safari 15.6')
  await takePicture(phone, 'devices/too old')
})
