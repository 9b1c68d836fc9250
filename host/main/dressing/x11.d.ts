/** The part of the X client that the window dressing uses. */
declare module 'x11' {
  // The type promises a value even beside an error, so look at `error` first, as `answer` does.
  export type Reply<Value> = (error: Error | null, value: Value) => void

  // One type for all events, though each kind fills only some of the fields: check `name` before
  // relying on one.
  export interface XEvent {
    name: string
    wid: number
    /** Of `ConfigureNotify`: the window that has changed, while `wid` is the one that hears of it. */
    wid1: number
    /**
     * `ShapeNotify` names its window here, not in `wid`.
     */
    window: number
    parent: number
    atom: number
    x: number
    y: number
    width: number
    height: number
    overrideRedirect: boolean | number
    /**
     * 0 once the window has lost its shape.
     */
    shaped: number
  }

  export interface XProperty {
    type: number
    data: Buffer
  }

  // Methods without a `reply` return before the display has acted, and a refusal arrives as an
  // `error` event. The display still handles the requests of one connection in the order they were
  // sent.
  export interface XClient {
    on(name: 'event', listener: (event: XEvent) => void): void
    on(name: 'error', listener: (error: Error) => void): void
    on(name: 'end', listener: () => void): void
    terminate(): void
    require(extension: 'shape', reply: Reply<XShape>): void
    require(extension: 'xtest', reply: Reply<XTest>): void
    require(extension: 'randr', reply: Reply<XRandr>): void
    require(extension: 'composite', reply: Reply<XComposite>): void
    QueryTree(window: number, reply: Reply<{ children: number[] }>): void
    InternAtom(onlyExisting: boolean, name: string, reply: Reply<number>): void
    ChangeWindowAttributes(
      window: number,
      values: {
        /**
         * Replaces this client's earlier mask on the window instead of adding to it.
         */
        eventMask?: number
        backgroundPixel?: number
        /**
         * No background: the display paints nothing by itself, and the old contents stay until the
         * program draws.
         */
        backgroundPixmap?: 0
        backingStore?: 2
        /**
         * The window manager is no longer asked when the window is mapped or moved.
         */
        overrideRedirect?: 1
      },
    ): void
    /**
     * A width or height of 0 reaches to the far edge of the window.
     */
    ClearArea(window: number, x: number, y: number, width: number, height: number, exposures: number): void
    /**
     * `mapState` is 0 for an unmapped window, 1 for a mapped one with an unmapped ancestor, and 2
     * for one that can be seen.
     */
    GetWindowAttributes(window: number, reply: Reply<{ mapState: number }>): void
    ChangeProperty(mode: number, window: number, name: number, type: number, format: number, data: Buffer): void
    /**
     * `offset` and `length` count units of four bytes, and a `type` of 0 accepts any.
     */
    GetProperty(
      remove: 0,
      window: number,
      name: number,
      type: number,
      offset: number,
      length: number,
      reply: Reply<XProperty>,
    ): void
    /**
     * Values left out stay as they are.
     */
    ConfigureWindow(window: number, values: Partial<Record<'x' | 'y' | 'width' | 'height', number>>): void
    RaiseWindow(window: number): void
    /**
     * `focus` can also be 0 for nobody or 1 for whatever is under the pointer; neither is a
     * window.
     */
    GetInputFocus(reply: Reply<{ focus: number }>): void
    SetInputFocus(window: number, revertTo: 1): void
    /**
     * Only reserves a number; the object exists once a create request has used it.
     */
    AllocID(): number
    CreatePixmap(pixmap: number, drawable: number, depth: number, width: number, height: number): void
    FreePixmap(pixmap: number): void
    /**
     * With `subwindowMode` 1, copying from a window includes what its child windows show.
     */
    CreateGC(context: number, drawable: number, values: { subwindowMode: 1 }): void
    FreeGC(context: number): void
    CopyArea(
      from: number,
      to: number,
      context: number,
      fromX: number,
      fromY: number,
      toX: number,
      toY: number,
      width: number,
      height: number,
    ): void
    CreateWindow(
      window: number,
      parent: number,
      x: number,
      y: number,
      width: number,
      height: number,
      borderWidth: number,
      depth: 0,
      inputOrOutput: 0,
      visual: 0,
      values: { backgroundPixmap: number; overrideRedirect: 1 },
    ): void
    DestroyWindow(window: number): void
    MapWindow(window: number): void
    UnmapWindow(window: number): void
    /**
     * Format 32 has room for five numbers.
     */
    SendClientMessage(
      destination: number,
      window: number,
      type: number,
      format: 32,
      data: number[],
      eventMask: number,
    ): void
    SendEvent(destination: number, propagate: boolean, eventMask: number, event: Buffer): void
    GetGeometry(drawable: number, reply: Reply<{ width: number; height: number; depth: number }>): void
    /**
     * From 0, 0 of a window to the root, this gives the place of its contents, whatever frame
     * surrounds it.
     */
    TranslateCoordinates(
      from: number,
      to: number,
      x: number,
      y: number,
      reply: Reply<{ destX: number; destY: number }>,
    ): void
    /**
     * The area must lie within the drawable, and a window must be viewable, or the display
     * refuses.
     */
    GetImage(
      format: 2,
      drawable: number,
      x: number,
      y: number,
      width: number,
      height: number,
      planes: number,
      reply: Reply<{ depth: number; data: Buffer }>,
    ): void
  }

  export interface XShape {
    /**
     * Kind 0 cuts what is seen, kind 2 what takes the pointer. An empty list leaves nothing of it.
     */
    Rectangles(operation: 0, kind: 0 | 2, window: number, x: number, y: number, rectangles: number[][]): void
    /**
     * A bitmap of 0 removes the cut, so the window is a full rectangle again.
     */
    Mask(operation: 0, kind: 0 | 2, window: number, x: number, y: number, bitmap: 0): void
    SelectInput(window: number, on: 1): void
  }

  export interface XComposite {
    /**
     * Under `Automatic` the display still paints the windows onto the screen itself.
     */
    readonly Redirect: { Automatic: 0 }
    RedirectSubwindows(window: number, how: 0): void
    UnredirectSubwindows(window: number, how: 0): void
  }

  /** Acts as mouse and keyboard. */
  export interface XTest {
    readonly KeyPress: 2
    readonly KeyRelease: 3
    readonly ButtonPress: 4
    readonly ButtonRelease: 5
    readonly MotionNotify: 6
    /**
     * For the key types, `button` carries the key code.
     */
    FakeInput(type: 2 | 3 | 4 | 5 | 6, button: number, delay: number, root: number, x: number, y: number): void
  }

  /** What lights the displays, and gives them other sizes. */
  export interface XRandr {
    /**
     * `config_timestamp` has to be passed on to `SetCrtcConfig`, which is turned down if the
     * configuration has changed since.
     */
    GetScreenResources(
      root: number,
      reply: Reply<{ config_timestamp: number; crtcs: number[]; outputs: number[] }>,
    ): void
    CreateMode(root: number, mode: { width: number; height: number; name: string }, reply: Reply<number>): void
    /**
     * An output can show a created mode only after this.
     */
    AddOutputMode(output: number, mode: number): void
    /**
     * Active displays must fit into the new size, so shrink them first and enlarge them
     * afterwards.
     */
    SetScreenSize(root: number, width: number, height: number, widthInMm: number, heightInMm: number): void
    /**
     * Look at `status` as well as at the error: a refusal for an outdated time arrives there, and
     * 0 means success.
     */
    SetCrtcConfig(
      crtc: number,
      time: 0,
      configTime: number,
      x: number,
      y: number,
      mode: number,
      rotation: 1,
      outputs: number[],
      reply: Reply<{ status: number }>,
    ): void
  }

  export interface XDisplay {
    client: XClient
    screen: Array<{ root: number; root_depth: number; pixel_width: number; pixel_height: number }>
  }

  const x11: {
    createClient(options: { display?: string }, reply: Reply<XDisplay>): XClient
    eventMask: Record<'SubstructureNotify' | 'SubstructureRedirect' | 'StructureNotify' | 'PropertyChange', number>
    packEvent(event: { name: 'UnmapNotify'; event: number; wid: number; fromConfigure: boolean }): Buffer
  }
  export default x11
}
