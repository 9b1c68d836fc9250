import type { MirroredValues, Update } from './wire.ts'

/** A page's copy of the values that main owns. Its own write shows at once and stands until main has answered it. */
export class Mirror {
  private values: Map<string, unknown>
  private readonly unconfirmed = new Map<string, number>()
  private lastWrite = 0

  constructor(values: MirroredValues) {
    this.values = new Map(Object.entries(values))
  }

  get(key: string): unknown {
    return this.values.get(key)
  }

  keys(): string[] {
    return [...this.values.keys()]
  }

  /** The number under which main answers this write. */
  write(key: string, value: unknown): number {
    this.store(key, value)
    this.unconfirmed.set(key, ++this.lastWrite)
    return this.lastWrite
  }

  receive({ key, value, confirms }: Update): void {
    const awaited = this.unconfirmed.get(key)
    // Until main has seen the page's latest write, what it tells is older than that write.
    if (awaited !== undefined && awaited !== confirms) return
    this.unconfirmed.delete(key)
    this.store(key, value)
  }

  /** Takes over all values of main, but for those whose latest write main hasn't answered yet. */
  refresh(values: MirroredValues): void {
    const own = [...this.unconfirmed.keys()].map((key) => [key, this.values.get(key)] as const)
    this.values = new Map([...Object.entries(values), ...own])
  }

  private store(key: string, value: unknown): void {
    if (value === undefined) this.values.delete(key)
    else this.values.set(key, value)
  }
}
