import type { ManagedWindow, Point, Screen } from '../types.ts'
import { movedOnto } from '../windowRules.ts'

/** Moves a window with the mouse, pen or finger that last went down on its page. */
export class PointerDrag {
  private readonly window: () => ManagedWindow | undefined
  private readonly screen: Screen
  private pressed: PointerEvent | undefined

  constructor(window: () => ManagedWindow | undefined, screen: Screen) {
    this.window = window
    this.screen = screen
    addEventListener('pointerdown', (event) => (this.pressed = event), { capture: true })
    for (const end of ['pointerup', 'pointercancel'] as const) {
      addEventListener(end, () => (this.pressed = undefined), { capture: true })
    }
  }

  start(): void {
    const pressed = this.pressed
    const window = this.window()
    if (!pressed || !window) return
    const { x, y } = window.getBounds()
    const grip: Point = { x: pressed.screenX - x, y: pressed.screenY - y }
    let goal: Point | undefined

    const move = (event: PointerEvent) => {
      if (event.pointerId !== pressed.pointerId) return
      // One move a frame: the window can't follow faster, and would trail behind the pointer.
      if (!goal) requestAnimationFrame(follow)
      goal = { x: event.screenX - grip.x, y: event.screenY - grip.y }
    }
    const follow = () => {
      if (goal) window.setBounds(goal)
      goal = undefined
    }
    const end = (event: PointerEvent) => {
      if (event.pointerId !== pressed.pointerId) return
      follow()
      this.keepWithinReach(window, { x: event.screenX, y: event.screenY })
      removeEventListener('pointermove', move, true)
      removeEventListener('pointerup', end, true)
      removeEventListener('pointercancel', end, true)
    }
    if (pressed.target instanceof Element) pressed.target.setPointerCapture(pressed.pointerId)
    addEventListener('pointermove', move, true)
    addEventListener('pointerup', end, true)
    addEventListener('pointercancel', end, true)
  }

  /** Of a window that juts out of the display under the pointer a finger could take hold no more. */
  private keepWithinReach(window: ManagedWindow, pointer: Point): void {
    const { bounds } = this.screen.displayOf({ ...pointer, width: 1, height: 1 })
    window.setBounds(movedOnto(window.getBounds(), bounds))
  }
}
