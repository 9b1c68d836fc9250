/** How many of one kind a page begins at once: so many, and after that one more with each pause. */
export class Pace {
  private readonly waiting = new Set<() => void>()
  private readonly atOnce: number
  private readonly pause: number
  private places: number
  private timer?: ReturnType<typeof setInterval>

  /** The pause is in milliseconds. */
  constructor(atOnce: number, pause: number) {
    this.atOnce = atOnce
    this.pause = pause
    this.places = atOnce
  }

  /** Whether one may begin now. */
  readonly takePlace = (): boolean => {
    if (this.places === 0) return false
    this.places--
    this.run()
    return true
  }

  /** Calls back when it is its turn. The returned function leaves the row. */
  await(begin: () => void): () => void {
    this.waiting.add(begin)
    this.run()
    return () => void this.waiting.delete(begin)
  }

  private run(): void {
    this.timer ??= setInterval(() => this.giveBack(), this.pause)
  }

  private giveBack(): void {
    const [next] = this.waiting
    if (next) {
      this.waiting.delete(next)
      next()
    } else if (this.places < this.atOnce) this.places++
    else {
      clearInterval(this.timer)
      this.timer = undefined
    }
  }
}
