import { refusal } from '../http/refusal.ts'

/** In one lane. Whoever has waited longest then gives up the place. */
const MOST_WAITING = 100

interface Waiting {
  pass: () => void
  giveUp: () => void
}

/**
 * Lets callers pass one by one, some time apart, in a lane for each name. Who came last goes first, so that a crowd of
 * guesses doesn't keep an honest caller behind it.
 */
export class SlowLanes {
  private readonly lanes = new Map<string, Waiting[]>()

  async pass(name: string, gap: number): Promise<void> {
    const lane = this.lanes.get(name)
    if (!lane) {
      this.lanes.set(name, [])
      this.letNextPass(name, gap)
      return
    }
    await new Promise<void>((resolve, reject) => {
      lane.push({ pass: resolve, giveUp: () => reject(refusal(403, 'error.too.many.tries')) })
      if (lane.length > MOST_WAITING) lane.shift()!.giveUp()
    })
  }

  private letNextPass(name: string, gap: number): void {
    const timer = setTimeout(() => {
      const next = this.lanes.get(name)?.pop()
      if (!next) {
        this.lanes.delete(name)
        return
      }
      next.pass()
      this.letNextPass(name, gap)
    }, gap)
    timer.unref()
  }
}
