/*
 * Runs the same stories in Firefox and in WebKit, through a Device that offers the same few
 * actions for both: open, press, type, read and ask. The loop makes one group of stories for each
 * browser and skips it where the program isn't installed. In the first two stories a teacher's
 * page from the usual harness leads the class while the device plays the student, so steps
 * alternate between the two and wait for each other's effects.
 */
import { existsSync } from 'node:fs'
import { describe } from 'vitest'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { flip, press, storeQuiz } from '../support/delivery.ts'
import type { Device } from '../support/devices/Device.ts'
import { FIREFOX, startFirefox } from '../support/devices/startFirefox.ts'
import { startWebKit, WEBKIT_DRIVER } from '../support/devices/startWebKit.ts'
import { expect, scenario } from '../support/harness.ts'
import { readBars } from '../support/polls.ts'
import { presentToClass, sendCard } from '../support/presenting.ts'
import type { StorySchool } from '../support/StorySchool.ts'
import { entry } from '../support/walkThrough.ts'

/** Played where somebody has installed them: Debian's `firefox-esr` and `webkit2gtk-driver`. */
const BROWSERS = [
  { name: 'Firefox', program: FIREFOX, start: startFirefox },
  { name: 'WebKit', program: WEBKIT_DRIVER, start: startWebKit },
]

/** A name stays taken for a while after its device has gone, so each story has its own. */
async function joinClass(device: Device, school: StorySchool, name: string): Promise<void> {
  // The last press picks the student from the names offered after the code, so the name must be
  // one of that class.
  await device.open(`${school.url}/student`)
  await device.press('Class code')
  await device.type('MATH5')
  await device.press('Next')
  await device.press(name)
}

for (const { name, program, start } of BROWSERS) {
  describe.runIf(existsSync(program))(name, () => {
    // The school is asked for though it isn't used: a fixture that depends on it starts after it
    // and is cleaned up before it. So the device never outlives the school it talks to.
    const story = scenario.extend('device', async ({ school: _ }, { onCleanup }) => {
      const device = await start()
      onCleanup(device.end)
      return device
    })

    story('a student joins, gets a card and answers a poll', async ({ school, visit, device }) => {
      const board = await visit({ as: 'teacher' })
      await presentToClass(board, school, entry(school, 'Fractions').objectId)
      await joinClass(device, school, 'Elias Sorensen')
      await device.reads('You’re in')

      await sendCard(board)
      await device.reads('Equal parts of a whole')
      await device.takePicture(`devices/${name}, a card`)

      const panel = board.getByRole('complementary', { name: 'Class session' })
      for (const button of ['Poll', 'True / False'])
        await panel.getByRole('button', { name: button, exact: true }).click()
      await device.press('True')
      await device.press('Submit')
      await device.reads('Your answer was submitted')
      // One student answered True, so the first bar has one vote and the second none.
      await expect.poll(() => readBars(board)).toEqual([1, 0])
      await device.takePicture(`devices/${name}, a poll`)
      await panel.getByRole('button', { name: 'Stop', exact: true }).click()
      // The function given to ask runs in the device's own page. Stopping the poll on the board
      // has to clear the student's screen, which takes a moment.
      await expect.poll(() => device.ask(() => document.body.innerText)).not.toContain('Your answer was submitted')
    })

    story('a student chooses a question from the list of an assessment', async ({ school, visit, device }) => {
      // Three questions are stored, which is where "2 of 3" below comes from.
      const { route } = storeQuiz(school, 'Three kinds', Object.values(SAMPLES).slice(0, 3))
      const board = await visit({ as: 'teacher', route })
      await flip(board, 'Navigate Questions')
      await press(board, 'Start Assessment')
      await joinClass(device, school, 'Dana Haddad')
      await device.press('Questions')
      // The button's label joins the number with the state, so this also checks that the second
      // question counts as unseen.
      await device.press('2 You haven’t seen this question yet')
      await device.press('Go to Question')
      await device.reads('Question 2 of 3')
    })

    story('the home page is no wider than a phone', async ({ school, device }) => {
      await device.open(`${school.url}/orvanta/`)
      await device.reads('Save yourself time')
      // The difference is what sticks out sideways: 412 pixels of content in a 390 pixel window
      // would give 22. It needs no fixed width for either browser.
      expect(await device.ask(() => document.documentElement.scrollWidth - document.documentElement.clientWidth)).toBe(
        0,
      )
      await device.takePicture(`devices/${name}, the home page`)
    })
  })
}
