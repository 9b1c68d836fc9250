import { Turns } from './Turns.ts'
import { workingFor } from './workingFor.ts'

const HOUR = 60 * 60_000

/**
 * Has what learners send worked on in the usual turns, until something of theirs takes endlessly. All that they have sent then
 * has a line of its own for an hour, so that classmates don't wait for one such document after the other.
 */
export class EndlessApart {
  private readonly longest: number
  private readonly senders = new Set<string>()
  private readonly line = new Turns(1)

  /** In milliseconds: what hardly anything honest takes, also on a busy computer. */
  constructor(longest: number) {
    this.longest = longest
  }

  async take<Result>(usual: Turns, task: () => Promise<Result>): Promise<Result> {
    const sender = findSender()
    if (sender === undefined) return usual.take(task)
    // What waits may be known as endless by the time of its turn.
    const begun = await usual.take(async () =>
      this.senders.has(sender) ? undefined : { result: await this.begin(sender, task) },
    )
    return begun ? begun.result() : this.line.take(task)
  }

  /** Holds its turn until it is done, or turns out to be endless. */
  private async begin<Result>(sender: string, task: () => Promise<Result>): Promise<() => Promise<Result>> {
    const result = task()
    const ended = result.then(noop, noop)
    let timer: NodeJS.Timeout | undefined
    const endless = new Promise<true>((resolve) => {
      timer = setTimeout(resolve, this.longest, true)
    })
    const isEndless = await Promise.race([ended, endless])
    clearTimeout(timer)
    if (isEndless) {
      this.senders.add(sender)
      setTimeout(() => this.senders.delete(sender), HOUR).unref()
      // Beside the usual turns only one runs at once.
      if (this.line.isIdle) void this.line.take(() => ended)
      else await ended
    }
    return () => result
  }
}

const noop = () => undefined

function findSender(): string | undefined {
  const { isStaff = true, name, sender = isStaff ? undefined : name } = workingFor.getStore() ?? {}
  return sender ?? undefined
}
