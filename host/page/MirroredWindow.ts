import type { ManagedWindow, Rect, Shape } from '../types.ts'
import type { WindowAction, WindowState } from '../wire.ts'

/** A window as a page sees it: read from the mirror, changed through main. */
export class MirroredWindow implements ManagedWindow {
  readonly id: string
  private readonly state: () => WindowState
  private readonly act: (action: WindowAction) => void

  constructor(id: string, state: () => WindowState, act: (action: WindowAction) => void) {
    this.id = id
    this.state = state
    this.act = act
  }

  isVisible(): boolean {
    return this.state().visible
  }

  isAlwaysOnTop(): boolean {
    return this.state().alwaysOnTop
  }

  getBounds(): Rect {
    return { ...this.state().bounds }
  }

  setBounds(bounds: Partial<Rect>, animate?: boolean): void {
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

  close(): void {
    this.act({ do: 'close' })
  }
}
