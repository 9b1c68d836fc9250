import type { Store } from '../../store/Store.ts'
import { heapInUse } from '../../work/heapInUse.ts'

/** Three classes that write. Where one isn't kept, all of it is read anew at its next stroke. */
const MOST = 100
/** A few megabytes of a script's empty records take hundreds in memory. */
const MOST_OF_HEAP = 2 / 3

const all = new WeakMap<Store, Set<Map<unknown, unknown>>>()

/** Keeps what was used last, and nothing before it while memory runs short. */
export function keepLatest<Key, Value>(db: Store, kept: Map<Key, Value>, key: Key, value: Value): void {
  all.set(db, (all.get(db) ?? new Set()).add(kept))
  if (heapInUse() > MOST_OF_HEAP) kept.clear()
  kept.delete(key)
  kept.set(key, value)
  if (kept.size > MOST) kept.delete(kept.keys().next().value!)
}

/** Makes room for what takes much memory. Whoever needs something of it reads it again. */
export function forgetKept(db: Store): void {
  for (const kept of all.get(db) ?? []) kept.clear()
}
