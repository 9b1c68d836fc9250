import type { Display, Flags } from '../types.ts'
import type { FromMain, MirroredValues, WindowState } from '../wire.ts'

/** Whose write it was, and its number there. */
export interface Write {
  by: Mirroring
  number: number
}

/** A page that keeps a mirror of the values. */
export interface Mirroring {
  tell(message: FromMain): void
}

/** The values that all pages read without waiting. Main owns them and tells each change to every page. */
export class SharedState {
  private readonly values = new Map<string, unknown>()
  private readonly pages = new Set<Mirroring>()

  constructor(flags: Flags, displays: Display[]) {
    this.values.set('flags', flags)
    this.values.set('displays', displays)
  }

  get flags(): Flags {
    return this.values.get('flags') as Flags
  }

  get displays(): Display[] {
    return this.values.get('displays') as Display[]
  }

  get(key: string): unknown {
    return this.values.get(key)
  }

  set(key: 'flags', value: Flags): void
  set(key: 'displays', value: Display[]): void
  set(key: `window:${string}`, value: WindowState | undefined, write?: Write): void
  set(key: `shared:${string}`, value: unknown, write?: Write): void
  set(key: string, value: unknown, write?: Write): void {
    if (value === undefined) this.values.delete(key)
    else this.values.set(key, value)
    for (const page of this.pages) {
      const confirms = page === write?.by ? write.number : undefined
      page.tell({ type: 'update', update: { key, value, confirms } })
    }
  }

  /** Answers a write that came to nothing, so that the page stops waiting for it. */
  confirm(key: string, write: Write): void {
    write.by.tell({ type: 'update', update: { key, value: this.values.get(key), confirms: write.number } })
  }

  all(): MirroredValues & { flags: Flags; displays: Display[] } {
    return { ...Object.fromEntries(this.values), ...this.basics() }
  }

  /** What is no secret from anybody. */
  basics(): { flags: Flags; displays: Display[] } {
    return { flags: this.flags, displays: this.displays }
  }

  add(page: Mirroring): void {
    this.pages.add(page)
  }

  remove(page: Mirroring): void {
    this.pages.delete(page)
  }
}
