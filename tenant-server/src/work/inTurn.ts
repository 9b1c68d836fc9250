import { letOthersPass } from './letOthersPass.ts'

/** Milliseconds after which others have their turn. */
const SLICE = 10

/** What the work gives for each of these, one after the other. Others pass between, so that many or long ones hold nobody up. */
export async function inTurn<Item, Result>(
  items: readonly Item[],
  work: (item: Item) => Result | Promise<Result>,
): Promise<Result[]> {
  const results: Result[] = []
  let since = performance.now()
  for (const item of items) {
    if (performance.now() - since > SLICE) {
      await letOthersPass()
      since = performance.now()
    }
    results.push(await work(item))
  }
  return results
}
