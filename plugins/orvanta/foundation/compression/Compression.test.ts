/*
 * Runs `Compression` from text to pieces and back, with the `Worker` global replaced by a class
 * that answers through the real `answerLzmaRequest`. Cutting, base64, request numbers and the LZMA
 * streams are therefore the real ones, and only the thread is missing. The codec in use is kept in
 * `LzmaWorkerClient` across tests, so each test starts by installing a new one. Worker failures
 * are played by muting a worker and then calling its `onerror` by hand.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { answerLzmaRequest, type LzmaReply, type LzmaRequest } from './answerLzmaRequest.ts'
import { Compression } from './Compression.ts'
import { LzmaWorkerClient } from './LzmaWorkerClient.ts'
import { pieceToStream, toBase64 } from './pieces.ts'

/** Works like the background worker, in the test's own thread. */
class TestWorker {
  static made: TestWorker[] = []
  requests: LzmaRequest[] = []
  onmessage?: (event: { data: LzmaReply }) => void
  onerror?: (event: { message?: string }) => void
  /**
   * A worker with this set records requests but leaves them unanswered, so they still wait when a
   * test raises `onerror`.
   */
  crashes = false

  constructor() {
    TestWorker.made.push(this)
  }

  postMessage(request: LzmaRequest) {
    this.requests.push(request)
    // The timer makes the answer come after the caller has gone on, as from another thread.
    // `onmessage` is looked up only then, so a worker terminated in between stays silent.
    if (!this.crashes) setTimeout(() => this.onmessage?.({ data: answerLzmaRequest(request) }))
  }

  terminate() {
    this.onmessage = undefined
  }
}

beforeEach(() => {
  TestWorker.made = []
  // The stub must come first: `useWebWorker` constructs a `Worker` at once, which becomes
  // `made[0]`.
  vi.stubGlobal('Worker', TestWorker)
  LzmaWorkerClient.useWebWorker()
})
afterEach(() => vi.unstubAllGlobals())

// The numbers are the expected pieces. In the emoji row its two code units lie at 64,999 and
// 65,000, so a cut at 65,000 would part them; it moves back to 64,999 and the second piece begins
// with the emoji. The empty text gives no pieces, so unpacking it asks no codec.
test.each([
  ['one full piece', 'x'.repeat(65_000), 1],
  ['one character more', 'x'.repeat(65_001), 2],
  ['an emoji across the cut', `${'x'.repeat(64_999)}🦉 and\r\nmore`, 2],
  ['separators, a byte-order mark and a zero', '\uFEFFa\u2028b\u2029c\0\n', 1],
  ['the empty text', '', 0],
])('%s comes back unchanged', async (_, text, count) => {
  const pieces = await Compression.compress(text)
  expect(pieces).toHaveLength(count)
  expect(await Compression.uncompress(pieces)).toBe(text)
})

test('a piece may hold white space and rubbish in the upper half of its size, and nothing else may be wrong', async () => {
  const [piece = ''] = await Compression.compress('Photosynthesis '.repeat(200))
  const stream = pieceToStream(piece)
  // Bytes 9 to 12 are the upper half of the size, which `pieceToStream` sets to zero. The line
  // breaks and spaces after every 20 characters go before `atob`. The text has 15 × 200 = 3000
  // characters.
  const withRubbish = toBase64(stream.slice().fill(255, 9, 13)).replace(/.{20}/g, '$&\r\n ')
  expect(await Compression.uncompress([withRubbish])).toHaveLength(3000)

  await expect(Compression.uncompress([toBase64(stream.subarray(0, 40))])).rejects.toBeTruthy()
  // Filling bytes 5 to 8 makes the size 4,294,967,295, far over the limit of 16,777,216. The
  // reason is a plain string, because a worker's reply carries only the error's message.
  await expect(Compression.uncompress([toBase64(stream.slice().fill(255, 5, 9))])).rejects.toMatch('too large')
  // In UTF-8, 0xe9 must be followed by continuation bytes, and 0x20 is none.
  // `Compression.compress` encodes real text and can't produce such a stream, so it is packed
  // directly here.
  const latin = answerLzmaRequest({ Type: 'compress', Data: Uint8Array.of(0xe9, 0x20), Level: 3 }).Result!
  await expect(Compression.uncompress([toBase64(latin)])).rejects.toBeTruthy()
})

test('a crash fails everything that waits, and the next use starts a new worker', async () => {
  const [crashed] = TestWorker.made
  crashed!.crashes = true
  const waiting = [Compression.compress('first'), Compression.compress('second')]
  // Handlers are attached before the crash, so that neither rejection counts as unhandled.
  const outcomes = Promise.allSettled(waiting)
  await Promise.resolve()
  expect(crashed!.requests.map(({ PacketID }) => PacketID)).toEqual([1, 2])
  crashed!.onerror?.({ message: 'out of memory' })
  expect(await outcomes).toEqual([
    { status: 'rejected', reason: 'out of memory' },
    { status: 'rejected', reason: 'out of memory' },
  ])
  // The crash has cleared the kept codec, so this call starts a second worker, whose own count
  // begins at 1 again.
  expect(await Compression.uncompress(await Compression.compress('third'))).toBe('third')
  expect(TestWorker.made[1]?.requests[0]).toMatchObject({ Type: 'compress', PacketID: 1, Level: 3 })
})

test('what comes while the network loses the worker is read once that has come', async () => {
  const pieces = await Compression.compress('Pause')
  // The piece was packed by a worker that answers; this puts a fresh one in its place, to be lost
  // while it unpacks.
  LzmaWorkerClient.useWebWorker()
  const lost = TestWorker.made.at(-1)!
  lost.crashes = true
  vi.stubGlobal('fetch', async () => Response.json({}))
  const text = Compression.uncompress(pieces)
  // The crash has to wait until the request is posted, or it would find nothing to fail.
  await vi.waitFor(() => expect(lost.requests).toHaveLength(1))
  lost.onerror?.({})
  expect(await text).toBe('Pause')
})

test('the codec of a host takes the worker’s place, and its silence counts as a failure', async () => {
  const asked: string[] = []
  LzmaWorkerClient.useCustom({
    // An empty result stands for the host's failure, since `done` is all that this codec calls.
    // The level in front shows that 3 is passed on.
    compress: (text, level, done) => done(text === 'broken' ? '' : `${level}:${text}`),
    decompress: (piece, done) => {
      asked.push(piece)
      done('unpacked')
    },
  })
  expect(await Compression.compress('text')).toEqual(['3:text'])
  expect(await Compression.uncompress(['pie\r\nce'])).toBe('unpacked')
  expect(asked).toEqual(['piece'])
  await expect(Compression.compress('broken')).rejects.toThrow('could not be compressed')
})

// Missing data is noticed before the type is looked at, and an unknown type before the kind of
// data, so `ping` with a list gets an empty result and no error.
test.each([
  ['no data', { Type: 'compress', PacketID: 4 }, { PacketID: 4, Error: 'No input data.' }],
  ['a list', { Type: 'decompress', Data: [1, 2] }, { Error: 'Input data is not Uint8Array.' }],
  ['another type', { Type: 'ping', PacketID: 5, Data: [1] }, { PacketID: 5, Result: new Uint8Array() }],
])('the worker answers %s', (_, request, reply) => {
  expect(answerLzmaRequest(request)).toEqual(reply)
})
