import { type Person, workingFor } from './workingFor.ts'
import { isWaiting, Left } from './workTogether.ts'

interface Task {
  person: string
  isLearner: boolean
}

interface Waiting extends Task {
  client: Partial<Person>
  begin: () => void
  /** For what isn't done once nobody waits for it any more. */
  end?: (reason: Left) => void
}

/** All staff, or all learners and strangers. */
interface Crowd {
  /** The number of their latest turn. */
  latest: number
  /** Those of each, while anybody waits. */
  people: Map<string, number>
}

/** Whose turn it may be. */
interface Turn {
  crowd: Crowd
  name: string
}

interface Limits {
  /** Tasks of one person at once. */
  ofEach?: number
  /** Tasks of all learners at once. */
  ofLearners?: number
}

/**
 * Lets only so many tasks run at once. Staff and learners take turns, and so do the people of either: whoever waits with one task
 * gets theirs done before the next of somebody who waits with twenty, and no teacher waits for a whole class. Each person's own run
 * in the order in which they came.
 */
export class Turns {
  private readonly atOnce: number
  private readonly limits: Required<Limits>
  private readonly running = { byPerson: new Map<string, number>(), ofLearners: 0 }
  private free: number
  private queue: Waiting[] = []
  private readonly staff: Crowd = { latest: 0, people: new Map() }
  private readonly learners: Crowd = { latest: 0, people: new Map() }
  private given = 0

  constructor(atOnce: number, { ofEach = atOnce, ofLearners = atOnce }: Limits = {}) {
    this.atOnce = atOnce
    this.limits = { ofEach, ofLearners }
    this.free = atOnce
  }

  get isIdle(): boolean {
    return this.free === this.atOnce
  }

  /**
   * Where a `person` is named, that one takes turns here in place of whoever is being served. What `mayBeLeft` fails with `Left`
   * if nobody waits for it any more before its turn.
   */
  async take<Result>(task: () => Promise<Result>, person?: string, mayBeLeft = false): Promise<Result> {
    const served: Partial<Person> = workingFor.getStore() ?? {}
    const client: Partial<Person> =
      person === undefined ? served : { name: person, isStaff: served.isStaff, alsoFor: served.alsoFor }
    const one = { person: client.name ?? '', isLearner: client.isStaff === false }
    if (this.free > 0 && this.mayBegin(one)) this.begin(one, this.turnOf(client))
    else await new Promise<void>((begin, end) => this.queue.push({ ...one, client, begin, ...(mayBeLeft && { end }) }))
    try {
      return await task()
    } finally {
      this.count(one, -1)
      this.beginNext()
    }
  }

  private mayBegin({ person, isLearner }: Task): boolean {
    const { byPerson, ofLearners } = this.running
    return (byPerson.get(person) ?? 0) < this.limits.ofEach && !(isLearner && ofLearners >= this.limits.ofLearners)
  }

  /** A task begins, or has ended. */
  private count({ person, isLearner }: Task, change: 1 | -1): void {
    const { byPerson } = this.running
    const own = (byPerson.get(person) ?? 0) + change
    if (own > 0) byPerson.set(person, own)
    else byPerson.delete(person)
    if (isLearner) this.running.ofLearners += change
    this.free -= change
  }

  private begin(one: Task, { crowd, name }: Turn): void {
    this.count(one, 1)
    this.given += 1
    crowd.latest = this.given
    crowd.people.set(name, this.given)
  }

  /** All at once: a reader may have gone past thousands of pages, and to look for one after the other would take seconds. */
  private dropLeft(): void {
    this.queue = this.queue.filter(({ client, end }) => {
      if (!end || isWaiting(client)) return true
      end(new Left())
      return false
    })
  }

  private beginNext(): void {
    this.dropLeft()
    let next: { one: Waiting; turn: Turn } | undefined
    for (const one of this.queue) {
      if (!this.mayBegin(one)) continue
      for (const client of withOthers(one.client)) {
        const turn = this.turnOf(client)
        if (!next || isBefore(turn, next.turn)) next = { one, turn }
      }
    }
    if (next) {
      const { one, turn } = next
      this.queue = this.queue.filter((other) => other !== one)
      this.begin(one, turn)
      one.begin()
    } else if (this.queue.length === 0) {
      this.staff.people.clear()
      this.learners.people.clear()
    }
  }

  private turnOf({ name = '', isStaff = true }: Partial<Person>): Turn {
    return { crowd: isStaff ? this.staff : this.learners, name }
  }
}

/**
 * All in whose turn it may be done. The staff have few things done at once, and what they look at of a learner's doesn't take
 * their own turns.
 */
function* withOthers(client: Partial<Person>): Iterable<Partial<Person>> {
  yield client
  if (client.isStaff !== false) return
  for (const other of client.alsoFor ?? []) yield* withOthers(other)
}

function isBefore({ crowd, name }: Turn, other: Turn): boolean {
  if (crowd !== other.crowd) return crowd.latest < other.crowd.latest
  return (crowd.people.get(name) ?? 0) < (crowd.people.get(other.name) ?? 0)
}
