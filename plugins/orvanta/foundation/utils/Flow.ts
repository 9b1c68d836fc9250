/**
 * Hands on at once what comes. In a flood it hands on together all that has come while the page was busy with the last, and
 * leaves the page as much time for everything else.
 */
export class Flow<Item> {
  private readonly waiting: Item[] = []
  private readonly take: (items: readonly Item[]) => void
  private isBusy = false

  constructor(take: (items: readonly Item[]) => void) {
    this.take = take
  }

  add(item: Item): void {
    this.waiting.push(item)
    if (!this.isBusy) this.run()
  }

  /** For what must not come before the rest. */
  finish(): void {
    if (this.waiting.length > 0) this.take(this.waiting.splice(0))
  }

  private run(): void {
    const start = performance.now()
    this.isBusy = true
    this.finish()
    // The first turn comes once the page has drawn what followed.
    setTimeout(() => setTimeout(() => this.rest(), performance.now() - start))
  }

  private rest(): void {
    this.isBusy = false
    if (this.waiting.length > 0) this.run()
  }
}
