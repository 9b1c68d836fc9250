import { Environment } from './Environment.ts'

/** Whether the school answers a question within this time. */
export function isAnswering(patience = 4000): Promise<boolean> {
  const watch = new AbortController()
  const timer = setTimeout(() => watch.abort(), patience)
  return fetch(Environment.getMappedURL('/request/headers'), { cache: 'no-store', signal: watch.signal })
    .then(
      () => true,
      () => false,
    )
    .finally(() => clearTimeout(timer))
}
