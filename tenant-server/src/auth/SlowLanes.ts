import { refusal } from '../http/refusal.ts'

/** In one lane. Whoever of the largest crowd has waited longest then gives up the place. */
const MOST_WAITING = 100

interface Waiting {
  pass: () => void
  giveUp: () => void
}

/** By person, whose turn is next first. */
type Lane = Map<string, Waiting[]>

/**
 * Lets callers pass one by one, some time apart, in a lane for each name. People take turns, and so do all whom nobody
 * knows together. Of each, who came last goes first, so that a crowd of guesses doesn't keep an honest caller behind it.
 */
export class SlowLanes {
  private readonly lanes = new Map<string, Lane>()

  async pass(name: string, gap: number, person = ''): Promise<void> {
    const lane = this.lanes.get(name)
    if (!lane) {
      this.lanes.set(name, new Map())
      this.letNextPass(name, gap)
      return
    }
    await new Promise<void>((resolve, reject) => {
      const waiting = { pass: resolve, giveUp: () => reject(refusal(403, 'error.too.many.tries')) }
      lane.set(person, [...(lane.get(person) ?? []), waiting])
      const crowds = [...lane.values()]
      if (crowds.reduce((sum, { length }) => sum + length, 0) <= MOST_WAITING) return
      const largest = crowds.reduce((most, crowd) => (crowd.length > most.length ? crowd : most))
      largest.shift()!.giveUp()
    })
  }

  private letNextPass(name: string, gap: number): void {
    const timer = setTimeout(() => {
      const lane = this.lanes.get(name)!
      const [next] = lane
      if (!next) {
        this.lanes.delete(name)
        return
      }
      const [person, crowd] = next
      lane.delete(person)
      crowd.pop()!.pass()
      if (crowd.length) lane.set(person, crowd)
      this.letNextPass(name, gap)
    }, gap)
    timer.unref()
  }
}
