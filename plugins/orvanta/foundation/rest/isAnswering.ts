import { Environment } from './Environment.ts'
import { hearTime } from './hearTime.ts'

/** Whether the school itself answers a question within this time. Then the page knows its clock, too. */
export function isAnswering(patience = 4000): Promise<boolean> {
  const watch = new AbortController()
  const timer = setTimeout(() => watch.abort(), patience)
  const { signal } = watch
  return hearTime(() => fetch(Environment.getMappedURL('/request/headers'), { cache: 'no-store', signal }))
    .then((answer) => answer.json()) // A network's own sign-in page answers everything, but with no record.
    .then(
      () => true,
      () => false,
    )
    .finally(() => clearTimeout(timer))
}
