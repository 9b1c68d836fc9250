/*
 * Wires the desktop host together. `start`, handed to Lifecycle, launches the browser, opens the
 * dressing that fits the platform and gives both to the windows; `stop` ends them in that order.
 * `browser` and `dressing` are set only on the way, so the parts made earlier get functions that
 * read them at the moment of use. What a page sends comes in through `receive` and goes on to the
 * message listeners or the services. With HOST_TEST set to 1, `test` can cut the network, answer
 * dialogs and take the notices and opened targets.
 */
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { findBrowser } from '../../scripts/find-browser.mjs'
import { type DialogTexts, dialogTexts } from '../dialogQuestions.ts'
import { Listeners } from '../Listeners.ts'
import type { Table } from '../types.ts'
import { type AppInfoOptions, readAppInfo } from './appInfo.ts'
import { Browser } from './browser/Browser.ts'
import { ScreenCapture } from './capture/ScreenCapture.ts'
import { StreamPictures } from './capture/StreamPictures.ts'
import { HostDialogs } from './dialogs/HostDialogs.ts'
import { PlainDressing } from './dressing/PlainDressing.ts'
import type { WindowDressing } from './dressing/WindowDressing.ts'
import { HostSystem, openWithSystem } from './HostSystem.ts'
import { Lifecycle } from './Lifecycle.ts'
import { BrowserNet } from './net/BrowserNet.ts'
import { BrowserCookies } from './net/Cookies.ts'
import { openRecorder } from './recorder/openRecorder.ts'
import { Services } from './Services.ts'
import { SharedState } from './SharedState.ts'
import { TestControls } from './TestControls.ts'
import type { CaptureSource, MainHost } from './types.ts'
import { Downloads } from './windows/Downloads.ts'
import { KnownComputers } from './windows/KnownComputers.ts'
import type { Page } from './windows/Page.ts'
import { SignIns } from './windows/SignIns.ts'
import { type ForeignRights, Windows } from './windows/Windows.ts'
import type { PictureJudge } from './windows/webPictures.ts'

export { DisplayRefused } from './dressing/WindowDressing.ts'

export interface HostOptions extends AppInfoOptions {
  /** The Chromium that shows the windows; looked for when it isn't named. */
  browserPath?: string
  /** Asked for each dialog: the host's own words in the user's language. English without it. */
  texts?: () => DialogTexts
  /** Names of shared values that pages from elsewhere may read, but not change. */
  ownValues?: readonly string[]
  /** What those pages may do to ours; nothing without it. */
  foreignRights?: ForeignRights
  /** Says what our own pages show of the web's pictures; everything without it. */
  pictureJudge?: PictureJudge
}

/**
 * Windows has no `getuid`, so `asRoot` is false there.
 */
const machine = { platform: process.platform, arch: process.arch, asRoot: process.getuid?.() === 0 }

/** The desktop host of this process. Nothing starts before its `app.ready()`. */
export function createHost<Messages extends Table, Events extends Table>(
  options: HostOptions,
): MainHost<Messages, Events> {
  const info = readAppInfo(options)
  const profile = join(info.paths.userData, 'browser')
  const nowhere = { x: 0, y: 0, width: 0, height: 0 }
  // The list of displays holds one without any size from the beginning, so whoever reads it early
  // doesn't find it empty.
  const state = new SharedState({ isRTL: false }, [{ id: '', bounds: nowhere, workArea: nowhere, scaleFactor: 1 }])
  const messageListeners = new Listeners<Record<string, [sender: Page, ...args: unknown[]]>>()
  const services = new Services()
  const computers = new KnownComputers(Object.values(info.paths))
  const signIn = new SignIns(computers, options.pictureJudge)
  let browser: Browser | undefined
  let dressing: WindowDressing | undefined

  // These callbacks name constants that are declared further down, such as `downloads`, `test` and
  // `app`. They may be kept here but not called yet: a call from the constructor of Windows would
  // throw.
  const windows = new Windows({
    info,
    state,
    appFiles: pathToFileURL(`${info.paths.app}/`).href,
    ownValues: options.ownValues ?? [],
    foreignRights: options.foreignRights ?? { names: [], windows: [] },
    // Gives a page what it needs from here: sign-ins, a way to download, and the offline state if
    // a test has cut the network before the page came.
    prepare(page) {
      signIn.watch(page)
      page.download = (url) => downloads.fetch(page, url)
      if (test?.isOffline) page.setOffline(true)
    },
    // A message goes to its listeners and gets no answer. Whatever else arrives is taken for a
    // call of a service, and its result goes back under the `call` it came with.
    receive(page, message) {
      if (message.type === 'message') messageListeners.emit(message.name, page, ...message.args)
      else page.answer(message.call, services.call(page, message.service, message.method, message.args))
    },
    openExternal: (url) => host.system.openExternal(url),
    fileGiven: (path) => computers.add(path),
    allClosed: () => app.windowsClosed(),
    // During a quit the browser's end is expected. Otherwise the exit code only marks the failure;
    // setting it doesn't end the process.
    browserLost() {
      if (app.isQuitting) return
      console.error('The browser that shows the windows has crashed or was ended')
      process.exitCode = 1
    },
  })

  const app = new Lifecycle(info, state, start, stop)
  const test =
    process.env.HOST_TEST === '1'
      ? new TestControls({
          dataFolder: info.paths.userData,
          profile,
          setOffline: (offline) => windows.setOffline(offline),
          openFile: (path) => app.openFile(path),
        })
      : undefined
  // The browser is asked for at each use, because it doesn't exist yet when this object is made.
  const cookies = new BrowserCookies(() => {
    if (!browser) throw new Error('Cookies can be read only after the host is ready')
    return browser.devTools.browser
  })
  const net = new BrowserNet(cookies, () => test?.isOffline ?? false, signIn)
  const downloads = new Downloads(join(info.paths.userData, 'downloads'), net, (frameId) =>
    windows.pageOfFrame(frameId),
  )
  // "dialog" becomes the file URL of "renderer-process/windows/dialog/dialog.html" in the app's
  // folder.
  const pageAddress = (name: string) =>
    pathToFileURL(join(info.paths.app, `renderer-process/windows/${name}/${name}.html`)).href
  const dialogs = new HostDialogs({
    windows,
    services,
    page: pageAddress('dialog'),
    texts: options.texts ?? (() => dialogTexts),
    fileGiven: (path) => computers.add(path),
    preparedAnswer: () => test?.takeDialogAnswer(),
  })
  // Looks for the program anew at each recording, so a missing browser is reported here as it is
  // at the start.
  const record = (url: string, source?: CaptureSource) =>
    openRecorder({ ...machine, program: findProgram(), hasMadeUpMicrophone: test !== undefined }, url, source)
  const host: MainHost<Table, Table> = {
    app,
    windows,
    messages: {
      on: (name, listener, kinds) =>
        messageListeners.on(String(name), (page, ...args) => {
          // Without `kinds` a listener hears all pages but those of kind "online". With `kinds`
          // only the list counts: ["online"] lets just those pages through, and an empty list lets
          // none.
          if (kinds?.includes(page.kind) ?? page.kind !== 'online') listener(page, ...args)
        }),
    },
    services,
    signIn,
    cookies,
    net,
    dialogs,
    system: new HostSystem({
      // Under test, notices and opened targets end in the test controls and never reach the
      // desktop.
      notify: (notice) => (test ? test.takeNotice(notice) : dialogs.notify(notice)),
      open: (target) => (test ? test.takeOpened(target) : openWithSystem(target)),
    }),
    capture: new ScreenCapture(() => dressing?.pictures, record),
  }

  function findProgram(): string {
    const program = options.browserPath ?? findBrowser()
    if (!program) throw new Error('No Chromium, Chrome or Edge was found. Install one or name it in CHROMIUM_PATH.')
    return program
  }

  // The order matters: a missing program is noticed before anything runs, and `browser` is set
  // before the dressing opens, which asks for its process. Once the browser runs, a failure of the
  // dressing, the windows or `meanwhile` has to end it again.
  async function start(meanwhile: () => Promise<unknown>): Promise<void> {
    const program = findProgram()
    await downloads.prepare()
    // DISPLAY counts on Linux alone, as X11 software may set it on macOS too. Without it the
    // browser runs headless there, and the dressing is the plain one.
    const display = process.platform === 'linux' ? process.env.DISPLAY : undefined
    browser = await Browser.start(program, info.paths.userData, {
      profile,
      locale: info.locale,
      ...machine,
      headless: process.platform === 'linux' && !display,
      openPort: test !== undefined,
    })
    downloads.watch(browser.devTools.browser)
    try {
      // It is there long before the browser's first window.
      dressing = await openDressing(display)
      // Both run side by side, and the first to fail leads to the catch below without waiting for
      // the other.
      await Promise.all([windows.use(browser, dressing), meanwhile()])
    } catch (error) {
      // It would keep its profile from the next start.
      await browser.quit()
      throw error
    }
    await test?.start()
  }

  // An X server that can't be used makes the whole start fail, while trouble with the Windows
  // dressing is only logged and the plain one steps in. Each platform's module is imported just
  // where it is used.
  async function openDressing(display: string | undefined): Promise<WindowDressing> {
    // Read at each call; 0 means that there is no browser yet.
    const browserProcess = () => browser?.processId ?? 0
    const { screen } = windows
    const streamPictures = () => new StreamPictures((source) => record(pageAddress('recorder'), source))
    if (display) {
      // Through its X server a Wayland desktop shows our windows as they are to be, but no pictures of the others.
      const pictures = process.env.WAYLAND_DISPLAY ? streamPictures() : undefined
      const { X11Dressing } = await import('./dressing/X11Dressing.ts')
      return X11Dressing.open(display, browserProcess, screen, pictures)
    }
    if (process.platform === 'win32') {
      try {
        const { WindowsDressing } = await import('./dressing/WindowsDressing.ts')
        // The `await` is needed: without it a rejection would pass by the catch and fail the
        // start.
        return await WindowsDressing.open(browserProcess, screen)
      } catch (error) {
        console.error('Windows can not be told what the windows look like', error)
      }
    }
    return new PlainDressing(streamPictures())
  }

  // May run after a start that didn't get far, so each part is ended only if it is there.
  async function stop(): Promise<void> {
    await browser?.quit()
    dressing?.end()
    test?.end()
  }

  // The host itself knows the application's messages and events only by name.
  return host as unknown as MainHost<Messages, Events>
}
