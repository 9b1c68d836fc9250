import { afterPaint } from './afterPaint.ts'

/** Milliseconds that the page is left to itself at most: while it drew, its device may have slept for hours. */
const LONGEST_REST = 3000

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
    if (!this.isBusy) void this.run()
  }

  /** For what must not come before the rest. */
  finish(): void {
    if (this.waiting.length > 0) this.take(this.waiting.splice(0))
  }

  private async run(): Promise<void> {
    this.isBusy = true
    try {
      while (this.waiting.length > 0) {
        const start = performance.now()
        this.finish()
        await afterPaint()
        const rest = Math.min(performance.now() - start, LONGEST_REST)
        await new Promise((resolve) => setTimeout(resolve, rest))
      }
    } finally {
      this.isBusy = false
    }
  }
}
