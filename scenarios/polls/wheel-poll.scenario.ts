/*
 * Follows a poll through the desktop shell: the wheel signs in and asks about a picture of the
 * screen, the strip shows the session code and the count, and the whiteboard shows the results.
 * The fixtures supply a school of its own and a function that joins phones by that code. After the
 * first poll is stopped, two more are asked from bubbles of the previous one, first from the
 * picture, then from an answer in words, so each part relies on what the one before left on the
 * whiteboard.
 */
import { expect, PASSWORD, takePicture } from '../support/harness.ts'
import { launchBrowser } from '../support/launchBrowser.ts'
import { joinClass } from '../support/learners.ts'
import { chooseOption, readBars, readBubbles, typeAnswer } from '../support/polls.ts'
import { StorySchool } from '../support/StorySchool.ts'
import { openPanel, shellScenario, takePicture as takeDisplay } from '../support/shellHarness.ts'
import { WHITEBOARD } from '../support/whiteboardHarness.ts'

const story = shellScenario
  .extend('school', async ({ task: _ }, { onCleanup }) => {
    const school = await StorySchool.open({ write: () => {} })
    onCleanup(() => school.close())
    return school
  })
  .extend('attend', async ({ school }, { onCleanup }) => {
    // The phones run in a browser of their own, apart from the shell's windows. It is closed with
    // the story, which closes their pages too.
    const browser = await launchBrowser({ full: false })
    onCleanup(() => browser.close())
    return async (code: string, name: string) => {
      // A page opened directly on the browser gets its own context, so the phones share no cookies
      // or storage and count as separate learners.
      const phone = await browser.newPage({ viewport: { width: 390, height: 844 }, locale: 'en-US' })
      await joinClass(phone, school.remoteUrl, code, name)
      return phone
    }
  })

story(
  'a teacher asks about the screen from the wheel, and follows the answers on the strip',
  async ({ school, openShell, findPage, attend, display }) => {
    await openShell(school.url)
    const wheel = await findPage('wheel')
    const press = (name: string) => wheel.getByRole('button', { name, exact: true }).click()
    await openPanel(wheel, 'Poll')
    await press('Sign in')
    await press('Save')
    await wheel.getByLabel('User name').fill('teacher')
    await wheel.getByRole('textbox', { name: 'Password' }).fill(PASSWORD)
    await press('Sign in')
    await wheel.getByText('Maths 5B').waitFor()
    await wheel.locator('.shell-row').first().click()
    const strip = await findPage('connections')
    const code = await strip.locator('.session-code').innerText()
    const [ada, bo, cy] = await Promise.all([attend(code, 'Ada'), attend(code, 'Bo'), attend(code, 'Cy')])
    await strip.getByText('Students: 3').waitFor()

    await takeDisplay(display, wheel, 'polls wheel')
    await press('Add a picture')
    await takeDisplay(display, wheel, 'polls wheel attach')
    await press('Screen')
    await wheel.getByRole('button', { name: 'Change the picture' }).waitFor()
    await takeDisplay(display, wheel, 'polls wheel screen')
    await press('Multiple choice')
    // Adds the third option, which is why the phones show three choices and the whiteboard three
    // bars.
    await press('C')
    await takeDisplay(display, wheel, 'polls wheel options')
    await press('Start poll')
    const picture = ada.locator('.polling-wrapper img')
    // The width is 0 until the picture has loaded, so 1280 shows that it arrived, and at that
    // size.
    await expect
      .poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth), { timeout: 30_000 })
      .toBe(1280)
    await expect.poll(() => ada.getByRole('radio').count()).toBe(3)

    await Promise.all([chooseOption(ada, 'A'), chooseOption(bo, 'A'), chooseOption(cy, 'B')])
    await strip.getByText('3/3').waitFor()
    await takePicture(ada, 'polls/phone screen')
    await strip.getByRole('button', { name: 'Results' }).click()
    const whiteboard = await findPage(WHITEBOARD)
    await expect.poll(() => readBars(whiteboard), { timeout: 30_000 }).toEqual([2, 1, 0])
    await whiteboard.locator('.card-bubble img').waitFor()
    await takeDisplay(display, whiteboard, 'polls whiteboard')
    // Ada moves from A to C, turning 2, 1, 0 into 1, 1, 1. The strip stays at 3/3, because a
    // changed answer is not a further one.
    await chooseOption(ada, 'C')
    await expect.poll(() => readBars(whiteboard)).toEqual([1, 1, 1])
    await strip.getByText('3/3').waitFor()
    await strip.getByRole('button', { name: 'Stop' }).click()
    // Every phone must be back to waiting before the next question, so that no old choices are
    // left on screen.
    for (const phone of [ada, bo, cy]) await phone.getByText('You’re in').waitFor()

    await whiteboard.locator('.card-bubble').click()
    // Each press opens the level that holds the next button, so the three must follow one another
    // in this order.
    for (const name of ['Colour and poll', 'Poll from here', 'Text'])
      await whiteboard.locator('.bubble-menu').getByRole('button', { name, exact: true }).click()
    await typeAnswer(bo, 'A window')
    await expect.poll(() => readBubbles(whiteboard)).toEqual(['A window'])
    // As large as that of the first.
    expect(await whiteboard.locator('.card-bubble img').count()).toBe(2)
    await takeDisplay(display, whiteboard, 'polls whiteboard second poll')

    await strip.getByRole('button', { name: 'Stop' }).click()
    await ada.getByText('You’re in').waitFor()
    // The bubble with Bo's answer now becomes the question, so this poll has words to show where
    // the earlier two had a picture.
    await whiteboard.locator('.text-bubble').click()
    for (const name of ['Colour and poll', 'Poll from here', 'True / False'])
      await whiteboard.locator('.bubble-menu').getByRole('button', { name, exact: true }).click()
    // Written out, and not on a card: the class reads them from the last row.
    await whiteboard.locator('.polling-asked').getByText('A window', { exact: true }).waitFor()
    await takeDisplay(display, whiteboard, 'polls whiteboard words')
  },
)
