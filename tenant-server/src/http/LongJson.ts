import { AsyncResource } from 'node:async_hooks'
import { randomUUID } from 'node:crypto'
import { letOthersPass } from '../work/letOthersPass.ts'

/** Milliseconds and characters after which what is ready leaves, and others have their turn. */
const SLICE = { time: 10, length: 500_000 }

interface Unfinished {
  text: string
  parts: readonly LongJson[]
}

/**
 * What may be so long that it is read and sent a piece at a time, so that nobody waits for all of it. It stands
 * anywhere in an answer.
 */
export class LongJson {
  /** Those in the answer that is just being written. */
  private static readonly met: LongJson[] = []
  private readonly mark = randomUUID()
  /** It is written once its request has been worked on, and a learner's still waits for their turn. */
  private readonly letOthersPass = AsyncResource.bind(letOthersPass)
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

  /** An answer as JSON, with those that are still to be written into it. */
  static stringify(answer: unknown): Unfinished {
    LongJson.met.length = 0
    const text = JSON.stringify(answer)
    return { text, parts: LongJson.met.splice(0) }
  }

  static async *write({ text, parts }: Unfinished): AsyncGenerator<Buffer> {
    let [ready, written] = ['', 0]
    let since = performance.now()
    for (const part of parts) {
      const place = text.indexOf(part.mark, written)
      // The mark stands in quotes.
      ready += text.slice(written, place - 1)
      written = place + part.mark.length + 1
      for (const piece of part.read()) {
        ready += piece
        if (ready.length < SLICE.length && performance.now() - since < SLICE.time) continue
        yield Buffer.from(ready)
        ready = ''
        await part.letOthersPass()
        since = performance.now()
      }
    }
    yield Buffer.from(ready + text.slice(written))
  }

  /** Stands for it until it is written. */
  toJSON(): string {
    LongJson.met.push(this)
    return this.mark
  }
}
