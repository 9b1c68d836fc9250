import type { AppInfo, Flags, Table, WindowManager } from '../types.ts'

/** A service of main seen from a page: every method answers later. */
export type Remote<Service> = {
  [Name in keyof Service]: Service[Name] extends (...args: infer Args) => infer Result
    ? (...args: Args) => Promise<Awaited<Result>>
    : never
}

/** The desktop host as the shell's pages use it. */
export interface PageHost<Messages extends Table, Events extends Table> {
  readonly windowId: string
  readonly info: AppInfo
  readonly flags: Readonly<Flags>
  readonly windows: WindowManager<Events>
  /** To main, or by way of main to the page of another window. */
  send<Name extends keyof Messages>(name: Name, ...args: Messages[Name]): void
  sendTo<Name extends keyof Messages>(windowId: string, name: Name, ...args: Messages[Name]): void
  on<Name extends keyof Messages>(name: Name, listener: (...args: Messages[Name]) => void): void
  off<Name extends keyof Messages>(name: Name, listener: (...args: Messages[Name]) => void): void
  service<Service extends object>(name: string): Remote<Service>
  /** Another display, resolution or arrangement, or a task bar that came or went. */
  onScreenChanged(listener: () => void): void
  /** Moves the window with the pointer until it is released. */
  startDrag(): void
  /** The path of a file that the user dropped or chose. */
  pathOfFile(file: File): Promise<string>
}
