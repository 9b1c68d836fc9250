import { Shares } from '../work/Shares.ts'
import { Turns } from '../work/Turns.ts'
import type { Route } from './resource.ts'
import type { Sender } from './Sender.ts'

/** Requests of one learner at work: more than a browser sends, and too few for a script to keep everybody else waiting. */
const AT_WORK = 8
/** What one learner sends is taken in for so many requests at once. The rest stays with the sender, and costs no memory. */
const IN_HAND = 16
/** The same for long texts. A browser sends no more at once over one kind of connection. */
const LONG_IN_HAND = 6
/** The long texts and files of all strangers together. Drawings of guests whose class has just ended are among them. */
const OF_STRANGERS = 64

/** What waits in one line doesn't hold up the others. */
const LINES = {
  reading: AT_WORK,
  /** Those of a document's pages may take minutes, also when it was left. */
  pictures: AT_WORK,
  sending: IN_HAND,
  long: LONG_IN_HAND,
  files: IN_HAND,
  /** What has been taken in. */
  writing: AT_WORK,
}

export type Line = keyof typeof LINES

/** Has the requests of one learner wait for each other, and those of strangers, and nobody else for them. */
export class LearnerTurns {
  private readonly turns = new Map<string, Turns>()
  private readonly strangers = new Turns(OF_STRANGERS, { ofEach: IN_HAND })
  private readonly shares = new Shares()

  /**
   * Devices of one learner take turns too: a script on one doesn't keep the others waiting. What a learner does comes `inHand`
   * before it waits for all others.
   */
  take<Result>(
    { kind, name, session }: Pick<Sender, 'kind' | 'name' | 'session'>,
    line: Line,
    route: Route,
    work: () => Promise<Result>,
    inHand?: () => void,
  ): Promise<Result> {
    // A class waits for its teacher, so no teacher waits for what they have sent themselves.
    if (kind === 'staff') return work()
    // They can't be told apart. Those who want the same share, so that a class at the door waits for no other strangers.
    if (kind === 'stranger') {
      const begin = () => this.share(route, work)
      // Here each device waits for its own: a script without one holds up no guest.
      return line === 'long' || line === 'files' ? this.strangers.take(begin, name) : begin()
    }
    const place = `${line} ${name}`
    const turns = this.turns.get(place) ?? new Turns(LINES[line])
    this.turns.set(place, turns)
    const taken = turns.take(() => {
      inHand?.()
      return this.share(name, work)
    }, session?.id)
    // Guests come and go.
    return taken.finally(() => turns.isIdle && this.turns.delete(place))
  }

  private async share<Result>(person: unknown, work: () => Promise<Result>): Promise<Result> {
    let result!: Promise<Result>
    // What is done at once may itself take long.
    await this.shares.take(person, () => {
      result = work()
    })
    return result
  }
}
