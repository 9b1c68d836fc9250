import { button } from '../support/builderPage.ts'
import { expect } from '../support/shellHarness.ts'
import {
  drawStrokes,
  namesIn,
  pressOnWheel,
  schoolScenario,
  signInFor,
  WHITEBOARD,
} from '../support/whiteboardHarness.ts'

schoolScenario(
  'what a teacher has written is a file when she signs out, and the next one finds a blank whiteboard',
  async ({ school: _, display, startShell, findPage, documents, desktopColor }) => {
    void startShell()
    const wheel = await findPage('wheel')
    const whiteboard = await findPage(WHITEBOARD)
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
    await pressOnWheel(wheel, 'Whiteboard')
    await expect.poll(colors).toEqual(['#ffffff', '#ffffff'])
  },
)
