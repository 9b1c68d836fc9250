import type { LzmaReply } from './answerLzmaRequest.ts'
import { textToBytes } from './pieces.ts'

type Done = (result: Uint8Array) => void
type Fail = (reason: string) => void

/** As browsers say it of other code: the error of a worker that was lost on its way has no message. */
const LOST = 'Importing a module script failed: the LZMA worker'

/** Numbers requests to one background worker and hands each answer to whoever waits for it. */
export class LzmaWorker {
  /** The last request's number. */
  CallCounter = 0
  readonly Requests = new Map<number, { done: Done; fail: Fail }>()
  private readonly worker = new Worker(new URL('./lzma.worker.ts', import.meta.url), { type: 'module' })

  /** `onCrash` runs once nobody can expect anything of the worker any more. */
  constructor(onCrash: () => void) {
    this.worker.onmessage = ({ data }: MessageEvent<LzmaReply>) => this.settle(data)
    this.worker.onerror = (event) => {
      this.worker.terminate()
      onCrash()
      const waiting = [...this.Requests.values()]
      this.Requests.clear()
      for (const { fail } of waiting) fail(event.message || LOST)
    }
  }

  Compress(data: string | Uint8Array, level: unknown, done: Done, fail: Fail = ignore): void {
    const number = this.expect(done, fail)
    this.worker.postMessage({ Type: 'compress', PacketID: number, Data: toBytes(data), Level: readLevel(level) })
  }

  Decompress(data: string | Uint8Array, done: Done, fail: Fail = ignore): void {
    this.worker.postMessage({ Type: 'decompress', PacketID: this.expect(done, fail), Data: toBytes(data) })
  }

  private expect(done: Done, fail: Fail): number {
    this.CallCounter += 1
    this.Requests.set(this.CallCounter, { done, fail })
    return this.CallCounter
  }

  private settle({ PacketID = 0, Result, Error: reason }: LzmaReply): void {
    const request = this.Requests.get(PacketID)
    if (!request) return
    this.Requests.delete(PacketID)
    if (Result) request.done(Result)
    else request.fail(reason ?? 'The LZMA worker gave no result.')
  }
}

function toBytes(data: string | Uint8Array): Uint8Array {
  return typeof data === 'string' ? textToBytes(data) : data
}

function readLevel(level: unknown): number {
  return typeof level === 'number' && level > 0 && level < 10 ? level : 3
}

function ignore(): void {}
