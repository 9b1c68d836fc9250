/*
 * Stands in for the desktop host in tests, all within one process. The shell under test gets the
 * member shell and registers its listeners and services there; the test then plays the pages' side
 * with receive, service and page, and the user's with startAgain. Windows live in a map, and what
 * main opens, sends or answers is kept in lists to be compared. Message and page listeners are
 * called directly, so their synchronous effects are there when the call returns.
 */
import type { Messages, WindowEvents } from '#common/shell/messages.ts'
import { createScreen } from '#host/createScreen.ts'
import { Listeners } from '#host/Listeners.ts'
import type { HostPage, HostWindow, MessageHub, ServiceCaller } from '#host/main/types.ts'
import type { Display, Home, PageKind, Rect, SignInChallenge, WindowOptions } from '#host/types.ts'
import { homeAt } from '#host/windowRules.ts'
import type { Shell } from '../shell.ts'

/**
 * With never[] a listener of any parameters fits this type; call casts it back before calling it.
 */
type Listener = (...args: never[]) => void

/** A desktop host without a screen: windows are records, messages are calls, and what the shell does is written down. */
export class MemoryShell {
  /**
   * Addresses in the order of opening. Windows that a test adds through addWindow don't appear
   * here.
   */
  readonly opened: string[] = []
  readonly sent: Array<[windowId: string, name: string, ...args: unknown[]]> = []
  /** Takes what main sends to pages. */
  deliver: (windowId: string, name: string, args: unknown[]) => void = () => {}
  readonly flags: Record<string, unknown> = { isRTL: false }
  /**
   * The shell's listener replaces ask, so a test calls ask to pose a challenge. An answer is noted
   * with all its arguments, a cancellation as its id alone.
   */
  readonly challenges = { answered: [] as unknown[][], ask: (_challenge: SignInChallenge) => {} }
  /**
   * Counts each request to quit, also those that a listener holds; hasEnded turns true at the
   * first that none holds.
   */
  quits = 0
  hasEnded = false
  /**
   * It is 50 lower than the laptop's 800, as if a taskbar took the rest. This and projectors are
   * read through a function, so a test may change them while the shell runs.
   */
  workArea: Rect = { x: 0, y: 0, width: 1280, height: 750 }
  /** Displays beside the first one. */
  projectors: Display[] = []
  readonly shell: Shell
  private readonly windows = new Map<string, HostWindow<Messages>>()
  private readonly services = new Map<string, { kinds: PageKind[]; serve: (caller: ServiceCaller) => object }>()
  private readonly handlers = new Map<string, Listener[]>()
  private readonly pageListeners = new Map<string, Listener[]>()
  private later: (args: string[], folder: string) => void = () => {}

  constructor({
    launchArgs = [] as string[],
    locale = 'en-US',
    platform = 'linux' as 'linux' | 'darwin',
    isFirst = true,
  } = {}) {
    const shared = new Map<string, unknown>()
    const quitListeners: Array<(quit: { hold(): void }) => void> = []
    // Throws at once instead of rejecting, so a caller that isn't async gets the error itself, not
    // a promise.
    const unused = () => {
      throw new Error('not part of this host')
    }
    this.shell = {
      app: {
        info: {
          version: '3.0.0',
          platform,
          arch: 'x64',
          execPath: '/programs/orvanta/app/orvanta',
          locale,
          machineId: 'machine',
          isDevelopment: false,
          paths: { appData: '/data', userData: '/data', documents: '/documents', temp: '/tmp', app: '/app' },
        },
        flags: this.flags as unknown as Shell['app']['flags'],
        setFlag: (name, value) => {
          this.flags[name] = value
        },
        launchArgs,
        requestSingleInstance: async (onLater) => {
          this.later = onLater
          return isFirst
        },
        // The host is ready at once, but the work passed along is still awaited, and its failure
        // reaches the caller.
        ready: async (meanwhile) => void (await meanwhile?.()),
        onOpenFile: () => {},
        onBeforeQuit: (listener) => quitListeners.push(listener),
        onAllWindowsClosed: () => {},
        quit: () => {
          this.quits += 1
          let held = false
          // Every listener is asked, even after one has held the quit. Once the shell has ended, a
          // later hold doesn't undo that.
          for (const listener of quitListeners)
            listener({
              hold: () => {
                held = true
              },
            })
          this.hasEnded ||= !held
        },
        ended: Promise.resolve(),
      },
      windows: {
        get: (id) => this.windows.get(id),
        // A copy, so windows may be closed while the caller goes through the list. They come in
        // the order in which they were added.
        all: () => [...this.windows.values()],
        open: async (id, url, options) => {
          this.opened.push(url)
          return this.addWindow(id, options)
        },
        shared: { get: (key) => shared.get(key), set: (key, value) => shared.set(key, value) },
        screen: createScreen(() => [
          { id: 'laptop', bounds: { x: 0, y: 0, width: 1280, height: 800 }, workArea: this.workArea, scaleFactor: 1 },
          ...this.projectors,
        ]),
        events: new Listeners<WindowEvents>(),
      },
      messages: {
        on: (name: string, listener: (...args: unknown[]) => void, kinds?: PageKind[]) =>
          add(this.handlers, name, (sender: HostPage<Messages>, ...args: unknown[]) => {
            // Without a list of kinds a message is taken from every page but those of the kind
            // "online"; with a list, from those kinds alone.
            if (kinds?.includes(sender.kind) ?? sender.kind !== 'online') listener(sender, ...args)
          }),
      } as MessageHub<Messages>,
      signIn: {
        on: (listener) => {
          this.challenges.ask = listener
        },
        answer: (...answer) => this.challenges.answered.push(answer),
        cancel: (id) => this.challenges.answered.push([id]),
      },
      system: { run: unused, openExternal: unused, openFolder: unused, openFile: unused, notify: unused },
      dialogs: { forgetFolder: () => {}, dismiss: () => {} } as Partial<Shell['dialogs']> as Shell['dialogs'],
      services: { provide: (name, kinds, serve) => this.services.set(name, { kinds, serve }) },
    } as Partial<Shell> as Shell
  }

  /**
   * Puts a window there without the shell having opened it. A second window of the same id takes
   * the first one's place in the map, while page listeners, kept by id, stay.
   */
  addWindow(id: string, options: Partial<WindowOptions> = {}): HostWindow<Messages> {
    const { hidden = false, alwaysOnTop = false, x = 240, y = 130, width = 800, height = 500 } = options
    let isVisible = !hidden
    let bounds: Rect = { x, y, width, height }
    const { displays } = this.shell.windows.screen
    let home: Home = homeAt(bounds, displays())
    // Bounds and home change together, so getHome fits the place where the window was last put.
    const place = (chosen: Rect) => {
      bounds = chosen
      home = homeAt(chosen, displays())
    }
    const closed: Array<() => void> = []
    // Taken once, when the window is added: a later change of workArea doesn't move the centre. A
    // window of 90 by 90 is centred at x 595, y 330.
    const screen = this.shell.windows.screen.primary().workArea
    // Listeners are filed under the window's id and the event, such as "wheel loaded", the same
    // key that the method page puts together.
    const on = (event: string) => (listener: Listener) => add(this.pageListeners, `${id} ${event}`, listener)
    const window: HostWindow<Messages> = {
      id,
      isClosing: false,
      isVisible: () => isVisible,
      isAlwaysOnTop: () => alwaysOnTop,
      getBounds: () => bounds,
      getHome: () => home,
      setBounds: (change) => place({ ...bounds, ...change }),
      setShape: () => {},
      setSkipTaskbar: () => {},
      freeze: () => {},
      thaw: () => {},
      center: () => place({ ...bounds, x: (screen.width - bounds.width) / 2, y: (screen.height - bounds.height) / 2 }),
      show: () => {
        isVisible = true
      },
      hide: () => {
        isVisible = false
      },
      restore: () => {},
      focus: () => {},
      blur: () => {},
      // The window is gone from the map before its listeners run, so they no longer find it there.
      // Nothing can refuse the closing, as onClose ignores its listener.
      close: () => {
        this.windows.delete(id)
        for (const listener of closed) listener()
      },
      onClose: () => {},
      onClosed: (listener) => closed.push(listener),
      page: {
        windowId: id,
        kind: options.kind ?? 'shell',
        send: (name: string, ...args: unknown[]) => {
          // Noted before delivery, so sent keeps the order even when deliver leads to further
          // messages.
          this.sent.push([id, name, ...args])
          this.deliver(id, name, args)
        },
        // Scripts aren't run. A test that needs an answer from the page replaces this method.
        evaluate: async () => undefined as never,
        interrupt: () => {},
        onLoaded: on('loaded'),
        onceNavigated: on('navigated'),
        onDownload: on('downloaded'),
      } as Partial<HostPage<Messages>> as HostPage<Messages>,
    }
    this.windows.set(id, window)
    return window
  }

  /** A message as the page of the named window sends it. */
  receive<Name extends keyof Messages>(from: string, name: Name, ...args: Messages[Name]): void {
    // A window that isn't there yet is added first, with the default kind "shell".
    const sender = (this.windows.get(from) ?? this.addWindow(from)).page
    call(this.handlers, name, [sender, ...args])
  }

  /** A service of main as the page of the named window calls it: what travels is JSON, and failures keep their members. */
  service(windowId: string, name: string): object {
    const { kind } = (this.windows.get(windowId) ?? this.addWindow(windowId)).page
    const entry = this.services.get(name)
    // The kind of the window decides, as it was given to addWindow: an online page gets no service
    // meant for the shell's pages.
    if (!entry?.kinds.includes(kind)) throw new Error(`This page has no service "${name}"`)
    const service = entry.serve({ windowId, kind }) as Record<string, (...args: unknown[]) => unknown>
    // Every member read from it is an async function, so even getState has to be awaited. That
    // holds for "then" as well: don't await the proxy itself or return it bare from an async
    // function, but put it into an object, as recordScreen does.
    return new Proxy(service, {
      get:
        (_, method) =>
        async (...args: unknown[]) =>
          asJson(await service[String(method)]!(...(asJson(args) as unknown[]))),
    })
  }

  /** The window's page has loaded, or navigated. */
  page(windowId: string, event: 'loaded' | 'navigated'): void {
    // Listeners stay after a call, those of onceNavigated too, so each call reaches them again.
    // Without listeners nothing happens.
    call(this.pageListeners, `${windowId} ${event}`, [])
  }

  startAgain(args: string[], folder: string): void {
    // Does nothing before the shell has asked for its single instance, for later is empty until
    // then.
    this.later(args, folder)
  }

  /**
   * Listens from now on and returns a list that goes on filling; what was told before the call is
   * not in it.
   */
  hear<Name extends keyof WindowEvents>(name: Name): Array<WindowEvents[Name]> {
    const heard: Array<WindowEvents[Name]> = []
    this.shell.windows.events.on(name, (...args) => heard.push(args))
    return heard
  }
}

/**
 * undefined has no JSON and would make the parser throw, so it passes as it is. Inside an array it
 * becomes null, and as a member of an object it vanishes.
 */
function asJson(value: unknown): unknown {
  return value === undefined ? undefined : JSON.parse(JSON.stringify(value))
}

/**
 * Makes a new list instead of adding to the old one, so a listener that is added during a call
 * isn't reached by that same call.
 */
function add(listeners: Map<string, Listener[]>, name: string, listener: Listener): void {
  listeners.set(name, [...(listeners.get(name) ?? []), listener])
}

function call(listeners: Map<string, Listener[]>, name: string, args: unknown[]): void {
  for (const listener of listeners.get(name) ?? []) (listener as (...args: unknown[]) => void)(...args)
}
