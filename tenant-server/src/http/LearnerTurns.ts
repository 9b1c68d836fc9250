import { Shares } from '../work/Shares.ts'
import { Turns } from '../work/Turns.ts'
import type { Sender } from './Sender.ts'

/** Requests of one learner at work: more than a browser sends, and too few for a script to keep everybody else waiting. */
const AT_WORK = 8
/** What one learner sends is taken in for so many requests at once. The rest stays with the sender, and costs no memory. */
const IN_HAND = 16

/** What waits in one line doesn't hold up the others. */
const LINES = {
  reading: AT_WORK,
  /** Those of a document's pages may take minutes, also when it was left. */
  pictures: AT_WORK,
  sending: IN_HAND,
  files: IN_HAND,
  /** What has been taken in. */
  writing: AT_WORK,
}

export type Line = keyof typeof LINES

/** Has the requests of one learner wait for each other, and nobody else for them. */
export class LearnerTurns {
  private readonly turns = new Map<string, Turns>()
  private readonly shares = new Shares()

  /** Devices of one learner take turns too: a script on one doesn't keep the others waiting. */
  take<Result>({ takesTurns, name, session }: Sender, line: Line, work: () => Promise<Result>): Promise<Result> {
    if (!takesTurns) return work()
    const place = `${line} ${name}`
    const turns = this.turns.get(place) ?? new Turns(LINES[line])
    this.turns.set(place, turns)
    const taken = turns.take(async () => {
      let result!: Promise<Result>
      // What is done at once may itself take long.
      await this.shares.take(name, () => {
        result = work()
      })
      return result
    }, session?.id)
    // Guests come and go.
    return taken.finally(() => turns.isIdle && this.turns.delete(place))
  }
}
