/*
 * Extends the common scenario with a relay and a browser that reaches it as localhost:9082, both
 * shared by the stories of a file.
 */
import { startBoardRelay } from './boardRelay.ts'
import { scenario } from './harness.ts'
import { launchBrowser } from './launchBrowser.ts'

/** A story on the computer of an interactive board. */
export const boardStory = scenario
  .extend('relay', { scope: 'file' }, async ({ school: _ }, { onCleanup }) => {
    const relay = await startBoardRelay()
    onCleanup(relay.close)
    return relay
  })
  .extend('browser', { scope: 'file' }, async ({ relay }, { onCleanup }) => {
    // Taking `relay` as a fixture makes it listen first, so its free port is known here.
    const browser = await launchBrowser({
      hosts: { 'localhost:9082': `127.0.0.1:${relay.port}` },
      args: ['--ignore-certificate-errors'],
    })
    onCleanup(() => browser.close())
    return browser
  })
