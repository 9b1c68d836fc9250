import { randomUUID } from 'node:crypto'
import { letOthersPass } from '../work/letOthersPass.ts'
import type { Envelope } from './envelope.ts'

/** Milliseconds and characters after which what is ready leaves, and others have their turn. */
const SLICE = { time: 10, length: 500_000 }

/**
 * A list that may be long: it is read and sent a few items at a time, so that nobody waits for all of it. It stands as an
 * answer's data, or as a field in them.
 */
export class LongList {
  private readonly mark = randomUUID()
  private readonly read: () => Iterable<string>

  /** Each item is JSON already. Others may change what isn't read yet. */
  constructor(read: () => Iterable<string>) {
    this.read = read
  }

  /** The one in an answer, if there is one. */
  static in({ data }: Envelope): LongList | undefined {
    if (data instanceof LongList) return data
    if (typeof data !== 'object' || data === null || Array.isArray(data)) return undefined
    return Object.values(data).find((field) => field instanceof LongList)
  }

  /** It stands for the list until that is written. */
  toJSON(): string {
    return this.mark
  }

  /** The JSON text of the answer in which it stands. */
  async *write(answer: Envelope): AsyncGenerator<string> {
    const [before, after] = JSON.stringify(answer).split(`"${this.mark}"`)
    let text = `${before}[`
    let separator = ''
    let since = performance.now()
    for (const item of this.read()) {
      text += separator + item
      separator = ','
      if (text.length < SLICE.length && performance.now() - since < SLICE.time) continue
      yield text
      text = ''
      await letOthersPass()
      since = performance.now()
    }
    yield `${text}]${after}`
  }
}
