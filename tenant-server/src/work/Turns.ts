interface Waiting {
  person: string
  begin: () => void
}

/**
 * Lets only so many tasks run at once. People take turns: whoever waits with one task gets theirs done before the next of
 * somebody who waits with twenty. Each person's own run in the order in which they came.
 */
export class Turns {
  private readonly atOnce: number
  private free: number
  private queue: Waiting[] = []
  /** The number of each person's latest turn, while anybody waits. */
  private readonly latest = new Map<string, number>()
  private given = 0

  constructor(atOnce: number) {
    this.atOnce = atOnce
    this.free = atOnce
  }

  get isIdle(): boolean {
    return this.free === this.atOnce
  }

  async take<Result>(task: () => Promise<Result>, person = ''): Promise<Result> {
    if (this.free > 0) this.free -= 1
    else await new Promise<void>((begin) => this.queue.push({ person, begin }))
    this.latest.set(person, ++this.given)
    try {
      return await task()
    } finally {
      const next = this.pickNext()
      if (next) next.begin()
      else this.free += 1
    }
  }

  private pickNext(): Waiting | undefined {
    const rankOf = ({ person }: Waiting) => this.latest.get(person) ?? 0
    const next = this.queue.reduce<Waiting | undefined>(
      (first, one) => (first && rankOf(first) <= rankOf(one) ? first : one),
      undefined,
    )
    this.queue = this.queue.filter((one) => one !== next)
    if (!next) this.latest.clear()
    return next
  }
}
