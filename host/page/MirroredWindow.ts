/*
 * Ties what StatefulWindow offers to two functions given by the caller, one that reads the state
 * and one that sends actions, and keeps no state of its own.
 */
import { StatefulWindow } from '../StatefulWindow.ts'
import type { WindowAction, WindowState } from '../wire.ts'

/** A window as a page sees it: read from the mirror, changed through main. */
export class MirroredWindow extends StatefulWindow {
  readonly id: string
  private readonly readState: () => WindowState
  private readonly send: (action: WindowAction) => void
  readonly onClosed: (listener: () => void) => void

  constructor(
    id: string,
    readState: () => WindowState,
    send: (action: WindowAction) => void,
    onClosed: (listener: () => void) => void,
  ) {
    super()
    this.id = id
    this.readState = readState
    this.send = send
    this.onClosed = onClosed
  }

  /**
   * Read anew each time, so a window object held for long follows the mirror.
   */
  protected override get state(): WindowState {
    return this.readState()
  }

  protected override act(action: WindowAction): void {
    this.send(action)
  }
}
