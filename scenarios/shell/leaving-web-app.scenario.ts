/*
 * Signs a teacher in to a school's web application from the wheel, then tries to leave it with
 * unsaved changes. Signing out and quitting are both cancelled and must keep what was typed;
 * starting a poll finally closes the application without saving. A test server plays the school
 * and also serves the web application from the build folder.
 */
import { join } from 'node:path'
import { PASSWORD, startTestServer } from '#tenant-server/src/testServer.ts'
import { buildFolder } from '../../scripts/folders.mjs'
import { expect, openPanel, shellScenario, takePicture } from '../support/shellHarness.ts'

/**
 * Vitest reads a fixture's needs from the destructured first parameter, so the pattern has to stay
 * although nothing in it is used.
 */
const story = shellScenario.extend('school', ({ task: _ }) =>
  startTestServer({ webFolder: join(buildFolder, 'plugins/orvanta') }),
)

story(
  'a teacher who has looked for her password signs in after all, and closes the web application for a poll',
  async ({ school, openShell, findPage, display }) => {
    const shell = await openShell(school.url)
    const wheel = await findPage('wheel')
    await openPanel(wheel, 'Orvanta')
    const address = wheel.getByLabel('Your school’s address')
    // The known school comes a moment after the field, and would join what is typed just then.
    await expect.poll(() => address.inputValue()).toBe(school.url)
    await address.fill(`${school.url}/orvanta/#!/home`)
    await wheel.getByRole('button', { name: 'Save' }).click()
    await wheel.getByText('Reset your password').click()
    await findPage(/forgot-password/)
    // The wheel's own sign-in form must still work while the page for a forgotten password is
    // open.
    await wheel.getByLabel('User name').fill('teacher')
    await wheel.getByRole('textbox', { name: 'Password' }).fill(PASSWORD)
    await wheel.getByRole('button', { name: 'Sign in' }).click()
    // Accepts the addresses at which the application may show up, none of which fits the password
    // page that was found before.
    const webApp = await findPage(/\/orvanta\/?\?lang|\/orvanta\/#!\/home|localhost:\d+\/?\?lang/)
    await webApp.locator('body.loggedin').waitFor()

    await webApp.evaluate(`location.hash = '#!/edit-profile'`)
    const name = webApp.getByLabel('First name')
    await name.fill('Mia')
    const question = webApp.getByRole('alertdialog')
    // Each round begins with a closed wheel and no question on show. Waiting until the question is
    // detached keeps the second round from answering the first one's.
    for (const way of ['Sign out', 'Quit']) {
      await wheel.getByRole('menuitem', { name: 'Menu' }).click()
      await wheel.getByText(way, { exact: true }).click()
      await question.getByRole('button', { name: 'Cancel' }).press('Enter')
      await question.waitFor({ state: 'detached' })
      await wheel.getByRole('button', { name: 'Close the wheel' }).click()
    }
    expect(await name.inputValue()).toBe('Mia')

    await wheel.getByRole('menuitem', { name: 'Poll' }).click()
    const close = wheel.getByRole('button', { name: 'Close the window' })
    await close.waitFor()
    await takePicture(display, wheel, 'wheel web application open')
    await close.click()
    await question.getByRole('button', { name: "Don't Save" }).click()
    // The window has to vanish from the shell's own register, and the poll that was asked for must
    // then go on by itself.
    await expect.poll(() => shell.windows.get('orvanta')).toBeUndefined()
    await wheel.getByText('Choose a class to start').waitFor()
  },
)
