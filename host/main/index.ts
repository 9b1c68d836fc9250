import { mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { findBrowser } from '../../scripts/find-browser.mjs'
import { Listeners } from '../Listeners.ts'
import type { Table } from '../types.ts'
import { type AppInfoOptions, readAppInfo } from './appInfo.ts'
import { Browser } from './browser/Browser.ts'
import { PlainDressing } from './dressing/PlainDressing.ts'
import type { WindowDressing } from './dressing/WindowDressing.ts'
import { X11Dressing } from './dressing/X11Dressing.ts'
import { Lifecycle } from './Lifecycle.ts'
import { BrowserNet } from './net/BrowserNet.ts'
import { BrowserCookies } from './net/Cookies.ts'
import { Services } from './Services.ts'
import { SharedState } from './SharedState.ts'
import type { MainHost } from './types.ts'
import { Windows } from './windows/Windows.ts'

export interface HostOptions extends AppInfoOptions {
  /** The Chromium that shows the windows; looked for when it isn't named. */
  browserPath?: string
}

/** The desktop host of this process. Nothing starts before its `app.ready()`. */
export function createHost<Messages extends Table, Events extends Table>(
  options: HostOptions,
): MainHost<Messages, Events> {
  const info = readAppInfo(options)
  const nowhere = { x: 0, y: 0, width: 0, height: 0 }
  const state = new SharedState({ isRTL: false }, { bounds: nowhere, workArea: nowhere, scaleFactor: 1 })
  const messageListeners = new Listeners()
  const services = new Services()
  let browser: Browser | undefined
  let dressing: WindowDressing | undefined

  const windows = new Windows({
    info,
    state,
    appFiles: pathToFileURL(`${info.paths.app}/`).href,
    prepare: () => {},
    receive(page, message) {
      if (message.type === 'message') messageListeners.emit(message.name, page, ...message.args)
      else page.answer(message.call, services.call(page, message.service, message.method, message.args))
    },
    allClosed: () => app.windowsClosed(),
  })

  async function start(): Promise<void> {
    const program = options.browserPath ?? findBrowser()
    if (!program) throw new Error('No Chromium, Chrome or Edge was found. Install one or name it in CHROMIUM_PATH.')
    await mkdir(info.paths.userData, { recursive: true })
    const display = process.platform === 'linux' ? process.env.DISPLAY : undefined
    dressing = display
      ? await X11Dressing.open(
          display,
          () => browser?.processId ?? 0,
          () => state.screen,
        )
      : new PlainDressing()
    browser = await Browser.start(program, info.paths.userData, {
      profile: join(info.paths.userData, 'browser'),
      locale: info.locale,
      platform: process.platform,
      arch: process.arch,
      headless: process.platform === 'linux' && !display,
      asRoot: process.getuid?.() === 0,
      openPort: process.env.HOST_TEST === '1',
    })
    await windows.use(browser, dressing)
  }

  async function stop(): Promise<void> {
    await browser?.quit()
    dressing?.end()
  }

  const app = new Lifecycle(info, state, start, stop)
  const cookies = new BrowserCookies(() => browser!.devTools.browser)
  const net = new BrowserNet(cookies, () => false)
  return { app, windows, messages: messageListeners, services, net, cookies } as unknown as MainHost<Messages, Events>
}
