import { DisplayObject, type Point } from './DisplayObject.ts'
import type { Stage } from './Stage.ts'

interface Press {
  target: DisplayObject
  start: Point
}

/** A finger that has moved further than this share of the least that it is to hit means to drag. */
const SLOP = 0.3
const WHEEL_LINE = 32
/** The page keeps these, so that the game can be left, and a lesson paged with a remote control. */
const PAGE_KEYS = /^(Tab|Escape|Page(Up|Down)|F\d+)$/

/** Hands pointers and keys to the objects of a stage. Several hands may act at a time, but only one on each object. */
export class StageInput {
  /** Ends what the keyboard has begun, such as carrying a tile. Any press does. */
  onInterrupt?: () => void
  /** By the ids of their pointers. */
  private readonly presses = new Map<number, Press>()
  private readonly stage: Stage
  /** Since the last pointer came down. */
  private hasReleased = false

  constructor(stage: Stage, signal: AbortSignal) {
    this.stage = stage
    const { element } = stage
    element.addEventListener('pointerdown', (event) => this.handlePointerDown(event), { signal })
    element.addEventListener('pointermove', (event) => this.handlePointerMove(event), { signal })
    element.addEventListener('pointerup', (event) => this.handlePointerUp(event), { signal })
    element.addEventListener('pointercancel', (event) => this.handlePointerLoss(event), { signal })
    element.addEventListener('lostpointercapture', (event) => this.handlePointerLoss(event), { signal })
    element.addEventListener('contextmenu', (event) => this.isPressed && event.preventDefault(), { signal })
    element.addEventListener('mousedown', (event) => this.handleMouseDown(event), { signal })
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
    return this.presses.size > 0
  }

  /** Ends whatever is being pressed, dragged or carried. */
  cancel(): void {
    const targets = [...this.presses.values()].map(({ target }) => target)
    this.presses.clear()
    for (const { handlers } of targets) handlers?.onCancel?.()
    this.onInterrupt?.()
  }

  private handlePointerDown(event: PointerEvent): void {
    this.hasReleased = false
    const target = listenersAround(event)[0]
    if (this.presses.has(event.pointerId) || this.isHeld(target) || event.button !== 0 || isTyping(event)) return
    this.onInterrupt?.()
    if (!target?.inputEnabled) return
    event.stopPropagation()
    // A dragged tile changes its parent, which would end a capture of its own.
    this.stage.element.setPointerCapture(event.pointerId)
    const start = this.locate(event)
    this.presses.set(event.pointerId, { target, start })
    if (!this.stage.hasFocus) this.stage.element.focus({ preventScroll: true })
    target.handlers?.onPress?.(start)
    this.stage.loop.wake()
  }

  private handlePointerMove(event: PointerEvent): void {
    const press = this.presses.get(event.pointerId)
    if (!press) return
    const pointer = this.locate(event)
    const distance = Math.hypot(pointer.x - press.start.x, pointer.y - press.start.y)
    const dragged = press.target.lineage.find(({ handlers, inputEnabled }) => inputEnabled && handlers?.onDrag)
    if (dragged && !press.target.handlers?.onDrag && distance > SLOP * this.stage.touchSize) {
      press.target.handlers?.onCancel?.()
      if (this.isHeld(dragged)) {
        this.presses.delete(event.pointerId)
        return
      }
      press.target = dragged
      dragged.handlers?.onPress?.(press.start)
    }
    press.target.handlers?.onDrag?.(pointer)
  }

  private handlePointerUp(event: PointerEvent): void {
    const handlers = this.endPress(event)?.handlers
    this.hasReleased = Boolean(handlers?.onRelease)
    handlers?.onRelease?.(this.locate(event))
  }

  private handlePointerLoss(event: PointerEvent): void {
    // What a finger first touched loses it to the stage.
    const isHandedOver = event.type === 'lostpointercapture' && event.target !== this.stage.element
    if (!isHandedOver) this.endPress(event)?.handlers?.onCancel?.()
  }

  /** The browser repeats a tap as a mouse's, which would take the focus from where the game has put it by then. */
  private handleMouseDown(event: MouseEvent): void {
    if (this.hasReleased) event.preventDefault()
  }

  /** A click without a pointer comes from a screen reader or from voice control. */
  private handleClick(event: MouseEvent): void {
    if (event.detail === 0 && !isTyping(event)) listenersAround(event)[0]?.handlers?.onActivate?.()
  }

  private handleKeyDown(event: KeyboardEvent): void {
    if (event.ctrlKey || event.metaKey || event.altKey) return
    const around = listenersAround(event)
    const listeners = this.isHeld(around[0]) ? [] : around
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
    const focused = DisplayObject.around(event.target)
    if (!this.isHeld(focused)) focused?.reveal()
  }

  private isHeld(object?: DisplayObject): boolean {
    return [...this.presses.values()].some(({ target }) => target === object)
  }

  private endPress({ pointerId }: PointerEvent): DisplayObject | undefined {
    const target = this.presses.get(pointerId)?.target
    this.presses.delete(pointerId)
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
