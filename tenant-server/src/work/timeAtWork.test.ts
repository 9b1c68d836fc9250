/*
 * Checks that waiting doesn't count as work and that computing does.
 */
import { scrypt } from 'node:crypto'
import { expect, test } from 'vitest'
import { timeAtWork } from './timeAtWork.ts'

test('a thread that waits for the disk isn’t at work, also while others sign in', async () => {
  const signIns = Array.from({ length: 8 }, () => new Promise((resolve) => scrypt('marble', 'salt', 64, resolve)))
  const before = timeAtWork()
  // Nobody wakes this, so it blocks the thread for the full 300 ms while the hashes are computed
  // on other threads.
  Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 300)
  expect(timeAtWork() - before).toBeLessThan(100)
  // `cpuUsage` counts all threads: hashes still running would end the loop below too early.
  await Promise.all(signIns)

  // However little of the processor a busy computer gives it.
  const start = timeAtWork()
  const end = process.cpuUsage().user + 300_000
  while (process.cpuUsage().user < end);
  expect(timeAtWork() - start).toBeGreaterThan(100)
})
