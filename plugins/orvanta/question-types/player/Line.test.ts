/*
 * Checks with fake timers that one pending request raises `isTrying` when it takes too long, and
 * that its answer lowers it again.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { Line } from './Line.ts'

test('an answer that is long on its way is told of, until it has arrived', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const line = new Line()
  const { promise, resolve } = withResolvers<string>()
  const asked = line.ask(() => promise)
  await vi.advanceTimersByTimeAsync(1000)
  expect(line.isTrying).toBe(false)
  // Now 6000 ms have passed, more than the 5000 after which `Line` reports a slow request.
  await vi.advanceTimersByTimeAsync(5000)
  expect(line.isTrying).toBe(true)
  resolve('stored')
  expect([await asked, line.isTrying]).toEqual(['stored', false])
})
