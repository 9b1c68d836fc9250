import { readFileSync } from 'node:fs'

/**
 * Milliseconds for which a processor has worked for this thread, without its waits for a disk. Systems other than Linux tell only
 * those of all threads together.
 */
export function timeAtWork(): number {
  try {
    return Number(readFileSync('/proc/thread-self/schedstat', 'latin1').split(' ')[0]) / 1_000_000
  } catch {
    const { user, system } = process.cpuUsage()
    return (user + system) / 1000
  }
}
