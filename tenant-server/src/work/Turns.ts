import { type Person, workingFor } from './workingFor.ts'

interface Task {
  person: string
  isLearner: boolean
  /** Those in whose turn it comes. */
  groups: string[]
}

interface Waiting extends Task {
  alsoFor: readonly Person[]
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
  /** The numbers of the latest turns of each person, and of each group of them, while anybody waits. */
  private readonly latest = new Map<string, number>()
  private given = 0

  constructor(atOnce: number, { ofEach = atOnce, ofLearners = atOnce }: Limits = {}) {
    this.atOnce = atOnce
    this.limits = { ofEach, ofLearners }
    this.free = atOnce
  }

  get isIdle(): boolean {
    return this.free === this.atOnce
  }

  /** Where a `person` is named, that one takes turns here in place of whoever is being served. */
  async take<Result>(task: () => Promise<Result>, person?: string): Promise<Result> {
    const served = workingFor.getStore()
    const client = person === undefined ? served : { name: person, isStaff: served?.isStaff }
    const one = { person: client?.name ?? '', isLearner: client?.isStaff === false, groups: groupsOf(client) }
    if (this.free > 0 && this.mayBegin(one)) this.begin(one)
    else await new Promise<void>((begin) => this.queue.push({ ...one, alsoFor: served?.alsoFor ?? [], begin }))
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

  private begin(one: Task): void {
    this.count(one, 1)
    this.given += 1
    for (const group of one.groups) this.latest.set(group, this.given)
  }

  private beginNext(): void {
    let next: { one: Waiting; groups: string[]; ranks: number[] } | undefined
    for (const one of this.queue) {
      if (!this.mayBegin(one)) continue
      for (const groups of [one.groups, ...turnsOf(one.alsoFor)]) {
        const ranks = groups.map((group) => this.latest.get(group) ?? 0)
        if (!next || isBefore(ranks, next.ranks)) next = { one, groups, ranks }
      }
    }
    if (next) {
      const { one, groups } = next
      this.queue = this.queue.filter((other) => other !== one)
      this.begin({ ...one, groups })
      one.begin()
    } else if (this.queue.length === 0) this.latest.clear()
  }
}

function turnsOf(people: readonly Person[]): string[][] {
  return people.flatMap((one) => [groupsOf(one), ...turnsOf(one.alsoFor ?? [])])
}

/** From all staff or learners to the person: each takes turns with the others in the group before. */
function groupsOf({ name = '', isStaff = true, crowds = [] }: Partial<Person> = {}): string[] {
  const path = [isStaff ? 'staff' : 'learners', crowds.length > 0 ? 'without account' : 'by name', ...crowds, name]
  return path.map((_, index) => path.slice(0, index + 1).join(' '))
}

function isBefore(ranks: number[], others: number[]): boolean {
  const at = ranks.findIndex((rank, index) => rank !== others[index])
  return at >= 0 && ranks[at]! < others[at]!
}
