/*
 * Runs a poll with the wheel, the strip of the session, a learner's phone and the whiteboard, and
 * follows one answer to the board. The strip's Results button brings the poll's card up and takes
 * it away again, so the order of the presses matters throughout. Locators tell which card the
 * board holds, and the display's colours whether the board is on the screen at all.
 */
import { button, carouselOn } from '../support/builderPage.ts'
import { launchBrowser } from '../support/launchBrowser.ts'
import { joinClass } from '../support/learners.ts'
import { expect, takePicture } from '../support/shellHarness.ts'
import { pressOnWheel, schoolScenario, signInFor, WHITEBOARD } from '../support/whiteboardHarness.ts'

const PATIENT = { timeout: 30_000 }

schoolScenario(
  'the answers to the wheel’s poll come in on the whiteboard, and are still there when it has ended',
  async ({ school, startShell, findPage, display, desktopColor, onTestFinished }) => {
    void startShell()
    const wheel = await findPage('wheel')
    await signInFor(wheel, 'Poll')
    await wheel.locator('.shell-row').first().click()
    const strip = await findPage('connections')
    // The learner has a browser of his own, and its locale is fixed because the button is found by
    // its English label.
    const browser = await launchBrowser({ full: false })
    onTestFinished(() => browser.close())
    const phone = await browser.newPage({ locale: 'en-US' })
    await joinClass(phone, school.remoteUrl, await strip.locator('.session-code').innerText(), 'Ada')
    await button(wheel, 'Short text').click()

    await button(strip, 'Stop').waitFor()
    await button(strip, 'Results').click()
    const whiteboard = await findPage(WHITEBOARD)
    await whiteboard.locator('.ov-card-stage .polling-card').waitFor()
    await phone.locator('.polling-wrapper textarea').fill('Frog')
    await button(phone, 'Submit').click()
    const answer = whiteboard.locator('.ov-card-stage .text-bubble').getByText('Frog')
    await answer.waitFor()
    // This point has the desktop's colour while the board is hidden. The answer can be in the
    // board's page without being visible to the class.
    await expect.poll(() => display.colors([100, 300]), PATIENT).not.toEqual([desktopColor])
    await takePicture(display, whiteboard, 'whiteboard poll results')

    await button(strip, 'Stop').click()
    await button(strip, 'Stop').waitFor({ state: 'detached' })
    // A card that is shown anew asks the school for its answers.
    await whiteboard.evaluate('desktop.addPollCardForWhiteboard({ components: [] })')
    await answer.waitFor({ state: 'detached' })
    // Undo takes the added card away, so the poll's card is shown anew, after the poll has ended.
    await button(whiteboard, 'Undo').click()
    await answer.waitFor()
    // With the poll's card already showing, the press puts the board away.
    await button(strip, 'Results').click()
    await expect.poll(() => display.colors([100, 300]), PATIENT).toEqual([desktopColor])

    // The first press brings room to write, though a poll's card was the last one.
    for (const name of ['Whiteboard', 'Whiteboard', 'Pen', 'Pen']) {
      // Each round begins with the board on the poll's card or hidden after it, and Results leads
      // back there, so every name is tried twice from such a start.
      await pressOnWheel(wheel, name)
      await answer.waitFor({ state: 'detached' })
      await expect.poll(() => button(whiteboard, 'Pen').isEnabled()).toBe(true)
      await button(strip, 'Results').click()
      await answer.waitFor()
    }

    // The same press leads back to them from another card, and doesn't take the board away.
    await button(whiteboard, 'Toggle Carousel').click()
    await carouselOn(whiteboard)
      .getByRole('button', { name: /^Card \d+$/ })
      .last()
      .click()
    await answer.waitFor({ state: 'detached' })
    await button(strip, 'Results').click()
    await answer.waitFor()
    // Had the press hidden the board, this point would show the desktop.
    await expect.poll(() => display.colors([700, 300]), PATIENT).not.toEqual([desktopColor])
  },
)
