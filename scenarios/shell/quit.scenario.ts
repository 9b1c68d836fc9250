/*
 * Plays two ends of the shell's life: a crash of its browser, which gives exit code 1, and a quit
 * that is held until work is saved. The crash scenario starts the shell with startShell and waits
 * for the code it ends with. The quit scenario creates the host within the test's own process, so
 * that it can register a quit handler and read windows, flags and the end directly.
 */
import type { Messages, WindowEvents } from '#common/shell/messages.ts'
import { shellPageUrl } from '#common/shell/shellPageUrl.ts'
import { createHost } from '#host/main/index.ts'
import { readSettings } from '#main-process/settings.ts'
import type { Shell } from '#main-process/shell.ts'
import { start } from '#main-process/start.ts'
import { buildFolder } from '../../scripts/folders.mjs'
import { expect, shellScenario } from '../support/shellHarness.ts'

shellScenario('the shell ends with a failure when its browser crashes', async ({ startShell, findPage }) => {
  const ended = startShell()
  const wheel = await findPage('wheel')
  const session = await wheel.context().browser()!.newBrowserCDPSession()
  // Nobody is left to answer.
  session.send('Browser.crash').catch(() => {})
  expect(await ended).toBe(1)
})

shellScenario(
  'a quit waits for unsaved counters, while whiteboard and session close at once',
  async ({ display, dataFolder }) => {
    process.env.DISPLAY = display.name
    const shell: Shell = createHost<Messages, WindowEvents>({ appFolder: buildFolder, dataFolder, version: '3.0.0' })
    let saveCounters: (() => void) | undefined
    let areSaved = false
    shell.app.onBeforeQuit((quit) => {
      // The quit in the save callback comes through this handler again, so areSaved has to be true
      // by then; otherwise the second quit would be held too.
      if (areSaved) return
      quit.hold()
      saveCounters = () => {
        areSaved = true
        shell.app.quit()
      }
    })
    let hasEnded = false
    shell.app.ended.then(() => {
      hasEnded = true
    })
    const windows = () => shell.windows.all().map(({ id }) => id)

    await start(shell, readSettings({ ORVANTA_DATA: dataFolder }))
    await expect.poll(windows, { timeout: 30_000 }).toEqual(['wheel', 'whiteboard'])
    await shell.windows.open('presenter-session', shellPageUrl('splash'), { kind: 'shell' })

    // Closing the wheel quits.
    shell.windows.get('wheel')!.close()
    // The windows go while the quit is still held: the list is empty, yet the app hasn't ended
    // until the counters are saved.
    await expect.poll(windows).toEqual([])
    expect(shell.app.flags.forceQuit).toBe(true)
    expect(hasEnded).toBe(false)
    saveCounters!()
    await shell.app.ended
  },
)
