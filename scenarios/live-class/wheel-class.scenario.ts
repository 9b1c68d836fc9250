/*
 * Plays one live class end to end: a teacher runs it from the wheel in the shell, and browser
 * phones join over the school's remote address. The fixtures build on each other, the school first
 * and then a browser whose phones sign in to it. The scenario is a single chain, in which each
 * step needs the state left by the one before. What the teacher does is checked on both sides, on
 * the wheel and the strip as well as on the phones.
 */
import { expect, findBarriers, PASSWORD, takePicture } from '../support/harness.ts'
import { launchBrowser } from '../support/launchBrowser.ts'
import { enterCode, giveName, joinClass, pictureWidths } from '../support/learners.ts'
import { StorySchool } from '../support/StorySchool.ts'
import { openPanel, shellScenario, takePicture as takeDisplay } from '../support/shellHarness.ts'

const story = shellScenario
  .extend('school', async ({ task: _ }, { onCleanup }) => {
    const school = await StorySchool.open({ write: () => {} })
    // Registered as soon as the school is open, so that it is closed even when the scenario fails
    // halfway.
    onCleanup(() => school.close())
    return school
  })
  /** A student's phone, which reaches the school by its name. */
  .extend('openPhone', async ({ school }, { onCleanup }) => {
    const browser = await launchBrowser({ full: false })
    onCleanup(() => browser.close())
    return async (login?: string) => {
      // A page opened straight from the browser gets a context of its own, so the phones share no
      // cookies and can hold different logins.
      const phone = await browser.newPage({ viewport: { width: 390, height: 844 }, locale: 'en-US' })
      // Without a login the phone comes back blank, and the caller has to open an address on it.
      if (!login) return phone
      await phone.goto(`${school.remoteUrl}/student`)
      await phone.getByRole('link', { name: 'Sign in' }).click()
      // The first textbox is only the login once the password field is there; before that it could
      // be a field of the page being left.
      await phone.locator('input[type=password]').waitFor()
      await phone.getByRole('textbox').first().fill(login)
      await phone.locator('input[type=password]').fill(PASSWORD)
      await phone.locator('input[type=password]').press('Enter')
      // The sign-in leads back.
      await phone.getByRole('textbox', { name: 'Class code' }).waitFor()
      return phone
    }
  })

story(
  'a teacher opens a class from the wheel, sends the screen, pauses and ends it',
  async ({ school, openShell, findPage, openPhone, display, desktopColor }) => {
    await openShell(school.url)
    const wheel = await findPage('wheel')
    await openPanel(wheel, 'Class')
    await wheel.getByRole('button', { name: 'Sign in' }).click()
    await wheel.getByRole('button', { name: 'Save' }).click()
    await wheel.getByLabel('User name').fill('teacher')
    await wheel.getByRole('textbox', { name: 'Password' }).fill(PASSWORD)
    await wheel.getByRole('button', { name: 'Sign in' }).click()
    await wheel.getByText('Maths 5B').click()
    const strip = await findPage('connections')
    await strip.getByText('MATH5').waitFor()
    // Samples one point under the strip: white while the strip is up, and the desktop's own colour
    // again once the class has ended.
    const stripColor = () => display.colors([1000, 8])
    await expect.poll(stripColor).toEqual(['#ffffff'])

    const [student, dana] = await Promise.all([openPhone('student1'), openPhone()])
    // Typed in small letters on purpose: the strip shows MATH5, and both spellings have to lead
    // into the same class.
    await joinClass(student, school.remoteUrl, 'math5')
    await enterCode(dana, school.remoteUrl, 'MATH5')
    await dana.getByText('Choose your name').waitFor()
    expect(await findBarriers(dana)).toEqual([])
    await takePicture(dana, 'live class/choosing a name')
    await giveName(dana, 'Dana Haddad')
    await dana.getByText('You’re in, Dana Haddad').waitFor()
    await strip.getByText('Students: 2').waitFor()
    await wheel.getByText('Connected students: 2').waitFor()
    expect(await findBarriers(dana)).toEqual([])
    await takePicture(dana, 'live class/waiting')
    await takeDisplay(display, wheel, 'live class wheel session')

    // Works only while exactly two students are connected, because it waits for the count 2; the
    // last call therefore comes before the third phone joins.
    const changeTo = async (item: string) => {
      await wheel.getByRole('button', { name: 'Close the wheel' }).click()
      await wheel.locator('.icon-count').getByText('2').waitFor()
      await wheel.getByRole('menuitem', { name: item }).click()
    }
    await changeTo('Send')
    await takeDisplay(display, wheel, 'live class wheel send')
    await wheel.getByRole('button', { name: 'Screen' }).click()
    for (const phone of [student, dana])
      await expect.poll(() => pictureWidths(phone), { timeout: 30_000 }).toEqual([1280])
    await takePicture(dana, 'live class/the screen')

    await changeTo('Class')
    await wheel.getByRole('button', { name: 'Pause session' }).click()
    // Joins during the pause, so it must show the pause at once without having seen the screen.
    const late = await openPhone('student2')
    await joinClass(late, school.remoteUrl, 'MATH5')
    const phones = [student, dana, late]
    for (const phone of phones) await phone.getByText('Paused. Look at your teacher.').waitFor()
    await takePicture(dana, 'live class/paused')
    await wheel.getByRole('button', { name: 'Resume session' }).click()
    await late.getByText('Paused.').waitFor({ state: 'hidden' })
    // Nothing is sent again after the pause, so resuming alone has to bring the latecomer the
    // picture.
    await expect.poll(() => pictureWidths(late)).toEqual([1280])

    await wheel.getByRole('button', { name: 'End session' }).click()
    // The question repeats the button's name, and last() takes the one further down the document.
    await wheel.getByRole('button', { name: 'End session' }).last().click()
    for (const phone of phones) await phone.getByText('The class has ended').waitFor()
    await late.getByRole('button', { name: 'Exit' }).click()
    await late.getByRole('textbox', { name: 'Class code' }).waitFor()
    await expect.poll(stripColor).toEqual([desktopColor])
  },
)
