/*
 * Hands a class with a connected phone from one teacher to a colleague at the same board. The
 * phone joins while the first teacher is signed in; the colleague then opens the class on a
 * laptop, which must change nothing, and afterwards signs in at the wheel, where the count must
 * still be 1. The phone is not touched in between, so its last check shows that it did not have to
 * join again.
 */
import { addTeacher } from '#tenant-server/src/resources/classes/teachers.ts'
import { PASSWORD } from '../support/harness.ts'
import { launchBrowser } from '../support/launchBrowser.ts'
import { joinClass } from '../support/learners.ts'
import { expect } from '../support/shellHarness.ts'
import { pressOnWheel, schoolScenario, signInFor } from '../support/whiteboardHarness.ts'

schoolScenario(
  'a class’s phones stay with the board’s teacher, and follow the colleague who comes after her there',
  async ({ school, openShell, findPage }) => {
    const idOf = (login: string) => school.db.one<{ id: string }>('SELECT id FROM account WHERE login = ?', login)!.id
    const { id: classId } = school.db.one<{ id: string }>("SELECT id FROM class WHERE code = 'MATH5'")!
    // The second account has to be a teacher of the class before it can find the class in its own
    // list.
    addTeacher(school.db, classId, idOf('teacher2'))
    await openShell(school.url)
    const wheel = await findPage('wheel')
    await signInFor(wheel, 'Class')
    await wheel.getByText('Maths 5B').click()
    const strip = await findPage('connections')
    await strip.getByText('MATH5').waitFor()
    const browser = await launchBrowser({ full: false })
    // This browser is launched by the story itself, so it is closed in `finally`, also when a step
    // fails.
    try {
      const phone = await browser.newPage({ viewport: { width: 390, height: 844 }, locale: 'en-US' })
      await joinClass(phone, school.remoteUrl, 'MATH5', 'Dana Haddad')
      await strip.getByText('Students: 1').waitFor()

      // A context of its own keeps the colleague's cookies apart from the phone's.
      const laptop = await browser.newContext()
      const page = await laptop.newPage()
      // page.request shares cookies with its context, so this login also holds for the page opened
      // next.
      await page.request.post(`${school.url}/fundara/login/submit`, {
        data: { userId: 'teacher2', password: PASSWORD },
      })
      await page.goto(`${school.url}/orvanta/#!/class/${classId}`)
      await page.getByText('Maths 5B').first().waitFor()
      // isVisible answers at once, without waiting: the count must still stand when the
      // colleague's page has loaded.
      expect(await strip.getByText('Students: 1').isVisible()).toBe(true)

      await wheel.getByRole('button', { name: 'Close the wheel' }).click()
      await pressOnWheel(wheel, 'Menu')
      await wheel.getByText('Sign out').click()
      await pressOnWheel(wheel, 'Class')
      await wheel.getByRole('button', { name: 'Sign in' }).click()
      await wheel.getByLabel('User name').fill('teacher2')
      await wheel.getByRole('textbox', { name: 'Password' }).fill(PASSWORD)
      await wheel.getByRole('button', { name: 'Sign in' }).click()
      await wheel.getByText('Maths 5B').click()
      await wheel.getByText('Connected students: 1').waitFor()
      await phone.getByText('You’re in, Dana Haddad').waitFor()
    } finally {
      await browser.close()
    }
  },
)
