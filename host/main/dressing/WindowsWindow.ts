import { fromPixels, toPixels } from '../../pixels.ts'
import type { Rect, Screen, Shape } from '../../types.ts'
import { isSameRect } from '../../windowRules.ts'
import type { DevToolsSession } from '../browser/DevTools.ts'
import { type Frame, frameAround } from './frameAround.ts'
import { shapeRectangles } from './shapeRectangles.ts'
import type { DressedWindow, Look } from './WindowDressing.ts'
import type { Handle, WindowsCalls } from './WindowsCalls.ts'

/** Which looks of a window are read and written, and the bits in them. */
const looks = { index: -16, popUp: 0x80000000, titleBar: 0xc00000, sizingBorder: 0x40000 }
const moreLooks = { index: -20, toolWindow: 0x80, noActivate: 0x8000000 }
const order = { aboveAll: -1, front: 0 }
const keep = { size: 1, place: 2, order: 4, keyboard: 0x10 }
const change = { frame: 0x20, show: 0x40, hide: 0x80 }
const restoreQuietly = 4

/** A window of the browser, told by Windows itself what it looks like. */
export class WindowsWindow implements DressedWindow {
  private readonly calls: WindowsCalls
  private readonly id: Handle
  private readonly session: Pick<DevToolsSession, 'send' | 'tell'>
  private readonly screen: Screen
  private readonly typedInto: () => Handle
  private wanted: Look = { frame: false, alwaysOnTop: false, skipTaskbar: false, focusable: true, shape: [] }
  private bounds: Rect = { x: 0, y: 0, width: 0, height: 0 }
  private visible = true
  /** Unknown until the page has told it. */
  private frame: Frame | undefined
  /** Where we have put the window, in pixels of the screen. */
  private shown: Rect | undefined
  private moved: (bounds: Rect) => void = () => {}

  /** `typedInto` is the window of another program that gets the keyboard back. */
  constructor(
    calls: WindowsCalls,
    id: Handle,
    session: Pick<DevToolsSession, 'send' | 'tell'>,
    screen: Screen,
    typedInto: () => Handle,
  ) {
    this.calls = calls
    this.id = id
    this.session = session
    this.screen = screen
    this.typedInto = typedInto
    // Out of sight until it is dressed.
    this.cut([])
  }

  get isFloating(): boolean {
    return this.wanted.alwaysOnTop
  }

  dress(look: Look, bounds: Rect, visible: boolean): void {
    this.wanted = look
    this.bounds = bounds
    this.visible = visible
    this.measure().catch((error) => console.error('WindowsWindow -> dress', error))
  }

  place(bounds: Rect): void {
    this.bounds = bounds
    this.update()
  }

  setShape(shape: Shape | null): void {
    this.wanted = { ...this.wanted, shape }
    this.update()
  }

  setSkipTaskbar(skipTaskbar: boolean): void {
    this.wanted = { ...this.wanted, skipTaskbar }
    this.writeMoreLooks()
  }

  freeze(): void {}

  thaw(): void {}

  show(): void {
    this.visible = true
    this.update()
    this.raise()
  }

  hide(): void {
    this.visible = false
    this.blur()
    this.update()
  }

  restore(): void {
    if (this.calls.IsIconic(this.id)) this.calls.ShowWindow(this.id, restoreQuietly)
  }

  /** The browser may do it, for the user has just pressed something of its own; this program may not. */
  focus(): void {
    if (this.wanted.focusable) this.session.tell('Page.bringToFront')
  }

  blur(): void {
    const { calls } = this
    const other = this.typedInto()
    if (!other || calls.GetForegroundWindow() !== this.id) return
    // Only whoever has the keyboard may give it away.
    const [own, owner] = [calls.GetCurrentThreadId(), calls.GetWindowThreadProcessId(this.id, null)]
    calls.AttachThreadInput(own, owner, true)
    calls.SetForegroundWindow(other)
    calls.AttachThreadInput(own, owner, false)
  }

  onMoved(listener: (bounds: Rect) => void): void {
    this.moved = listener
  }

  /** Follows what the user or the browser has done to the window meanwhile. */
  look(): void {
    const { calls, id, frame } = this
    if (!frame || !this.visible || calls.IsIconic(id)) return
    const place = calls.placeOf(id)
    if (!place) return
    if (this.shown && !isSameRect(place, this.shown)) {
      this.shown = place
      this.bounds = this.boundsAt(place, frame)
      this.moved(this.bounds)
    }
    // The browser drops the shape of a window that has changed.
    if (!this.wanted.frame && calls.GetWindowRgnBox(id, Buffer.alloc(16)) === 0) this.update()
  }

  private async measure(): Promise<void> {
    const { calls, id, wanted } = this
    // Windows keeps a window with a frame from becoming as small as a hub.
    if (!wanted.frame) {
      const bits = calls.GetWindowLongW(id, looks.index)
      calls.SetWindowLongW(id, looks.index, (bits & ~(looks.titleBar | looks.sizingBorder)) | looks.popUp)
      this.tell(order.front, keep.size | keep.place | keep.order | keep.keyboard | change.frame)
    }
    this.writeMoreLooks()
    this.frame = await frameAround(this.session).catch((error) => {
      // A window that shows some of its frame serves better than one that nobody sees.
      console.error('WindowsWindow -> measure', error)
      return { left: 0, top: 0, width: 0, height: 0 }
    })
    this.update()
    if (this.visible) this.raise()
  }

  private raise(): void {
    this.tell(this.isFloating ? order.aboveAll : order.front, keep.size | keep.place | keep.keyboard)
  }

  private update(): void {
    const { frame, visible } = this
    if (!frame) return
    this.shown = this.placeFor(this.bounds, frame)
    const flags = keep.order | keep.keyboard | (visible ? change.show : change.hide)
    this.tell(order.front, flags, this.shown)
    // The browser gives a window another size when it comes to a display of another density.
    const place = this.calls.placeOf(this.id)
    if (place && !isSameRect(place, this.shown)) this.tell(order.front, flags, this.shown)
    this.cut(this.wanted.frame ? null : (this.wanted.shape ?? [{ rect: { ...this.bounds, x: 0, y: 0 } }]))
  }

  private tell(after: Handle, flags: number, { x, y, width, height }: Rect = { x: 0, y: 0, width: 0, height: 0 }) {
    if (!this.calls.SetWindowPos(this.id, after, x, y, width, height, flags))
      console.warn('WindowsWindow -> tell: Windows has refused to change a window')
  }

  /** The bounds are those of the page, while a frame that is seen begins at their corner. */
  private placeFor({ x, y, width, height }: Rect, frame: Frame): Rect {
    const hidden = this.wanted.frame ? { left: 0, top: 0 } : frame
    const whole = { x: x - hidden.left, y: y - hidden.top, width: width + frame.width, height: height + frame.height }
    return rounded(toPixels(whole, this.screen.displayOf(this.bounds)))
  }

  private boundsAt(place: Rect, frame: Frame): Rect {
    const { x, y, width, height } = rounded(fromPixels(place, this.screen.displays()))
    const hidden = this.wanted.frame ? { left: 0, top: 0 } : frame
    return { x: x + hidden.left, y: y + hidden.top, width: width - frame.width, height: height - frame.height }
  }

  private writeMoreLooks(): void {
    const { calls, id, wanted, visible } = this
    const bits = calls.GetWindowLongW(id, moreLooks.index) & ~(moreLooks.toolWindow | moreLooks.noActivate)
    const set = (wanted.skipTaskbar ? moreLooks.toolWindow : 0) | (wanted.focusable ? 0 : moreLooks.noActivate)
    // The task bar looks at a window only when it comes.
    const stay = keep.size | keep.place | keep.order | keep.keyboard
    this.tell(order.front, stay | change.hide)
    calls.SetWindowLongW(id, moreLooks.index, bits | set)
    if (visible) this.tell(order.front, stay | change.show)
  }

  /** What remains of the window; without a shape all of it. */
  private cut(shape: Shape | null): void {
    const { calls, id } = this
    const { scaleFactor } = this.screen.displayOf(this.bounds)
    const left = Math.round((this.frame?.left ?? 0) * scaleFactor)
    const top = Math.round((this.frame?.top ?? 0) * scaleFactor)
    const rectangles = shape && shapeRectangles(shape, scaleFactor)
    const region = rectangles ? regionOf(rectangles.map((part) => ({ ...part, x: part.x + left, y: part.y + top }))) : 0
    calls.SetWindowRgn(id, region && calls.ExtCreateRegion(null, region.length, region), true)
  }
}

function rounded({ x, y, width, height }: Rect): Rect {
  return { x: Math.round(x), y: Math.round(y), width: Math.round(width), height: Math.round(height) }
}

/** Rectangles as Windows reads them: a header with their number and the corners around all, then the corners of each. */
function regionOf(rectangles: Rect[]): Buffer {
  const corners = rectangles.flatMap(({ x, y, width, height }) => [x, y, x + width, y + height])
  const most = corners.reduce((one, other) => Math.max(one, other), 0)
  return Buffer.from(
    Int32Array.from([32, 1, rectangles.length, corners.length * 4, 0, 0, most, most, ...corners]).buffer,
  )
}
