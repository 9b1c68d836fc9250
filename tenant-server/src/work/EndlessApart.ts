import { Turns } from './Turns.ts'
import { workingFor } from './workingFor.ts'

const MOST_OWED = 15 * 60_000

/**
 * Has what learners send worked on in the usual turns, until something of theirs takes endlessly, or much of it nearly as long.
 * All that they have sent then has a line of its own for a while, so that classmates don't wait for one such document after the
 * other.
 */
export class EndlessApart {
  private readonly longest: number
  /** Until when each learner owes the others time: twenty times the longest for what took as long, and hardly any for what is short. */
  private readonly owing = new Map<string, number>()
  private readonly line = new Turns(1)

  /** In milliseconds: what hardly anything honest takes, also on a busy computer. */
  constructor(longest: number) {
    this.longest = longest
  }

  /** A task that is stopped begins again later. One that `mayBeLeft` isn't done once nobody waits for it any more. */
  async take<Result>(
    usual: Turns,
    task: (...stop: AbortSignal[]) => Promise<Result>,
    mayBeLeft = false,
  ): Promise<Result> {
    const sender = findSender()
    if (sender === undefined) return usual.take(() => task(), undefined, mayBeLeft)
    // What waits may be known as endless by the time of its turn.
    const begin = async () => (this.owesMuch(sender) ? undefined : this.begin(sender, task))
    const begun = await usual.take(begin, undefined, mayBeLeft)
    return begun ? begun() : this.line.take(() => task(), undefined, mayBeLeft)
  }

  /** Holds its turn until it is done, or turns out to be endless. Nothing for what has to begin again in the other line. */
  private async begin<Result>(
    sender: string,
    task: (stop: AbortSignal) => Promise<Result>,
  ): Promise<(() => Promise<Result>) | undefined> {
    const began = performance.now()
    const stop = new AbortController()
    const result = task(stop.signal)
    const ended = result.then(
      () => true,
      () => false,
    )
    let timer: NodeJS.Timeout | undefined
    const endless = new Promise<'endless'>((resolve) => {
      timer = setTimeout(resolve, this.longest, 'endless')
    })
    const isEndless = (await Promise.race([ended, endless])) === 'endless'
    clearTimeout(timer)
    this.owe(sender, isEndless ? MOST_OWED : (20 * (performance.now() - began) ** 2) / this.longest)
    if (!isEndless) return () => result
    // Beside the usual turns only one runs at once.
    if (this.line.isIdle) void this.line.take(() => ended)
    else {
      stop.abort()
      if (!(await ended)) return undefined
    }
    return () => result
  }

  private owe(sender: string, more: number): void {
    const now = performance.now()
    this.owing.set(sender, Math.min(Math.max(now, this.owing.get(sender) ?? 0) + more, now + MOST_OWED))
  }

  private owesMuch(sender: string): boolean {
    return (this.owing.get(sender) ?? 0) - performance.now() > 10 * this.longest
  }
}

function findSender(): string | undefined {
  const { isStaff = true, name, sender = isStaff ? undefined : name } = workingFor.getStore() ?? {}
  return sender ?? undefined
}
