const WINDOW = 5 * 60_000

/** Counts tries at guessable things, by a name such as an account and an address. */
export class Tries {
  private readonly counts = new Map<string, { count: number; since: number }>()

  /** Counts a try before it is judged, so that many at once don't slip through. False: too many in the last minutes. */
  begin(name: string, allowed: number, now: number): boolean {
    for (const [known, { since }] of this.counts) {
      if (now - since <= WINDOW) break
      this.counts.delete(known)
    }
    const { count, since } = this.counts.get(name) ?? { count: 0, since: now }
    if (count >= allowed) return false
    this.counts.set(name, { count: count + 1, since })
    return true
  }

  /** How many tries count at present. */
  countOf(name: string): number {
    return this.counts.get(name)?.count ?? 0
  }

  /** Doesn't count one try after all: it succeeded. */
  takeBack(name: string): void {
    const tries = this.counts.get(name)
    if (tries) tries.count -= 1
  }

  forget(name: string): void {
    this.counts.delete(name)
  }
}
