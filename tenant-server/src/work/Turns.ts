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

/** People who share a turn. */
interface Group {
  /** The number of their latest turn. */
  latest: number
}

interface Limits {
  /** Tasks of one person at once. */
  ofEach?: number
  /** Tasks of all learners at once. */
  ofLearners?: number
}

/**
 * Lets only so many tasks run at once. Staff and learners take turns, and so do the people of either: whoever waits with one task
 * gets theirs done before the next of somebody who waits with twenty, and no teacher waits for a whole class. All without an
 * account have one turn together, which their class sessions share, and in each its networks. Each person's own run in the order in
 * which they came.
 */
export class Turns {
  private readonly atOnce: number
  private readonly limits: Required<Limits>
  private readonly running = { byPerson: new Map<string, number>(), ofLearners: 0 }
  private free: number
  private queue: Waiting[] = []
  /** All groups, and those of each person, while anybody waits. For a class at a long document thousands are compared each time. */
  private readonly groups = new Map<string, Group>()
  private groupsByPerson = new WeakMap<Partial<Person>, Group[]>()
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
    if (this.free > 0 && this.mayBegin(one)) this.begin(one, this.groupsOf(client))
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

  /** The groups are those in whose turn it comes. */
  private begin(one: Task, groups: Group[]): void {
    this.count(one, 1)
    this.given += 1
    for (const group of groups) group.latest = this.given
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
    let next: { one: Waiting; groups: Group[] } | undefined
    for (const one of this.queue) {
      if (!this.mayBegin(one)) continue
      for (const client of withOthers(one.client)) {
        const groups = this.groupsOf(client)
        if (!next || isBefore(groups, next.groups)) next = { one, groups }
      }
    }
    if (next) {
      const { one, groups } = next
      this.queue = this.queue.filter((other) => other !== one)
      this.begin(one, groups)
      one.begin()
    } else if (this.queue.length === 0) {
      this.groups.clear()
      this.groupsByPerson = new WeakMap()
    }
  }

  /** From all staff or learners to the person: each takes turns with the others in the group before. */
  private groupsOf(client: Partial<Person>): Group[] {
    const known = this.groupsByPerson.get(client)
    if (known) return known
    const { name = '', isStaff = true, crowds = [] } = client
    const path = [isStaff ? 'staff' : 'learners', crowds.length > 0 ? 'without account' : 'by name', ...crowds, name]
    const groups = path.map((_, index) => this.findGroup(path.slice(0, index + 1).join(' ')))
    this.groupsByPerson.set(client, groups)
    return groups
  }

  private findGroup(name: string): Group {
    const group = this.groups.get(name) ?? { latest: 0 }
    this.groups.set(name, group)
    return group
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

function isBefore(groups: Group[], others: Group[]): boolean {
  const at = groups.findIndex(({ latest }, index) => latest !== others[index]?.latest)
  return at >= 0 && groups[at]!.latest < (others[at]?.latest ?? 0)
}
