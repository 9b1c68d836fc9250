/*
 * Checks when fetchInsisting begins, keeps and ends its tries, against a `fetch` that never
 * answers by itself. Each call leaves an entry in `tries`, through which a test answers or refuses
 * just that try and sees whether it was aborted. Time is faked, so tries begin only as a test
 * moves the clock on. `tries` is shared and emptied before each test, so an index counts from the
 * test's first request.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { REQUEST_HEADERS } from '#tenant-server/contract/paths.ts'
import { withResolvers } from '../utils/withResolvers.ts'
import { fetchInsisting } from './fetchInsisting.ts'

/** The tries in their order, each with its way to answer. */
const tries: {
  headers?: HeadersInit
  signal: AbortSignal
  resolve(answer: Response): void
  reject(reason: unknown): void
}[] = []

beforeEach(() => {
  vi.useFakeTimers()
  tries.length = 0
  vi.spyOn(globalThis, 'fetch').mockImplementation((_, { headers, signal } = {}) => {
    const { promise, ...settle } = withResolvers<Response>()
    tries.push({ headers, signal: signal!, ...settle })
    // An aborted try rejects, as with the real `fetch`.
    signal!.addEventListener('abort', () => settle.reject(signal!.reason))
    return promise
  })
  return () => void vi.useRealTimers()
})

const open = () => tries.map(({ signal }) => !signal.aborted)

test.each([
  ['the newest', 2],
  ['an older one that was only slow', 1],
])('a request goes on from one dead connection to the next, and is answered by %s', async (_, answered) => {
  const asked = fetchInsisting('x', {})
  await vi.advanceTimersByTimeAsync(20_000)
  // Tries begin after 0, 8 and 16 seconds, and the third ends the first. The next would follow at
  // 32.
  expect(open()).toEqual([false, true, true])
  const answer = new Response('stored')
  tries[answered]!.resolve(answer)
  expect(await asked).toBe(answer)
  // It may take long to read.
  await vi.advanceTimersByTimeAsync(60_000)
  expect(open()).toEqual([0, 1, 2].map((index) => index === answered))
})

test('a slow line gets more time with each try', async () => {
  void fetchInsisting('x', {})
  await vi.advanceTimersByTimeAsync(120_000)
  // Five by now, begun at 0, 8, 16, 32 and 64 seconds. The next minute adds only the one at 128.
  const { length } = tries
  await vi.advanceTimersByTimeAsync(60_000)
  expect(tries.length).toBeLessThanOrEqual(length + 1)
})

test('a request that its caller gives up ends, and one that fails at once isn’t insisted on', async () => {
  const caller = new AbortController()
  const asked = fetchInsisting('x', { signal: caller.signal }).catch(() => 'given up')
  await vi.advanceTimersByTimeAsync(10_000)
  caller.abort()
  expect([await asked, ...open()]).toEqual(['given up', false, false])

  const failing = fetchInsisting('x', {}).catch((reason) => reason)
  // Index 2, as the request given up above has left two tries.
  tries[2]!.reject('refused')
  expect(await failing).toBe('refused')
  await vi.advanceTimersByTimeAsync(15_000)
  expect(tries).toHaveLength(3)
})

test('each try of a change tells how long ago that was wished', async () => {
  void fetchInsisting('x', { headers: { [REQUEST_HEADERS.key]: 'turn in', [REQUEST_HEADERS.age]: '1000' } })
  await vi.advanceTimersByTimeAsync(20_000)
  // The age given at first, plus the 0, 8 and 16 seconds waited.
  expect(tries.map(({ headers }) => new Headers(headers).get(REQUEST_HEADERS.age))).toEqual(['1000', '9000', '17000'])
})
