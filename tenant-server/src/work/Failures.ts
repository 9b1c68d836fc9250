const FIRST_PAUSE = 60_000
const MOST = 10_000

/**
 * What has failed isn't tried for each reader again. As the computer may just have been busy, it gets another try after a
 * minute, and then after pauses that are four times as long each.
 */
export class Failures {
  private readonly known = new Map<string, { pause: number; until: number }>()

  has(name: string): boolean {
    return performance.now() < (this.known.get(name)?.until ?? 0)
  }

  add(name: string): void {
    const last = this.known.get(name)
    if (!last && this.known.size >= MOST) return
    const pause = last ? last.pause * 4 : FIRST_PAUSE
    this.known.set(name, { pause, until: performance.now() + pause })
  }
}
