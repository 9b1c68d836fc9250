/*
 * Opens the connection to an X display and makes it ready: the shape extension and the numbers of
 * all atom names are fetched once, before an instance exists, so that later calls turn a name into
 * a number without waiting. Requests with a reply go through `answer`, which makes a promise of a
 * callback; writes are sent without waiting, and a refusal of theirs ends in the empty error
 * handler. Events reach the added listeners after `desktop` has been brought up to date.
 */
import x11, { type XClient, type XDisplay, type XEvent, type XShape } from 'x11'
import type { Size } from '../../types.ts'

/** The connection to the X display with what the window dressing needs of it. */
export class X11Connection {
  readonly client: XClient
  readonly shape: XShape
  readonly root: number
  /** Bits a pixel of the screen. */
  readonly depth: number
  /** All displays together, in pixels. */
  desktop: Size
  private readonly atoms: Record<AtomName, number>
  private readonly listeners: Array<(event: XEvent) => void> = []

  static async open(display: string): Promise<X11Connection> {
    const opened = await answer<Parameters<Parameters<typeof x11.createClient>[1]>[1]>((reply) => {
      x11.createClient({ display }, reply)
    })
    const shape = await answer<XShape>((reply) => opened.client.require('shape', reply))
    // `false` makes the display create names that it doesn't know yet. The replies keep the order
    // of `atomNames`, which is what pairs name and number by index below.
    const numbers = await Promise.all(
      atomNames.map((name) => answer<number>((reply) => opened.client.InternAtom(false, name, reply))),
    )
    const atoms = Object.fromEntries(atomNames.map((name, index) => [name, numbers[index]]))
    return new X11Connection(opened.client, shape, opened.screen[0]!, atoms as Record<AtomName, number>)
  }

  private constructor(client: XClient, shape: XShape, screen: XDisplay['screen'][0], atoms: Record<AtomName, number>) {
    this.client = client
    this.shape = shape
    this.root = screen.root
    this.depth = screen.root_depth
    this.desktop = { width: screen.pixel_width, height: screen.pixel_height }
    this.atoms = atoms
    client.on('event', (event) => {
      // `desktop` changes before the listeners run, so that one that reads it on the same event
      // finds the new size. The event itself serves as the size, by its `width` and `height`.
      if (event.name === 'ConfigureNotify' && event.wid1 === this.root) this.desktop = event
      for (const listener of this.listeners) listener(event)
    })
    // A request about a window that has just closed is refused here; it has nothing left to do.
    client.on('error', () => {})
  }

  onEvent(listener: (event: XEvent) => void): void {
    this.listeners.push(listener)
  }

  atom(name: AtomName): number {
    return this.atoms[name]
  }

  /**
   * Each call replaces the whole mask that this connection had on the window, so name all wanted
   * events in one call.
   */
  listenTo(window: number, ...events: Array<keyof typeof x11.eventMask>): void {
    this.client.ChangeWindowAttributes(window, {
      eventMask: events.reduce((mask, name) => mask | x11.eventMask[name], 0),
    })
  }

  /**
   * Replaces the whole property. Each value takes four bytes, so five values give 20; a negative
   * value throws. An empty list leaves the property set but empty.
   */
  setNumbers(window: number, name: AtomName, type: AtomName, values: number[]): void {
    const data = Buffer.alloc(values.length * 4)
    for (const [index, value] of values.entries()) data.writeUInt32LE(value, index * 4)
    this.client.ChangeProperty(0, window, this.atom(name), this.atom(type), 32, data)
  }

  /**
   * Accepts a property of whatever type. One that isn't set gives an empty buffer, while a window
   * that is gone rejects.
   */
  async bytes(window: number, name: AtomName): Promise<Buffer> {
    const wanted = this.atom(name)
    const property = await answer<{ data: Buffer }>((reply) =>
      this.client.GetProperty(0, window, wanted, 0, 0, 1_000_000, reply),
    )
    return property.data
  }

  async numbers(window: number, name: AtomName): Promise<number[]> {
    const data = await this.bytes(window, name)
    // An unset property gives an empty list, so callers that take its first number must expect
    // `undefined`. Bytes that don't fill a number are dropped: 10 bytes give two numbers.
    return Array.from({ length: Math.floor(data.length / 4) }, (_, index) => data.readUInt32LE(index * 4))
  }

  /** Asks the window manager for something about a window. */
  askManager(window: number, what: AtomName, data: number[]): void {
    const mask = x11.eventMask.SubstructureNotify | x11.eventMask.SubstructureRedirect
    this.client.SendClientMessage(this.root, window, this.atom(what), 32, data, mask)
  }

  /** Takes a window from the screen and from the window manager's care; `MapWindow` brings it back. */
  withdraw(window: number): void {
    this.client.UnmapWindow(window)
    // A window that was already unmapped causes no event of its own, so the window manager is told
    // by this sent one as well, after the unmapping.
    const notice = x11.packEvent({ name: 'UnmapNotify', event: this.root, wid: window, fromConfigure: false })
    const mask = x11.eventMask.SubstructureNotify | x11.eventMask.SubstructureRedirect
    this.client.SendEvent(this.root, false, mask, notice)
  }

  end(): void {
    this.client.terminate()
  }
}

export function answer<Value>(ask: (reply: (error: Error | null, value: Value) => void) => void): Promise<Value> {
  return new Promise((resolve, reject) => ask((error, value) => (error ? reject(error) : resolve(value))))
}

/**
 * The source of `AtomName`: a name must stand here before `atom` accepts it.
 */
const atomNames = [
  'ATOM',
  'WM_HINTS',
  'WM_NAME',
  '_MOTIF_WM_HINTS',
  '_NET_ACTIVE_WINDOW',
  '_NET_CLIENT_LIST',
  '_NET_FRAME_EXTENTS',
  '_NET_WM_NAME',
  '_NET_WM_PID',
  '_NET_WM_STATE',
  '_NET_WM_STATE_ABOVE',
  '_NET_WM_STATE_SKIP_PAGER',
  '_NET_WM_STATE_SKIP_TASKBAR',
  '_NET_WM_WINDOW_TYPE',
  '_NET_WM_WINDOW_TYPE_DESKTOP',
  '_NET_WM_WINDOW_TYPE_DOCK',
  '_NET_WORKAREA',
] as const

export type AtomName = (typeof atomNames)[number]
