interface Waiting {
  person: string
  begin: () => void
}

/**
 * Lets only so many tasks run at once. People take turns: whoever waits with one task gets theirs done before the next of
 * somebody who waits with twenty. Each person's own run in the order in which they came, and only so many of them at once.
 */
export class Turns {
  private readonly atOnce: number
  private readonly ofEach: number
  private readonly running = new Map<string, number>()
  private free: number
  private queue: Waiting[] = []
  /** The number of each person's latest turn, while anybody waits. */
  private readonly latest = new Map<string, number>()
  private given = 0

  constructor(atOnce: number, { ofEach = atOnce } = {}) {
    this.atOnce = atOnce
    this.ofEach = ofEach
    this.free = atOnce
  }

  get isIdle(): boolean {
    return this.free === this.atOnce
  }

  async take<Result>(task: () => Promise<Result>, person = ''): Promise<Result> {
    if (this.free > 0 && this.mayBegin(person)) this.begin(person)
    else await new Promise<void>((begin) => this.queue.push({ person, begin }))
    try {
      return await task()
    } finally {
      this.running.set(person, this.running.get(person)! - 1)
      if (this.running.get(person) === 0) this.running.delete(person)
      this.free += 1
      const next = this.pickNext()
      if (next) {
        this.begin(next.person)
        next.begin()
      }
    }
  }

  private mayBegin(person: string): boolean {
    return (this.running.get(person) ?? 0) < this.ofEach
  }

  private begin(person: string): void {
    this.free -= 1
    this.running.set(person, (this.running.get(person) ?? 0) + 1)
    this.latest.set(person, ++this.given)
  }

  private pickNext(): Waiting | undefined {
    const rankOf = ({ person }: Waiting) => this.latest.get(person) ?? 0
    const next = this.queue
      .filter(({ person }) => this.mayBegin(person))
      .reduce<Waiting | undefined>((first, one) => (first && rankOf(first) <= rankOf(one) ? first : one), undefined)
    this.queue = this.queue.filter((one) => one !== next)
    if (!next && this.queue.length === 0) this.latest.clear()
    return next
  }
}
