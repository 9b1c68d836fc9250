import { heapInUse } from '../../work/heapInUse.ts'

const MOST = 40
/** A few megabytes of a script's empty records take hundreds in memory. */
const MOST_OF_HEAP = 2 / 3

/** Keeps what was used last, and nothing before it while memory runs short. */
export function keepLatest<Key, Value>(kept: Map<Key, Value>, key: Key, value: Value): void {
  if (heapInUse() > MOST_OF_HEAP) kept.clear()
  kept.delete(key)
  kept.set(key, value)
  if (kept.size > MOST) kept.delete(kept.keys().next().value!)
}
