/** Counts the time that is recorded; it stands still during a pause. */
export class RecordingClock {
  private readonly now: () => number
  private counted = 0
  private runsSince: number | undefined

  constructor(now = () => performance.now()) {
    this.now = now
  }

  get seconds(): number {
    const running = this.runsSince === undefined ? 0 : this.now() - this.runsSince
    return Math.floor((this.counted + running) / 1000)
  }

  run(): void {
    this.runsSince ??= this.now()
  }

  pause(): void {
    if (this.runsSince !== undefined) this.counted += this.now() - this.runsSince
    this.runsSince = undefined
  }

  reset(): void {
    this.counted = 0
    this.runsSince = undefined
  }
}
