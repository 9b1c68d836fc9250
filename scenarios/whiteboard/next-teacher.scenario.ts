/*
 * Follows the whiteboard through a change of teachers, once by signing out on the wheel and once
 * by another sign-in on the web application's page. In both cases the strokes of the first teacher
 * have to end up in a file named after the whiteboard. Colours read from the display tell whether
 * the board is really on the screen and whether it is blank.
 */
import { button } from '../support/builderPage.ts'
import { PASSWORD } from '../support/StorySchool.ts'
import { expect } from '../support/shellHarness.ts'
import {
  drawStrokes,
  namesIn,
  pressOnWheel,
  schoolScenario,
  signInFor,
  WHITEBOARD,
} from '../support/whiteboardHarness.ts'

// The school isn't used by name, but a fixture is set up only when the story's parameters mention
// it.
schoolScenario(
  'what a teacher has written is a file when she signs out, and the next one finds a blank whiteboard',
  async ({ school: _, display, startShell, findPage, documents, desktopColor }) => {
    void startShell()
    const wheel = await findPage('wheel')
    const whiteboard = await findPage(WHITEBOARD)
    // The second point lies on the stroke drawn below and the first one beside it, so two whites
    // mean a blank board and a single change means ink.
    const colors = () => display.colors([200, 200], [400, 200])
    await signInFor(wheel, 'Class')
    await button(wheel, 'Close the wheel').click()
    await pressOnWheel(wheel, 'Whiteboard')
    await expect.poll(colors).toEqual(['#ffffff', '#ffffff'])
    await drawStrokes(whiteboard, [
      [300, 200],
      [400, 200],
      [500, 200],
    ])
    await expect.poll(colors).not.toEqual(['#ffffff', '#ffffff'])

    await pressOnWheel(wheel, 'Menu')
    await wheel.getByText('Sign out').click()
    await expect.poll(() => namesIn(documents)).toEqual([expect.stringMatching(/^Whiteboard .*\.ovl$/)])
    // The same press would close it as long as it is open.
    await expect.poll(colors).toEqual([desktopColor, desktopColor])
    // White at the second point as well shows that the first teacher's stroke has gone.
    await pressOnWheel(wheel, 'Whiteboard')
    await expect.poll(colors).toEqual(['#ffffff', '#ffffff'])
  },
)

schoolScenario(
  'a colleague who signs in on the web application’s page, where a sign-in has ended, has the wheel to himself',
  async ({ school, display, startShell, findPage, documents }) => {
    void startShell()
    const wheel = await findPage('wheel')
    const whiteboard = await findPage(WHITEBOARD)
    await signInFor(wheel, 'Class')
    await button(wheel, 'Close the wheel').click()
    await pressOnWheel(wheel, 'Whiteboard')
    await expect.poll(() => display.colors([200, 200])).toEqual(['#ffffff'])
    await drawStrokes(whiteboard, [
      [300, 200],
      [500, 200],
    ])
    await pressOnWheel(wheel, 'Orvanta')
    const page = await findPage(/\/orvanta\/\?lang/)
    await page.locator('body.loggedin').waitFor()
    await pressOnWheel(wheel, 'Menu')
    await wheel.getByText('Maya Lindqvist').waitFor()

    // This ends the sign-in at the school while the page and the wheel still show the old name.
    // The page learns of it at its next move, so the hash is changed to make it ask.
    school.db.run('DELETE FROM session')
    await page.evaluate(`location.hash = '#!/drive'`)
    const signIn = page.getByRole('dialog', { name: 'Teacher sign-in' })
    await signIn.getByLabel('User name').fill('teacher2')
    await signIn.getByRole('textbox', { name: 'Password' }).fill(PASSWORD)
    await button(signIn, 'Sign in').press('Enter')
    // The old name has to vanish first; then the wheel's menu is opened again to find the new one.
    await wheel.getByText('Maya Lindqvist').waitFor({ state: 'detached' })
    await pressOnWheel(wheel, 'Menu')
    await wheel.getByText('Ravi Moreau').waitFor()
    await expect.poll(() => namesIn(documents)).toEqual([expect.stringMatching(/^Whiteboard .*\.ovl$/)])
    await page.getByRole('button', { name: 'Ravi Moreau' }).waitFor()
  },
)
