import { randomUUID } from 'node:crypto'
import { letOthersPass } from '../work/letOthersPass.ts'
import type { Envelope } from './envelope.ts'

/** Milliseconds and characters after which what is ready leaves, and others have their turn. */
const SLICE = { time: 10, length: 500_000 }

/**
 * What may be so long that it is read and sent a piece at a time, so that nobody waits for all of it. It stands as an
 * answer's data, or as a field in them.
 */
export class LongJson {
  private readonly mark = randomUUID()
  private readonly read: () => Iterable<string>

  /** The pieces make up JSON. Others may change what isn't read yet. */
  constructor(read: () => Iterable<string>) {
    this.read = read
  }

  /** A list, each item of which is JSON. */
  static list(read: () => Iterable<string>): LongJson {
    return new LongJson(function* () {
      let start = '['
      for (const item of read()) {
        yield start + item
        start = ','
      }
      yield start === '[' ? '[]' : ']'
    })
  }

  /** The one in an answer, if there is one. */
  static in({ data }: Envelope): LongJson | undefined {
    if (data instanceof LongJson) return data
    if (typeof data !== 'object' || data === null || Array.isArray(data)) return undefined
    return Object.values(data).find((field) => field instanceof LongJson)
  }

  /** Stands for it until it is written. */
  toJSON(): string {
    return this.mark
  }

  /** The JSON of the answer in which it stands. */
  async *write(answer: Envelope): AsyncGenerator<Buffer> {
    const [before = '', after = ''] = JSON.stringify(answer).split(`"${this.mark}"`)
    let text = before
    let since = performance.now()
    for (const piece of this.read()) {
      text += piece
      if (text.length < SLICE.length && performance.now() - since < SLICE.time) continue
      yield Buffer.from(text)
      text = ''
      await letOthersPass()
      since = performance.now()
    }
    yield Buffer.from(text + after)
  }
}
