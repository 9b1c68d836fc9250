/*
 * Gives windows one common surface over two things that a subclass supplies. Questions are
 * answered at once from `state`, while each command becomes a plain action object handed to `act`.
 * Nothing here changes the state itself, so when a getter shows the effect of a command depends on
 * the subclass.
 */
import type { Home, ManagedWindow, Rect, Shape } from './types.ts'
import type { WindowAction, WindowState } from './wire.ts'

/** A window that is read from its state and changed by actions; main and pages keep the one and do the other in their own way. */
export abstract class StatefulWindow implements ManagedWindow {
  abstract readonly id: string
  protected abstract readonly state: WindowState

  protected abstract act(action: WindowAction): void

  abstract onClosed(listener: () => void): void

  isVisible(): boolean {
    return this.state.visible
  }

  isAlwaysOnTop(): boolean {
    return this.state.alwaysOnTop
  }

  getBounds(): Rect {
    // A copy, so a caller who alters the rectangle doesn't alter the state.
    return { ...this.state.bounds }
  }

  getHome(): Home {
    return this.state.home
  }

  setBounds(bounds: Partial<Rect>, animate?: boolean): void {
    // The bounds may name only some sides and are passed on as they are; filling in the rest is
    // left to `act`.
    this.act({ do: 'setBounds', bounds, animate })
  }

  setShape(shape: Shape | null): void {
    this.act({ do: 'setShape', shape })
  }

  setSkipTaskbar(skip: boolean): void {
    this.act({ do: 'setSkipTaskbar', skip })
  }

  freeze(area: Rect): void {
    this.act({ do: 'freeze', area })
  }

  thaw(): void {
    this.act({ do: 'thaw' })
  }

  center(): void {
    this.act({ do: 'center' })
  }

  show(): void {
    this.act({ do: 'show' })
  }

  hide(): void {
    this.act({ do: 'hide' })
  }

  restore(): void {
    this.act({ do: 'restore' })
  }

  focus(): void {
    this.act({ do: 'focus' })
  }

  blur(): void {
    this.act({ do: 'blur' })
  }

  close(): void {
    this.act({ do: 'close' })
  }
}
