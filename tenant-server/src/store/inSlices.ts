import { letOthersPass } from '../work/letOthersPass.ts'
import type { Store } from './Store.ts'

/** Milliseconds after which others have their turn. */
const SLICE = 10

/**
 * Makes a change for each of these, some at a time, as with the rows that are deleted together: gigabytes in one go would keep
 * everybody waiting.
 */
export async function inSlices<Item>(db: Store, items: readonly Item[], change: (item: Item) => void): Promise<void> {
  let done = 0
  const changeSome = () => {
    const end = performance.now() + SLICE
    while (done < items.length && performance.now() <= end) change(items[done++]!)
  }
  while (done < items.length) {
    db.together(changeSome)
    await letOthersPass()
  }
}
