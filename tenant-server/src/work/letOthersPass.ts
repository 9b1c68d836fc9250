import { setImmediate } from 'node:timers/promises'

/** Between two pieces of long work: answers whatever requests have come in meanwhile. */
export async function letOthersPass(): Promise<void> {
  await setImmediate()
  // The first comes before anything new is read, if what has called was itself woken by something read.
  await setImmediate()
}
