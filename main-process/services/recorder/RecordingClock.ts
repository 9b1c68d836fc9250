/** Counts the time that is recorded; it stands still during a pause. */
export class RecordingClock {
  private readonly now: () => number
  private counted = 0
  private runsSince: number | undefined

  constructor(now = () => performance.now()) {
    this.now = now
  }

  get milliseconds(): number {
    return this.counted + (this.runsSince === undefined ? 0 : this.now() - this.runsSince)
  }

  run(): void {
    this.runsSince ??= this.now()
  }

  pause(): void {
    this.counted = this.milliseconds
    this.runsSince = undefined
  }
}
