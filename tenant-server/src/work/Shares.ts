import { AsyncResource } from 'node:async_hooks'
import { learnersTurn, passOnce, tryInTurn } from './learnersTurn.ts'

/** Milliseconds of the server's one thread for one learner, before the others have had a turn. Together they have another limit. */
const SHARE = 10

interface Share {
  used: number
  waiting: ((share: Share) => void)[]
}

/** Keeps what one person sends from holding up everybody, over however many connections it comes. */
export class Shares {
  /** Those who have used any of theirs. */
  private readonly people = new Map<unknown, Share>()

  /** Does the work at once, or when the person's turn comes again; it then gives the end of the wait. */
  take(person: unknown, work: () => unknown): Promise<void> | undefined {
    const share = this.people.get(person) ?? this.open(person)
    const isFirst = share.used < SHARE && share.waiting.length === 0
    if (isFirst && tryInTurn(kindOf(person), () => carryOut(share, work))) return undefined
    return this.wait(person, work)
  }

  /** Does the work when the person's turn comes. */
  wait(person: unknown, work: () => unknown): Promise<void> {
    const { waiting } = this.people.get(person) ?? this.open(person)
    return new Promise((resolve) => {
      const takeTurn = (share: Share) => {
        carryOut(share, work)
        resolve()
      }
      // Strangers wait together, each with a language of their own. To bind a function would take ten times as long.
      const own = new AsyncResource('turn')
      waiting.push((share) => own.runInAsyncScope(takeTurn, undefined, share))
    })
  }

  /** Counts what somebody's work costs elsewhere. */
  charge(person: unknown, cost: number): void {
    const share = this.people.get(person)
    if (share) share.used += cost
  }

  /** What waits turns out to be somebody's, and comes before what they send from now on. */
  handOver(waiting: unknown, person: unknown): void {
    const work = this.people.get(waiting)?.waiting.splice(0) ?? []
    if (work.length > 0) (this.people.get(person) ?? this.open(person)).waiting.push(...work)
  }

  /** Does at once what waits for somebody who needn't wait. */
  release(person: unknown): void {
    const share = this.people.get(person)
    if (share) for (const work of share.waiting.splice(0)) work(share)
  }

  private open(person: unknown): Share {
    const share: Share = { used: 0, waiting: [] }
    this.people.set(person, share)
    void this.renew(person, share)
    return share
  }

  private async renew(person: unknown, share: Share): Promise<void> {
    do {
      await passOnce()
      // In one turn the server welcomes one new connection, and a class that comes in opens many.
      if (share.used >= SHARE) await new Promise((resolve) => setTimeout(resolve, share.used).unref())
      if (share.waiting.length > 0) await learnersTurn(kindOf(person))
      share.used = 0
      while (share.used < SHARE && share.waiting.length > 0) share.waiting.shift()!(share)
    } while (share.used > 0)
    this.people.delete(person)
  }
}

function carryOut(share: Share, work: () => unknown): void {
  const began = performance.now()
  work()
  share.used += performance.now() - began
}

/** Only those who are known have a name. */
const kindOf = (person: unknown) => (typeof person === 'string' ? 'learner' : 'stranger')
