// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { PageNotices } from '../rest/PageNotices.ts'
import { untilLoaded } from './untilLoaded.ts'

/**
 * Its message matches the pattern by which untilLoaded knows a lost piece. "x is not a function"
 * below doesn't, and so is thrown at the first try.
 */
const lost = new TypeError('Failed to fetch dynamically imported module: /a.js')

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  PageNotices.showTrying = undefined
})

test('a piece of code that was lost with the network comes when that is back', async () => {
  vi.useFakeTimers()
  PageNotices.showTrying = () => () => {}
  let isOnline = false
  vi.stubGlobal('fetch', async () => (isOnline ? Response.json({}) : Promise.reject(new TypeError('offline'))))
  const load = vi.fn(async () => (isOnline ? 'the piece' : Promise.reject(lost)))
  const loading = untilLoaded(load)
  await vi.advanceTimersByTimeAsync(60_000)
  // The minute goes by in the wait for an answer, not in further tries, so being offline uses up
  // none of the five.
  expect(load).toHaveBeenCalledTimes(1)
  isOnline = true
  await vi.advanceTimersByTimeAsync(3000)
  expect(await loading).toBe('the piece')
})

test.each([
  ['one that an update has taken away', lost, 5],
  ['one that is broken', new Error('x is not a function'), 1],
])('%s is given up', async (_, error, tries) => {
  vi.stubGlobal('fetch', async () => Response.json({}))
  const load = vi.fn(() => Promise.reject(error))
  await expect(untilLoaded(load)).rejects.toBe(error)
  expect(load).toHaveBeenCalledTimes(tries)
})

test('a page that can’t say yet that it waits is told of the loss at once', async () => {
  // With showTrying unset, untilLoaded first asks whether the school answers. It doesn't, so the
  // first error is passed on without a wait.
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('offline')))
  await expect(untilLoaded(() => Promise.reject(lost))).rejects.toBe(lost)
})
