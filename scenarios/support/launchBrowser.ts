import { type Browser, chromium } from 'playwright-core'
import { findBrowser, findQuickBrowser } from '../../scripts/find-browser.mjs'

/** A name of this machine that browsers don't take for their own computer. */
export const SCHOOL_HOST = 'school.test'

interface Launch {
  /** The browser as people have it, with cameras, printing and sound. */
  full?: boolean
  /** Where further names lead. */
  hosts?: Record<string, string>
  args?: readonly string[]
}

export function launchBrowser({ full, hosts, args = [] }: Launch = {}): Promise<Browser> {
  const rules = Object.entries({ [SCHOOL_HOST]: '127.0.0.1', ...hosts }).map(([name, to]) => `MAP ${name} ${to}`)
  return chromium.launch({
    executablePath: full ? findBrowser() : findQuickBrowser(),
    args: [
      `--host-resolver-rules=${rules.join(',')}`,
      // The camera shows a moving test picture; pages still need the permission.
      full ? '--use-fake-device-for-media-stream' : '--disable-gpu',
      ...args,
    ],
  })
}
