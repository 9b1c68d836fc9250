import { SlowLanes } from './SlowLanes.ts'

export const WINDOW = 5 * 60_000

/** Counts what may happen only so often within some time, by a name such as an account and an address. */
export class Tries {
  readonly lanes = new SlowLanes()
  /** The oldest first. */
  private readonly counts = new Map<string, { count: number; since: number }>()
  private readonly window: number

  constructor(window = WINDOW) {
    this.window = window
  }

  countOf(name: string, now: number): number {
    for (const [known, { since }] of this.counts) {
      // One that lies far ahead was counted before the clock was put back.
      if (Math.abs(now - since) <= this.window) break
      this.counts.delete(known)
    }
    return this.counts.get(name)?.count ?? 0
  }

  add(name: string, now: number): void {
    const count = this.countOf(name, now) + 1
    this.counts.set(name, { count, since: this.counts.get(name)?.since ?? now })
  }

  /** Counts a try before it is judged, so that many at once don't slip through. False: too many in the last minutes. */
  begin(name: string, allowed: number, now: number): boolean {
    if (this.countOf(name, now) >= allowed) return false
    this.add(name, now)
    return true
  }

  takeBack(name: string, tries: number): void {
    const known = this.counts.get(name)
    if (known) known.count = Math.max(0, known.count - tries)
  }

  forget(name: string): void {
    this.counts.delete(name)
  }
}
