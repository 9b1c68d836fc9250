/*
 * Links a page to main through a port that carries JSON texts. What the page does goes out through
 * `tell`; what main sends comes in through `receive`, which hands it to listeners, to the mirror
 * or to the call that waits for it. Windows, flags, displays and shared data are read from the
 * mirror without asking main. A change to a window or to shared data goes into the mirror first,
 * and its message carries what the mirror returned for that write.
 */
import { createScreen } from '../createScreen.ts'
import { Listeners } from '../Listeners.ts'
import { Mirror } from '../Mirror.ts'
import type { Display, Emitter, Flags, ManagedWindow, Screen, SharedData, Table, WindowManager } from '../types.ts'
import { afterAction } from '../windowRules.ts'
import type { FromMain, FromPage, HostPort, WindowAction, WindowState } from '../wire.ts'
import { jsonArguments } from '../wire.ts'
import { MirroredWindow } from './MirroredWindow.ts'
import { PointerDrag } from './PointerDrag.ts'
import type { PageHost, Remote } from './types.ts'

/** Stands in the shell's own pages and around bridge scripts; main puts it there before any other script runs. */
declare const desktopHostPort: HostPort | undefined

/** The page's access to the desktop host. A page connects once and shares what it gets. */
export function connectHost<Messages extends Table, Events extends Table>(): PageHost<Messages, Events> {
  // `typeof` is needed: where no script has defined the constant, naming it directly would throw a
  // ReferenceError instead of this message.
  if (typeof desktopHostPort === 'undefined') throw new Error('This page runs outside the desktop host')
  return new ConnectedPage<Messages, Events>(desktopHostPort)
}

class ConnectedPage<Messages extends Table, Events extends Table>
  implements PageHost<Messages, Events>, WindowManager<Events>
{
  readonly windowId: string
  readonly info: HostPort['info']
  /**
   * The page is its own window manager, so `windows.get` and `get` are the same method.
   */
  readonly windows: WindowManager<Events> = this
  readonly events: Emitter<Events>
  /**
   * Fields are set before the constructor's body makes the mirror, so these functions may reach
   * for it only when called.
   */
  readonly shared: SharedData = {
    get: (key) => this.mirror.get(`shared:${key}`),
    set: (key, value) => {
      const write = this.mirror.write(`shared:${key}`, value)
      this.tell({ type: 'share', key, value, write })
    },
  }
  readonly screen: Screen = createScreen(() => this.mirror.get('displays') as Display[])
  private readonly port: HostPort
  private readonly mirror: Mirror
  private readonly drag: PointerDrag
  private readonly messageListeners = new Listeners<Messages>()
  private readonly eventListeners = new Listeners<Events>()
  /** By the keys of their windows. */
  private readonly closedListeners = new Listeners<Record<string, []>>()
  private readonly screenListeners: Array<() => void> = []
  /**
   * Calls that main hasn't answered yet, by their numbers. An entry goes when its answer comes.
   */
  private readonly calls = new Map<number, (answer: { value?: unknown; error?: string; details?: object }) => void>()
  private lastCall = 0

  constructor(port: HostPort) {
    this.port = port
    this.windowId = port.windowId
    this.info = port.info
    this.mirror = new Mirror(port.values)
    this.drag = new PointerDrag(() => this.get(this.windowId), this.screen)
    this.events = {
      on: (name, listener) => this.eventListeners.on(name, listener),
      once: (name, listener) => this.eventListeners.once(name, listener),
      off: (name, listener) => this.eventListeners.off(name, listener),
      // Listeners in this page get the original arguments at once, after main has been told; they
      // don't wait for main.
      emit: (name, ...args) => {
        this.tell({ type: 'event', name: String(name), args: jsonArguments(args) })
        this.eventListeners.emit(name, ...args)
      },
    }
    // Comes after the mirror is made, since `receive` writes to it.
    port.listen((text) => this.receive(JSON.parse(text)))
    // The type lacks what the browser's screen can.
    const screen = globalThis.screen as unknown as EventTarget
    // Only tells main. The page's own screen listeners run later, when new displays arrive in the
    // mirror.
    screen.addEventListener('change', () => this.tell({ type: 'screen' }))
    // No window manager gives the keyboard to a window that floats above all others.
    addEventListener('click', () => this.takeKeyboard(), { capture: true })
  }

  get flags(): Readonly<Flags> {
    return this.mirror.get('flags') as Flags
  }

  /**
   * Gives undefined for a window that the mirror doesn't hold. Each call makes a new object, so
   * compare windows by id.
   */
  get(id: string): ManagedWindow | undefined {
    const key = `window:${id}`
    const first = this.mirror.get(key) as WindowState | undefined
    if (!first) return undefined
    // Once the window has left the mirror, its object still answers, with the state it had when it
    // was fetched, but as invisible.
    const state = () => (this.mirror.get(key) as WindowState | undefined) ?? { ...first, visible: false }
    return new MirroredWindow(
      id,
      state,
      (action) => this.act(id, action),
      (listener) => this.closedListeners.once(key, listener),
    )
  }

  all(): ManagedWindow[] {
    return this.mirror
      .keys()
      .filter((key) => key.startsWith('window:'))
      .map((key) => this.get(key.slice('window:'.length))!)
  }

  send<Name extends keyof Messages>(name: Name, ...args: Messages[Name]): void {
    this.tell({ type: 'message', name: String(name), args: jsonArguments(args) })
  }

  sendTo<Name extends keyof Messages>(windowId: string, name: Name, ...args: Messages[Name]): void {
    this.tell({ type: 'message', name: String(name), args: jsonArguments(args), to: windowId })
  }

  on<Name extends keyof Messages>(name: Name, listener: (...args: Messages[Name]) => void): void {
    this.messageListeners.on(name, listener)
  }

  off<Name extends keyof Messages>(name: Name, listener: (...args: Messages[Name]) => void): void {
    this.messageListeners.off(name, listener)
  }

  /**
   * Any string property becomes a method that asks main: on a page's first call,
   * `service('files').open('a')` sends call 1 with service "files" and method "open". Names aren't
   * checked here.
   */
  service<Service extends object>(name: string): Remote<Service> {
    const caller =
      (method: string) =>
      (...args: unknown[]) =>
        this.ask((call) => ({ type: 'call', call, service: name, method, args: jsonArguments(args) }))
    // A service must not look like a promise, or `await` would call it.
    return new Proxy({} as Remote<Service>, {
      get: (_, method) => (typeof method === 'string' && method !== 'then' ? caller(method) : undefined),
    })
  }

  onScreenChanged(listener: () => void): void {
    this.screenListeners.push(listener)
  }

  /**
   * Does nothing unless a pointer is down, as the drag starts from the last press.
   */
  startDrag(): void {
    this.drag.start()
  }

  /**
   * A File can't travel as JSON, so the port keeps it and main gets only the number under which it
   * was offered.
   */
  async pathOfFile(file: File): Promise<string> {
    return String(await this.ask((call) => ({ type: 'path', call, file: this.port.offerFile(file) })))
  }

  private takeKeyboard(): void {
    const window = this.get(this.windowId)
    if (window?.isAlwaysOnTop()) window.focus()
  }

  /**
   * Writes the expected outcome to the mirror before main hears of it, so that reading the window
   * right after an action already shows the change. For a window that has closed, the action is
   * dropped.
   */
  private act(id: string, action: WindowAction): void {
    const state = this.mirror.get(`window:${id}`) as WindowState | undefined
    if (!state) return
    const write = this.mirror.write(`window:${id}`, afterAction(state, action, this.screen))
    this.tell({ type: 'window', id, action, write })
  }

  /**
   * Registers the call before sending the question, so that its answer finds it. Numbers start at
   * 1 and don't repeat within a page. The promise stays open until main answers; an error becomes
   * an Error that also carries the fields of `details`.
   */
  private ask(question: (call: number) => FromPage): Promise<unknown> {
    const call = ++this.lastCall
    return new Promise((resolve, reject) => {
      this.calls.set(call, ({ value, error, details }) =>
        error === undefined ? resolve(value) : reject(Object.assign(new Error(error), details)),
      )
      this.tell(question(call))
    })
  }

  private tell(message: FromPage): void {
    this.port.send(JSON.stringify(message))
  }

  private receive(message: FromMain): void {
    switch (message.type) {
      case 'message':
        this.messageListeners.emit(message.name, ...(message.args as Messages[string]))
        break
      case 'event':
        this.eventListeners.emit(message.name, ...(message.args as Events[string]))
        break
      case 'update':
        // The mirror comes first, so that the listeners called below already read the new values.
        this.mirror.receive(message.update)
        // Only a window that has closed loses its value.
        if (message.update.value === undefined) this.closedListeners.emit(message.update.key)
        if (message.update.key === 'displays') for (const listener of this.screenListeners) listener()
        break
      case 'refresh':
        this.mirror.refresh(message.values)
        break
      case 'answer':
        // An answer to an unknown number is ignored.
        this.calls.get(message.call)?.(message)
        this.calls.delete(message.call)
    }
  }
}
