/*
 * Opens a display, creates the host on it and loads the main process into that host, with the data
 * under a new temporary folder. The caller gets all three and has to call `end`, which takes them
 * down again.
 */
import { mkdtempSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setApplication } from '#common/shell/application.ts'
import type { Messages, WindowEvents } from '#common/shell/messages.ts'
import { createHost } from '#host/main/index.ts'
import { loadMain } from '#main-process/loadMain.ts'
import { readSettings } from '#main-process/settings.ts'
import { openDisplay } from '../../scenarios/support/display.ts'

/** The shell's main process without its windows, on a display of its own; its pages go into the folder. */
export async function startHost(screen?: { width: number; height: number }) {
  const folder = mkdtempSync(join(tmpdir(), 'measured-host-'))
  const display = await openDisplay(screen)
  // Set before the host is created, since it is this process's environment that names the display
  // to use.
  process.env.DISPLAY = display.name
  const dataFolder = join(folder, 'data')
  const host = createHost<Messages, WindowEvents>({ appFolder: folder, dataFolder, version: '1.0.0', locale: 'en-US' })
  await host.app.ready()
  setApplication({ info: host.app.info, windows: host.windows })
  loadMain(host, { ...readSettings({}), dataFolder })
  const end = async () => {
    host.app.quit()
    // The display and the folder may go only after the app has ended, as it uses both until then.
    await host.app.ended
    await display.end()
    await rm(folder, { recursive: true, force: true, maxRetries: 10 })
  }
  return { folder, display, host, end }
}
