/*
 * Runs whole starts of the shell and judges them from outside: by colours on the display, by the
 * wheel's size and place, and by exit codes. The long scenario opens, closes and moves the wheel,
 * then starts the shell a second time with a file while the first still runs. The other two cover
 * repeated starts and an installer argument that ends the shell with nothing opened.
 */
import { readdirSync } from 'node:fs'
import { expect, shellScenario } from '../support/shellHarness.ts'
import { hear } from '../support/shellPort.ts'

shellScenario(
  'a teacher starts the shell, opens and moves the wheel, opens a file, and quits',
  async ({ display, desktopColor, startShell, findPage }) => {
    const ended = startShell()
    const wheel = await findPage('wheel')
    const hub = wheel.getByRole('button', { name: 'Open the wheel' })
    // The hub's button is seen on the screen, round and with the desktop around it.
    await expect.poll(() => display.colors([1110, 675], [1095, 632])).toEqual(['#6b568e', desktopColor])
    await display.takePicture('wheel hub')

    display.click(1138, 660)
    await wheel.getByRole('menuitem', { name: 'Orvanta' }).waitFor()
    expect(await wheel.getByRole('menuitem').count()).toBe(9)
    await expect.poll(() => display.colors([1138, 552], [1015, 552])).toEqual(['#ffffff', desktopColor])
    // The window grows around a fixed middle: 1013 + 125 and 550 + 125 give (1138, 675), as do
    // 1093 + 45 and 630 + 45 for the closed wheel.
    expect(await wheel.evaluate('[innerWidth, innerHeight, screenX, screenY]')).toEqual([250, 250, 1013, 550])
    await display.takePicture('wheel ring')
    await wheel.getByRole('button', { name: 'Close the wheel' }).click()
    await hub.waitFor()
    await expect.poll(() => wheel.evaluate('[innerWidth, innerHeight, screenX, screenY]')).toEqual([90, 90, 1093, 630])

    // Presses don't count while the window changes.
    await wheel.locator('.wheel:not(.is-moving)').waitFor({ state: 'attached' })

    // The hub's white rim moves the wheel.
    display.movePointer(1138, 635)
    display.press()
    display.movePointer(838, 435)
    // The pointer went 300 left and 200 up, so the window goes from (1093, 630) to (793, 430).
    await expect.poll(() => wheel.evaluate('[screenX, screenY]')).toEqual([793, 430])
    display.release()

    // Listening begins before the second start, or the event could be missed. That start passes
    // its file on to the running shell and ends with 0; the relative path is resolved against the
    // folder it was started in, /tmp.
    const selected = hear(wheel, 'user-selected-file')
    expect(await startShell(['lessons/angles.ovl'], '/tmp')).toBe(0)
    expect(await selected).toEqual(['/tmp/lessons/angles.ovl'])

    await wheel.close()
    expect(await ended).toBe(0)
  },
)

shellScenario(
  'at no later start does the browser lay anything of its own into the window',
  async ({ startShell, findPage }) => {
    // Each round waits for the end of its shell, so the second and third meet what the earlier
    // ones left behind.
    for (const start of ['first', 'second', 'third']) {
      const ended = startShell()
      const wheel = await findPage('wheel')
      await wheel.getByRole('button', { name: 'Open the wheel' }).click()
      await wheel.getByRole('menuitem', { name: 'Orvanta' }).waitFor()
      // A bar of the browser's takes its room from the page.
      await expect.poll(() => wheel.evaluate('[innerWidth, innerHeight]'), { message: start }).toEqual([250, 250])
      await wheel.close()
      expect(await ended).toBe(0)
    }
  },
)

shellScenario('the installer’s farewell opens nothing', async ({ startShell, dataFolder }) => {
  expect(await startShell(['--squirrel-obsolete'])).toBe(0)
  expect(readdirSync(dataFolder)).not.toContain('browser')
})
