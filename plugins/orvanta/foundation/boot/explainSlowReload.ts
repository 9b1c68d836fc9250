import { isAnswering } from '../rest/isAnswering.ts'
import { showTrying } from '../rest/PageNotices.ts'

const PATIENCE = 4000

/**
 * A browser waits long for a school that it can't reach, and shows the old page meanwhile. That then says why nothing
 * happens, once the school leaves a question of its own unanswered too: the user may have stayed, or only fetched a file.
 */
export function explainSlowReload(): void {
  window.addEventListener('beforeunload', async () => {
    const wait = () => new Promise((resolve) => setTimeout(resolve, PATIENCE))
    let hide: (() => void) | undefined
    for (await wait(); !(await isAnswering()); await wait()) hide ??= showTrying()
    hide?.()
  })
}
