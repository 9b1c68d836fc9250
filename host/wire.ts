import type { AppInfo, Display, Flags, Home, PageKind, Rect, Shape } from './types.ts'

/** What main and all pages know of a window. */
export interface WindowState {
  visible: boolean
  alwaysOnTop: boolean
  bounds: Rect
  home: Home
}

export type WindowAction =
  | { do: 'setBounds'; bounds: Partial<Rect>; animate?: boolean }
  | { do: 'setShape'; shape: Shape | null }
  | { do: 'setSkipTaskbar'; skip: boolean }
  | { do: 'freeze'; area: Rect }
  | { do: 'center' | 'show' | 'hide' | 'restore' | 'focus' | 'blur' | 'close' | 'thaw' }

/**
 * Everything that pages read without waiting, as one flat table:
 * `window:ID` holds a `WindowState`, `shared:KEY` a shared value, `displays` a list of `Display`, `flags` the `Flags`.
 */
export type MirroredValues = Record<string, unknown>

/** A value as it now stands in main. `confirms` names the receiving page's own write that it answers. */
export interface Update {
  key: string
  /** Absent when nothing stands under the key any more. */
  value?: unknown
  confirms?: number
}

export type FromPage =
  | { type: 'message'; name: string; args: unknown[]; to?: string }
  | { type: 'event'; name: string; args: unknown[] }
  | { type: 'share'; key: string; value: unknown; write: number }
  | { type: 'window'; id: string; action: WindowAction; write: number }
  | { type: 'call'; call: number; service: string; method: string; args: unknown[] }
  | { type: 'path'; call: number; file: number }
  /** The browser knows of another screen, resolution or task bar. */
  | { type: 'screen' }

export type FromMain =
  | { type: 'message'; name: string; args: unknown[] }
  | { type: 'event'; name: string; args: unknown[] }
  | { type: 'update'; update: Update }
  | { type: 'refresh'; values: MirroredValues }
  /** `details` are the error's own members, such as a code by which callers tell failures apart. */
  | { type: 'answer'; call: number; value?: unknown; error?: string; details?: object }

/** What a page finds when it starts: its line to main and all that it may read at once. */
export interface HostPort {
  readonly windowId: string
  readonly kind: PageKind
  readonly info: AppInfo
  readonly values: MirroredValues & { flags: Flags; displays: Display[] }
  send(text: string): void
  /** Each text of main reaches every listener. */
  listen(listener: (text: string) => void): void
  /** Lets main ask the browser for the path of a file that the page holds. */
  offerFile(file: File): number
}

/** Arguments as JSON carries them: those left out at the end stay left out. */
export function jsonArguments(args: unknown[]): unknown[] {
  const last = args.findLastIndex((arg) => arg !== undefined)
  return args.slice(0, last + 1)
}
