import { workingFor } from './workingFor.ts'

interface Waiting {
  person: string
  isLearner: boolean
  begin: () => void
}

interface Limits {
  /** Tasks of one person at once. */
  ofEach?: number
  /** Tasks of all learners at once. */
  ofLearners?: number
}

/**
 * Lets only so many tasks run at once. Staff and learners take turns, and so do the people of either: whoever waits with one task
 * gets theirs done before the next of somebody who waits with twenty, and no teacher waits for a whole class. Each person's own
 * run in the order in which they came.
 */
export class Turns {
  private readonly atOnce: number
  private readonly limits: Required<Limits>
  private readonly running = { byPerson: new Map<string, number>(), ofLearners: 0 }
  private free: number
  private queue: Waiting[] = []
  /** The numbers of the latest turns of each person, while anybody waits, and of staff and learners. */
  private readonly latest = { byPerson: new Map<string, number>(), staff: 0, learners: 0 }
  private given = 0

  constructor(atOnce: number, { ofEach = atOnce, ofLearners = atOnce }: Limits = {}) {
    this.atOnce = atOnce
    this.limits = { ofEach, ofLearners }
    this.free = atOnce
  }

  get isIdle(): boolean {
    return this.free === this.atOnce
  }

  async take<Result>(task: () => Promise<Result>, person = workingFor.getStore()?.name ?? ''): Promise<Result> {
    const one = { person, isLearner: workingFor.getStore()?.isStaff === false }
    if (this.free > 0 && this.mayBegin(one)) this.count(one, 1)
    else await new Promise<void>((begin) => this.queue.push({ ...one, begin }))
    try {
      return await task()
    } finally {
      this.count(one, -1)
      const next = this.pickNext()
      if (next) {
        this.count(next, 1)
        next.begin()
      }
    }
  }

  private mayBegin({ person, isLearner }: Omit<Waiting, 'begin'>): boolean {
    const { byPerson, ofLearners } = this.running
    return (byPerson.get(person) ?? 0) < this.limits.ofEach && !(isLearner && ofLearners >= this.limits.ofLearners)
  }

  /** A task begins, or has ended. */
  private count({ person, isLearner }: Omit<Waiting, 'begin'>, change: 1 | -1): void {
    const { byPerson } = this.running
    const own = (byPerson.get(person) ?? 0) + change
    if (own > 0) byPerson.set(person, own)
    else byPerson.delete(person)
    if (isLearner) this.running.ofLearners += change
    this.free -= change
    if (change < 0) return
    this.given += 1
    this.latest.byPerson.set(person, this.given)
    this.latest[isLearner ? 'learners' : 'staff'] = this.given
  }

  private pickNext(): Waiting | undefined {
    const ready = this.queue.filter((one) => this.mayBegin(one))
    const learnersAreNext = this.latest.learners < this.latest.staff
    const ofNext = ready.filter(({ isLearner }) => isLearner === learnersAreNext)
    const rankOf = ({ person }: Waiting) => this.latest.byPerson.get(person) ?? 0
    const [next] = (ofNext.length > 0 ? ofNext : ready).toSorted((a, b) => rankOf(a) - rankOf(b))
    this.queue = this.queue.filter((one) => one !== next)
    if (!next && this.queue.length === 0) this.latest.byPerson.clear()
    return next
  }
}
