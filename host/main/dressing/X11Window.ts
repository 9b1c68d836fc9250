import type { XEvent } from 'x11'
import type { Rect, Screen, Shape } from '../../types.ts'
import { isOffScreen, isSameRect } from '../../windowRules.ts'
import { StillPicture } from './StillPicture.ts'
import { shapeRectangles } from './shapeRectangles.ts'
import type { DressedWindow, Look } from './WindowDressing.ts'
import { answer, type X11Connection } from './X11Connection.ts'

/** How long the window manager may take to put a window where we want it; what it does later is its own will. */
const settleMs = 2000
/** A page that hangs must not hold the screen. */
const longestFreezeMs = 1000

export class X11Window implements DressedWindow {
  /** The browser has shown the window, unseen by the user, and the window manager knows it. */
  readonly mapped: Promise<void>
  private readonly x: X11Connection
  private readonly id: number
  private readonly screen: Screen
  private readonly canFreeze: boolean
  private look: Look = { frame: false, alwaysOnTop: false, skipTaskbar: true, focusable: true, shape: [] }
  private bounds: Rect = { x: 0, y: 0, width: 0, height: 0 }
  private visible = true
  private onScreen = true
  private lastPlaced = performance.now()
  /** On the way to a place that we have asked for. */
  private isMoving = true
  private frameLeft = 0
  private frameTop = 0
  private resolveMapped: () => void = () => {}
  private moved: (bounds: Rect) => void = () => {}
  /** The window manager has put it into a frame of its own. */
  private isHeld = false
  /** The window manager has no say in it, so that it stays above programs that fill the screen. */
  private isFree = false
  /** Who had the keyboard before this window took it. */
  private typedBefore: number | undefined
  private picture: StillPicture | undefined
  private thawing: NodeJS.Timeout | undefined

  constructor(x: X11Connection, id: number, screen: Screen, canFreeze: boolean) {
    this.canFreeze = canFreeze
    this.x = x
    this.id = id
    this.screen = screen
    this.mapped = new Promise((resolve) => (this.resolveMapped = resolve))
    // It may have been shown before anybody listened.
    answer<{ mapState: number }>((reply) => x.client.GetWindowAttributes(id, reply)).then(
      ({ mapState }) => mapState > 0 && this.resolveMapped(),
      closedMeanwhile,
    )
    x.shape.SelectInput(id, 1)
    // The display keeps the window's picture beneath others. White stands in for a page that has yet to draw.
    x.client.ChangeWindowAttributes(id, { backgroundPixel: 0xffffff, backingStore: 2 })
    this.writeFrame()
    this.writeStates()
    this.cut()
  }

  dress(look: Look, bounds: Rect, visible: boolean): void {
    this.look = look
    this.visible = visible
    const { background } = look
    if (background) {
      this.x.client.ChangeWindowAttributes(this.id, { backgroundPixel: Number.parseInt(background.slice(1), 16) })
      this.x.client.ClearArea(this.id, 0, 0, 0, 0, 0)
    }
    if (look.alwaysOnTop && !look.frame) this.setFree()
    this.writeFrame()
    this.writeFocusable()
    this.tellStates()
    this.place(bounds)
    this.cut()
  }

  place(bounds: Rect): void {
    this.bounds = this.isFullScreen(bounds) ? { ...bounds, height: bounds.height - 1 } : bounds
    this.update()
    this.configure()
  }

  setShape(shape: Shape | null): void {
    this.look = { ...this.look, shape }
    this.cut()
  }

  setSkipTaskbar(skipTaskbar: boolean): void {
    this.look = { ...this.look, skipTaskbar }
    this.tellStates()
  }

  freeze({ x, y, width, height }: Rect): void {
    this.thaw()
    if (!this.canFreeze) return
    const left = Math.max(x, 0)
    const top = Math.max(y, 0)
    const area = { x: left, y: top, width: x + width - left, height: y + height - top }
    if (area.width <= 0 || area.height <= 0) return
    const scale = this.screen.primary().scaleFactor
    const scaled = Object.entries(area).map(([name, value]) => [name, Math.round(value * scale)])
    this.picture = new StillPicture(this.x, Object.fromEntries(scaled) as Rect)
    this.thawing = setTimeout(() => this.thaw(), longestFreezeMs)
  }

  thaw(): void {
    clearTimeout(this.thawing)
    this.picture?.remove()
    this.picture = undefined
  }

  show(): void {
    this.visible = true
    this.update()
  }

  hide(): void {
    this.visible = false
    this.update()
  }

  restore(): void {
    if (this.onScreen) this.x.client.MapWindow(this.id)
  }

  focus(): void {
    if (this.isFree) this.takeKeyboard().catch(closedMeanwhile)
    else this.x.askManager(this.id, '_NET_ACTIVE_WINDOW', [2, 0, 0])
  }

  blur(): void {
    this.giveKeyboardBack().catch(closedMeanwhile)
  }

  onMoved(listener: (bounds: Rect) => void): void {
    this.moved = listener
  }

  handle(event: XEvent): void {
    if (event.name === 'MapNotify') this.resolveMapped()
    // The browser drops the shape of a window whose size changes.
    if (event.name === 'ShapeNotify' && !event.shaped && this.look.shape) this.cut()
    if (event.name === 'ConfigureNotify') this.readPlace().catch(closedMeanwhile)
    if (event.name === 'ReparentNotify') this.takeParent(event.parent)
    if (event.name === 'DestroyNotify') this.blur()
    if (event.name === 'PropertyNotify' && event.atom === this.x.atom('_NET_FRAME_EXTENTS'))
      this.readFrame().catch(closedMeanwhile)
  }

  /**
   * Puts the window on the screen or takes it off. A place outside all displays counts as off, for the window manager
   * would pull the window back.
   */
  private update(): void {
    const { width, height } = this.x.desktop
    const { scaleFactor } = this.screen.primary()
    const displays = { x: 0, y: 0, width: width / scaleFactor, height: height / scaleFactor }
    const onScreen = this.visible && !isOffScreen(this.bounds, displays)
    // Whatever is done with it before the window manager has let go of it would be undone.
    if (this.isFree && this.isHeld) return
    if (onScreen === this.onScreen) return
    this.onScreen = onScreen
    if (onScreen) {
      this.writeStates()
      this.x.client.MapWindow(this.id)
      this.configure()
      if (!this.isFree) return
      this.x.client.RaiseWindow(this.id)
      this.focus()
    } else {
      this.blur()
      this.x.withdraw(this.id)
    }
  }

  /**
   * Window managers put a program that fills the screen above all that they care for. What is nobody's but ours stays
   * where we put it; then it is also ours to raise it and to give it the keyboard.
   */
  private setFree(): void {
    if (this.isFree) return
    this.isFree = true
    this.x.withdraw(this.id)
    this.onScreen = false
    this.x.client.ChangeWindowAttributes(this.id, { overrideRedirect: 1 })
  }

  private takeParent(parent: number): void {
    this.isHeld = parent !== this.x.root
    if (this.isFree) this.update()
  }

  private async takeKeyboard(): Promise<void> {
    if (!this.onScreen || !this.look.focusable) return
    const { client } = this.x
    const { focus } = await answer<{ focus: number }>((reply) => client.GetInputFocus(reply))
    if (focus !== this.id) this.typedBefore = focus
    else if (this.canFreeze) return
    // A Wayland desktop may have left it with a program of its own, and follows only a change.
    else client.SetInputFocus(0, 1)
    client.SetInputFocus(this.id, 1)
  }

  private async giveKeyboardBack(): Promise<void> {
    const { typedBefore } = this
    if (typedBefore === undefined) return
    this.typedBefore = undefined
    const { client } = this.x
    const { focus } = await answer<{ focus: number }>((reply) => client.GetInputFocus(reply))
    // Somebody may have gone on elsewhere. From a window that has closed, the keyboard has gone to nobody.
    if (focus === this.id || focus <= 1) client.SetInputFocus(typedBefore, 1)
  }

  /** What looks like a full-screen window is put above all others by window managers, also above those always on top. */
  private isFullScreen(window: Rect): boolean {
    const { width, height } = this.screen.displayOf(window).bounds
    return !this.look.frame && window.width >= width && window.height >= height
  }

  private configure(): void {
    if (!this.onScreen) return
    this.lastPlaced = performance.now()
    this.isMoving = true
    const scale = this.screen.primary().scaleFactor
    const scaled = (value: number) => Math.round(value * scale)
    this.x.client.ConfigureWindow(this.id, {
      x: scaled(this.bounds.x) + this.frameLeft,
      y: scaled(this.bounds.y) + this.frameTop,
      width: scaled(this.bounds.width),
      height: scaled(this.bounds.height),
    })
  }

  private cut(): void {
    const { shape } = this.look
    if (!shape) {
      this.x.shape.Mask(0, 0, this.id, 0, 0, 0)
      return
    }
    const rectangles = shapeRectangles(shape, this.screen.primary().scaleFactor)
    this.x.shape.Rectangles(
      0,
      0,
      this.id,
      0,
      0,
      rectangles.map(({ x, y, width, height }) => [x, y, width, height]),
    )
  }

  private writeFrame(): void {
    // Window managers heed this property only when its type is its own name.
    this.x.setNumbers(this.id, '_MOTIF_WM_HINTS', '_MOTIF_WM_HINTS', [2, 0, this.look.frame ? 1 : 0, 0, 0])
  }

  private writeFocusable(): void {
    if (!this.look.focusable) this.x.setNumbers(this.id, 'WM_HINTS', 'WM_HINTS', [1, 0, 0, 0, 0, 0, 0, 0, 0])
  }

  /** For a window that the window manager doesn't care for yet. */
  private writeStates(): void {
    const states = Object.entries(this.states())
    const set = states.filter(([, on]) => on).map(([name]) => this.x.atom(name as '_NET_WM_STATE_ABOVE'))
    this.x.setNumbers(this.id, '_NET_WM_STATE', 'ATOM', set)
  }

  private tellStates(): void {
    for (const [name, on] of Object.entries(this.states())) {
      this.x.askManager(this.id, '_NET_WM_STATE', [on ? 1 : 0, this.x.atom(name as '_NET_WM_STATE_ABOVE'), 0, 2, 0])
    }
  }

  private states() {
    return {
      _NET_WM_STATE_ABOVE: this.look.alwaysOnTop,
      _NET_WM_STATE_SKIP_TASKBAR: this.look.skipTaskbar,
      _NET_WM_STATE_SKIP_PAGER: this.look.skipTaskbar,
    }
  }

  /** A window's place is that of its frame, while the browser's windows count from their contents. */
  private async readFrame(): Promise<void> {
    const [left = 0, , top = 0] = await this.x.numbers(this.id, '_NET_FRAME_EXTENTS')
    if (left === this.frameLeft && top === this.frameTop) return
    this.frameLeft = left
    this.frameTop = top
    this.configure()
  }

  private async readPlace(): Promise<void> {
    const { client, root } = this.x
    const known = this.bounds
    const [size, corner] = await Promise.all([
      answer<{ width: number; height: number }>((reply) => client.GetGeometry(this.id, reply)),
      answer<{ destX: number; destY: number }>((reply) => client.TranslateCoordinates(this.id, root, 0, 0, reply)),
    ])
    if (!this.onScreen || known !== this.bounds) return
    const scale = this.screen.primary().scaleFactor
    const bounds = {
      x: Math.round((corner.destX - this.frameLeft) / scale),
      y: Math.round((corner.destY - this.frameTop) / scale),
      width: Math.round(size.width / scale),
      height: Math.round(size.height / scale),
    }
    if (isSameRect(bounds, known)) {
      this.isMoving = false
      // When the window changes later, what it showed before serves better than white.
      this.x.client.ChangeWindowAttributes(this.id, { backgroundPixmap: 0 })
    } else if (!this.isMoving || performance.now() - this.lastPlaced > settleMs) {
      this.bounds = bounds
      this.moved(bounds)
    }
  }
}

/** The display refuses to tell of a window that is no more. */
function closedMeanwhile(): void {}
