/*
 * Follows an assessment file through the desktop shell: it is written in the builder, printed,
 * delivered in the session that the wheel has opened and answered on a phone. Each window is
 * picked up with findPage as it appears. The session is opened before the delivery, because the
 * presenter is expected to show that same code and the phone has joined with it already. The
 * stored grade and the place of the results window are checked at the end.
 */
import { join } from 'node:path'
import { chooseFrom, replaceText, writeChoice } from '../support/assessmentPage.ts'
import { button } from '../support/builderPage.ts'
import { choose, press } from '../support/delivery.ts'
import { launchBrowser } from '../support/launchBrowser.ts'
import { joinClass } from '../support/learners.ts'
import { expect, openPanel, pressLast, takePicture } from '../support/shellHarness.ts'
import { schoolScenario, signInFor } from '../support/whiteboardHarness.ts'

schoolScenario(
  'an assessment file is printed, and given in the wheel’s session',
  async ({ school, startShell, findPage, controls, dataFolder, display, onTestFinished }) => {
    // Not awaited; the windows are awaited one by one through findPage instead.
    void startShell()
    const wheel = await findPage('wheel')
    await openPanel(wheel, 'Apps')
    await button(wheel, 'Create new').click()
    await button(wheel, 'Assessment').click()
    const builder = await findPage(/assessment-builder-offline/)
    await signInFor(wheel, 'Poll')
    await wheel.locator('.shell-row').first().click()
    const strip = await findPage('connections')
    const browser = await launchBrowser({ full: false })
    onTestFinished(() => browser.close())
    const phone = await browser.newPage({ locale: 'en-US' })
    const code = await strip.locator('.session-code').innerText()
    await joinClass(phone, school.remoteUrl, code, 'Ada')

    await replaceText(builder, 'Which is the second?')
    await writeChoice(builder, 'Which is the second?', [])
    await controls.answerDialog(join(dataFolder, 'Quiz.ove'))
    await chooseFrom(builder, button(builder, 'Open menu'), 'Print')
    await builder.getByText('Print correct answers only').click()
    // An init script runs in documents that load from now on, before their own scripts. It must
    // therefore be in place before Print opens one, and it writes the text to the console instead
    // of opening the system's dialog.
    await builder.context().addInitScript('window.print = () => console.log(`on paper: ` + document.body.innerText)')
    // The listener is set up before the press, as a message that came earlier would be missed; it
    // is awaited only afterwards.
    const printed = builder.context().waitForEvent('console', (message) => message.text().startsWith('on paper'))
    await press(builder, 'Print')
    // Nothing but the letter and the text of the right answer may follow the question, so another
    // option printed after them breaks the match.
    expect((await printed).text()).toMatch(/Which is the second\?\s+B\s+Answer 2\s*$/)

    await pressLast(button(builder, 'Deliver'))
    const presenter = await findPage(/assessment-whiteboard/)
    const entrance = presenter.locator('.ov-delivery-code')
    await expect.poll(() => entrance.innerText()).toMatch(new RegExp(`^Connect your Students\\s+${code}$`))
    await press(presenter, 'Start Assessment')
    await choose(phone, 'Answer 2')
    await press(presenter, 'Pause')
    await presenter.getByRole('heading', { name: 'Assessment Paused' }).waitFor()
    await takePicture(display, presenter, 'assessment file paused')
    await press(presenter, 'Play')
    await press(presenter, 'Stop')
    // Limited to the dialog, since the presenter has a Stop button of its own.
    await press(presenter.getByRole('alertdialog'), 'Stop')
    await presenter.getByRole('heading', { name: 'Assessment Ended' }).waitFor()

    // Her choice was never submitted, and counts.
    const sql = "SELECT grade FROM attempt JOIN student_delivery ON token = student_token WHERE guest_name = 'Ada'"
    await expect
      .poll(() => school.db.all(sql), { timeout: 20_000 })
      .toEqual([{ grade: expect.stringContaining('"status":"CORRECT"') }])
    await press(presenter, 'Show results')
    const results = await findPage(/lesson-presenter-session-manager/)
    await press(results, 'Show names')
    await results.getByRole('row', { name: /^Ada/ }).waitFor()
    const stripLeft = await strip.evaluate(() => screenX)
    // The button's edge is measured within its window and the strip's on the screen, so the two
    // compare directly when the results window begins at the screen's left.
    const closeRight = () => button(results, 'Close').evaluate((close) => close.getBoundingClientRect().right)
    await expect.poll(closeRight).toBeLessThanOrEqual(stripLeft)
    await takePicture(display, results, 'assessment file results')
  },
)
