/*
 * Runs the desktop host in the test's own process, with a fresh temporary folder for each test
 * that serves as its app folder and holds its data. The display is shared by the whole file, while
 * `open` and `serve` add windows and sites during a story. This import has to stay first, as it
 * may change the account of the process before the modules after it are evaluated.
 */
import './leaveRoot.ts'
import { mkdtempSync } from 'node:fs'
import { rm, symlink, writeFile } from 'node:fs/promises'
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test } from 'vitest'
import { fileAddress } from '#common/shell/fileAddress.ts'
import { createHost } from '#host/main/index.ts'
import type { WindowOptions } from '#host/types.ts'
import { buildFolder } from '../../scripts/folders.mjs'
import { bundleScript } from './bundleScript.ts'
import { openDisplay } from './display.ts'
import { listen } from './listen.ts'
import { loaded } from './loaded.ts'

export { expect } from 'vitest'

/**
 * Each name maps to the arguments that go with it. The host and both page scripts are typed with
 * these.
 */
export type TestMessages = { greeting: [text: string] }
export type TestEvents = { bell: [times: number] }

type Site = (request: IncomingMessage, response: ServerResponse) => void

/** A story of the desktop host: its windows on a display that the file has for itself, and a site on the network. */
export const hostScenario = test
  .extend('screenSize', { scope: 'file' }, () => ({ width: 1280, height: 800 }))
  .extend('display', { scope: 'file' }, async ({ screenSize }, { onCleanup }) => {
    const display = await openDisplay(screenSize)
    onCleanup(() => display.end())
    return display
  })
  // Named as Windows shortens folders.
  .extend('folder', ({ task: _ }) => mkdtempSync(join(tmpdir(), 'HOST~1-')))
  .extend('host', async ({ display, folder }, { onCleanup }) => {
    // Set before the host is created, because X programs find their display through this variable.
    process.env.DISPLAY = display.name
    process.env.HOST_TEST = '1'
    // The app folder is the temporary one, so the built renderer has to appear in it. Cleanup
    // removes the link and leaves the build alone.
    await symlink(join(buildFolder, 'renderer-process'), join(folder, 'renderer-process'))
    await writeFile(join(folder, 'page.js'), await bundleScript('hostPage.ts'))
    const host = createHost<TestMessages, TestEvents>({
      appFolder: folder,
      dataFolder: join(folder, 'data'),
      version: '1.0.0',
      locale: 'en-US',
      ownValues: ['tenant'],
      pictureJudge: {
        judge: async (picture) => (picture.includes('endless') ? undefined : picture),
        trusts: (address) => address.includes('trusted'),
      },
    })
    await host.app.ready()
    onCleanup(async () => {
      host.app.quit()
      await host.app.ended
      // Comes after the host has ended, since its data folder lies in here; the retries help when
      // a file is still busy.
      await rm(folder, { recursive: true, maxRetries: 10 })
    })
    return host
  })
  /** Opens a window on a page of our own in the given colour and waits until it is there. */
  .extend('open', ({ host, folder }) => async (id: string, color: string, options: Partial<WindowOptions> = {}) => {
    const file = join(folder, `${id}.html`)
    // The id also names the file, so opening the same id again overwrites the earlier page. The
    // script's relative address finds `page.js` beside it.
    await writeFile(
      file,
      `<!doctype html><title>${id}</title><body style="background:${color}"><script src="page.js"></script>`,
    )
    const window = await host.windows.open(id, fileAddress(file), { kind: 'shell', ...options })
    await loaded(window.page)
    return window
  })
  .extend('serve', async ({ task: _ }, { onCleanup }) => {
    const servers: Server[] = []
    onCleanup(() => {
      for (const server of servers) server.close()
    })
    return async (site: Site) => {
      const server = createServer(site)
      servers.push(server)
      return `http://127.0.0.1:${await listen(server)}`
    }
  })
