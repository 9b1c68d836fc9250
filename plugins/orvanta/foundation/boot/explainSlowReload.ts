import { Environment } from '../rest/Environment.ts'
import { PageNotices } from '../rest/PageNotices.ts'

const PATIENCE = 4000

/**
 * A browser waits long for a school that it can't reach, and shows the old page meanwhile. That then says why nothing
 * happens, once the school leaves a question of its own unanswered too: the user may have stayed, or only fetched a file.
 */
export function explainSlowReload(): void {
  window.addEventListener('beforeunload', async () => {
    const wait = () => new Promise((resolve) => setTimeout(resolve, PATIENCE))
    let hide: (() => void) | undefined
    for (await wait(); !(await isAnswering()); await wait()) hide ??= PageNotices.showTrying?.()
    hide?.()
  })
}

function isAnswering(): Promise<boolean> {
  const watch = new AbortController()
  const timer = setTimeout(() => watch.abort(), PATIENCE)
  return fetch(Environment.getMappedURL('/request/headers'), { cache: 'no-store', signal: watch.signal })
    .then(
      () => true,
      () => false,
    )
    .finally(() => clearTimeout(timer))
}
