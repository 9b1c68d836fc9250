/*
 * Connects a class from the header's dialog and follows who is in it: phones, handsets that answer
 * through a relay, and a colleague who takes the class over. The first story goes through the
 * dialog from an empty class to a presented lesson. The second opens the same class for two
 * teachers in turn and passes it to and fro, while the student's phone stays joined throughout.
 */
import { addTeacher } from '#tenant-server/src/resources/classes/teachers.ts'
import { boardStory } from '../support/boardStory.ts'
import { expect, findBarriers, takePicture } from '../support/harness.ts'
import { joinClass } from '../support/learners.ts'

boardStory(
  'a teacher connects a class from the header, names a handset and presents a recent lesson',
  async ({ school, visit, relay }) => {
    // The relay has to know its handsets before the page connects; number 42 is the one that
    // answers below.
    relay.handsets = [42, 43]
    const page = await visit({ as: 'teacher', route: '' })
    const dialog = page.getByRole('dialog')
    await page.getByRole('button', { name: 'Connected class' }).click()
    await dialog.getByText('No students yet').waitFor()
    await dialog.getByRole('button', { name: 'Change class' }).click()
    await dialog.getByText('Maths 5B').waitFor()
    await takePicture(page, 'live class/changing the class')
    await dialog.getByText('Maths 5B').click()
    // The open dialog hides the rest of the page from the accessibility tree, so the header's
    // button is found only with includeHidden.
    await page.getByRole('button', { name: 'Connected class: Maths 5B', includeHidden: true }).waitFor()
    const back = dialog.getByRole('button', { name: 'Back to connected class' })
    // Focus must land on the way back once the class is chosen, because the next step presses
    // Enter without clicking anything first.
    await expect.poll(() => back.evaluate((button) => button === document.activeElement)).toBe(true)
    await page.keyboard.press('Enter')
    await dialog.getByText('Class code: MATH5').waitFor()

    const phone = await visit({ screen: 'phone', address: `${school.remoteUrl}/student` })
    await joinClass(phone, school.remoteUrl, 'MATH5', 'Dana Haddad')
    await dialog.getByRole('button', { name: 'Dana Haddad', exact: true }).waitFor()

    // An answer sent before a page listens at the relay would reach nobody, so a visitor is
    // awaited first.
    await expect.poll(() => relay.visitors.length).toBeGreaterThan(0)
    await dialog.getByText('Connect handsets').click()
    await dialog.getByRole('button', { name: 'Start naming' }).click()
    await dialog.getByRole('button', { name: 'Stop naming' }).waitFor()
    // While naming is on, what a handset sends becomes its name: 42 answers "Ada", and an entry of
    // that name appears.
    relay.send(42, 'questionResponse', 'Ada')
    await dialog.getByRole('button', { name: 'Ada', exact: true }).waitFor()
    await dialog.getByRole('button', { name: 'Stop naming' }).click()
    await dialog.getByText('Fractions').waitFor()
    expect(await findBarriers(page)).toEqual([])
    await takePicture(page, 'live class/the connected class')
    // The width is changed for one picture and then put back, so that the steps after it run on
    // the wide layout again.
    await page.setViewportSize({ width: 390, height: 844 })
    await takePicture(page, 'live class/the connected class on a phone')
    await page.setViewportSize({ width: 1280, height: 800 })

    await dialog.getByText('Fractions').click()
    await page.locator('.ov-lesson-connection-panel').getByText('MATH5').waitFor()
    expect(await phone.getByText('You’re in').isVisible()).toBe(true)
  },
)

boardStory('a teacher takes a class over from the colleague who has left it connected', async ({ school, visit }) => {
  const { id } = school.db.one<{ id: string }>("SELECT id FROM class WHERE code = 'MATH5'")!
  addTeacher(school.db, id, school.db.one<{ id: string }>("SELECT id FROM account WHERE login = 'teacher2'")!.id)
  // Runs the same steps for either teacher and returns the dialog; its page is reached again
  // through dialog.page().
  const connect = async (as: 'teacher' | 'teacher2') => {
    const page = await visit({ as, route: '' })
    const dialog = page.getByRole('dialog')
    await page.getByRole('button', { name: 'Connected class' }).click()
    await dialog.getByRole('button', { name: 'Change class' }).click()
    await dialog.getByText('Maths 5B').click()
    await page.getByRole('button', { name: 'Connected class: Maths 5B', includeHidden: true }).waitFor()
    await dialog.getByRole('button', { name: 'Back to connected class' }).click()
    return dialog
  }
  const room = await connect('teacher')
  const phone = await visit({ as: 'student1', screen: 'phone', remote: true })
  await joinClass(phone, school.remoteUrl, 'MATH5')
  await room.getByRole('button', { name: 'Amara Novak', exact: true }).waitFor()
  // The first teacher goes on into a lesson without ending the class, so the colleague finds it
  // still connected.
  await room.getByText('Fractions').click()

  const next = await connect('teacher2')
  await next.getByText('Maya Lindqvist has connected this class, too.').waitFor()
  expect(await findBarriers(next.page())).toEqual([])
  await takePicture(next.page(), 'live class/a colleague has the class')
  await next.getByRole('button', { name: 'Take over the class' }).click()
  await next.getByRole('button', { name: 'Amara Novak', exact: true }).waitFor()
  // The notice has to go once the class is taken over, or it would name a teacher who no longer
  // holds it.
  await next.getByText('Maya Lindqvist').waitFor({ state: 'detached' })

  // The first board now offers the same button in its lesson panel. Taking the class back must
  // bring the student along: the count is 1 without a new join.
  const corner = room.page().getByRole('complementary', { name: 'Class session' })
  await corner.getByRole('button', { name: 'Take over the class' }).click()
  await corner.locator('[data-count="1"]').waitFor()
  expect(await phone.getByText('You’re in').isVisible()).toBe(true)
})
