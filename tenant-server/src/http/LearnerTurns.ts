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
type Asking = Pick<Sender, 'kind' | 'name' | 'session'>

/** Has the requests of one learner wait for each other, and those of strangers, and nobody else for them. */
export class LearnerTurns {
  private readonly turns = new Map<string, Turns>()
  private readonly strangers = new Turns(OF_STRANGERS, { ofEach: IN_HAND })
  private readonly shares = new Shares()

  /** Does the work in its line and, once that has room, in its sender's share of the server's time. */
  take<Result>(sender: Asking, line: Line, route: Route, work: () => Promise<Result>): Promise<Result> {
    // A class waits for its teacher, so no teacher waits for what they have sent themselves.
    if (sender.kind === 'staff') return work()
    // Strangers can't be told apart. Those who want the same share, so that a class that comes in waits for no other strangers.
    const person = sender.kind === 'stranger' ? route : sender.name
    return this.takeIn(sender, line, () => this.share(person, work))
  }

  /** The same for what is only taken in, which holds up nobody: whoever leaves right after sending has said it. */
  takeIn<Result>({ kind, name, session }: Asking, line: Line, work: () => Promise<Result>): Promise<Result> {
    if (kind === 'staff') return work()
    // Here each device waits for its own: a script without one holds up no guest.
    if (kind === 'stranger') return line === 'long' || line === 'files' ? this.strangers.take(work, name) : work()
    const place = `${line} ${name}`
    const turns = this.turns.get(place) ?? new Turns(LINES[line])
    this.turns.set(place, turns)
    // Devices of one learner take turns too: a script on one doesn't keep the others waiting. Guests come and go.
    return turns.take(work, session?.id).finally(() => turns.isIdle && this.turns.delete(place))
  }

  private async share<Result>(person: unknown, work: () => Promise<Result>): Promise<Result> {
    let result!: Promise<Result>
    // Never at once: whoever arrives behind a class would wait for all of its work.
    await this.shares.wait(person, () => {
      result = work()
    })
    return result
  }
}
