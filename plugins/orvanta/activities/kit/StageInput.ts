import { DisplayObject, type Point } from './DisplayObject.ts'
import type { Stage } from './Stage.ts'

interface Press {
  pointerId: number
  target: DisplayObject
  start: Point
}

/** A finger that has moved further than this, in the stage's pixels, means to drag. */
const SLOP = 12
const WHEEL_LINE = 32
/** The page keeps these, so that the game can be left, and a lesson paged with a remote control. */
const PAGE_KEYS = /^(Tab|Escape|Page(Up|Down)|F\d+)$/

/** Hands pointer and keys to the objects of a stage. One pointer acts at a time. */
export class StageInput {
  /** Where the pointer that is down stands, or last stood. */
  pointer: Point = { x: 0, y: 0 }
  /** Ends what the keyboard has begun, such as carrying a tile. Any press does. */
  onInterrupt?: () => void
  private press?: Press
  private readonly stage: Stage

  constructor(stage: Stage, signal: AbortSignal) {
    this.stage = stage
    const { element } = stage
    element.addEventListener('pointerdown', (event) => this.handlePointerDown(event), { signal })
    element.addEventListener('pointermove', (event) => this.handlePointerMove(event), { signal })
    element.addEventListener('pointerup', (event) => this.handlePointerUp(event), { signal })
    element.addEventListener('pointercancel', (event) => this.handlePointerLoss(event), { signal })
    element.addEventListener('lostpointercapture', (event) => this.handlePointerLoss(event), { signal })
    element.addEventListener('contextmenu', (event) => this.press && event.preventDefault(), { signal })
    element.addEventListener('click', (event) => this.handleClick(event), { signal })
    element.addEventListener('keydown', (event) => this.handleKeyDown(event), { signal })
    element.addEventListener('wheel', (event) => this.handleWheel(event), { signal, passive: false })
    element.addEventListener('focusin', (event) => this.handleFocusIn(event), { signal })
    // The browser goes on ringing what a game focuses, once it has ringed the start button. A Tab from outside ends here.
    for (const type of ['pointerdown', 'keydown', 'keyup']) {
      element.addEventListener(type, () => element.classList.toggle('mod-by-pointer', type === 'pointerdown'), {
        signal,
      })
    }
  }

  get isPressed(): boolean {
    return this.press !== undefined
  }

  /** Ends whatever is being pressed, dragged or carried. */
  cancel(): void {
    this.endPress()?.handlers?.onCancel?.()
    this.onInterrupt?.()
  }

  private handlePointerDown(event: PointerEvent): void {
    if (this.press || event.button !== 0 || isTyping(event)) return
    const target = listenersAround(event)[0]
    this.onInterrupt?.()
    if (!target?.inputEnabled) return
    event.stopPropagation()
    // A dragged tile changes its parent, which would end a capture of its own.
    this.stage.element.setPointerCapture(event.pointerId)
    this.pointer = this.locate(event)
    this.press = { pointerId: event.pointerId, target, start: this.pointer }
    if (!this.stage.hasFocus) this.stage.element.focus({ preventScroll: true })
    target.handlers?.onPress?.(this.pointer)
    this.stage.loop.wake()
  }

  private handlePointerMove(event: PointerEvent): void {
    const { press } = this
    if (press?.pointerId !== event.pointerId) return
    this.pointer = this.locate(event)
    const distance = Math.hypot(this.pointer.x - press.start.x, this.pointer.y - press.start.y)
    const dragged = press.target.lineage.find(({ handlers, inputEnabled }) => inputEnabled && handlers?.onDrag)
    if (dragged && !press.target.handlers?.onDrag && distance > SLOP) {
      press.target.handlers?.onCancel?.()
      press.target = dragged
      dragged.handlers?.onPress?.(press.start)
    }
    press.target.handlers?.onDrag?.(this.pointer)
  }

  private handlePointerUp(event: PointerEvent): void {
    if (this.press?.pointerId !== event.pointerId) return
    this.pointer = this.locate(event)
    this.endPress()?.handlers?.onRelease?.(this.pointer)
  }

  private handlePointerLoss(event: PointerEvent): void {
    // What a finger first touched loses it to the stage.
    const isHandedOver = event.type === 'lostpointercapture' && event.target !== this.stage.element
    if (this.press?.pointerId === event.pointerId && !isHandedOver) this.endPress()?.handlers?.onCancel?.()
  }

  /** A click without a pointer comes from a screen reader or from voice control. */
  private handleClick(event: MouseEvent): void {
    if (event.detail === 0 && !isTyping(event)) listenersAround(event)[0]?.handlers?.onActivate?.()
  }

  private handleKeyDown(event: KeyboardEvent): void {
    if (event.ctrlKey || event.metaKey || event.altKey) return
    const listeners = this.press || event.isComposing ? [] : listenersAround(event)
    const isTaken = listeners.some(({ handlers }) => handlers?.onKey?.(event))
    const activates = !isTaken && !isTyping(event) && (event.key === 'Enter' || event.key === ' ')
    if (activates && !event.repeat && listeners[0]?.element === event.target) listeners[0]?.handlers?.onActivate?.()
    if (isTaken || activates) event.preventDefault()
    if (isTaken || !PAGE_KEYS.test(event.key)) event.stopPropagation()
  }

  private handleWheel(event: WheelEvent): void {
    if (event.ctrlKey) return
    const distance = (event.deltaY || event.deltaX) * (event.deltaMode === 0 ? 1 : WHEEL_LINE)
    if (listenersAround(event).some(({ handlers }) => handlers?.onWheel?.(distance))) event.preventDefault()
  }

  private handleFocusIn(event: FocusEvent): void {
    if (!this.press) DisplayObject.around(event.target)?.reveal()
  }

  private endPress(): DisplayObject | undefined {
    const target = this.press?.target
    this.press = undefined
    return target
  }

  /** The page may show the stage at any scale. */
  private locate({ clientX, clientY }: PointerEvent): Point {
    const { left, top, width, height } = this.stage.element.getBoundingClientRect()
    return {
      x: (clientX - left) * (width ? this.stage.width / width : 1),
      y: (clientY - top) * (height ? this.stage.height / height : 1),
    }
  }
}

/** From the inside out. */
function listenersAround({ target }: Event): DisplayObject[] {
  const inner = DisplayObject.around(target)
  return inner?.isReachable ? inner.lineage.filter(({ inputEnabled }) => inputEnabled) : []
}

const isTyping = ({ target }: Event) => target instanceof HTMLInputElement
