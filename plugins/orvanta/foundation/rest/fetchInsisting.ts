import { withResolvers } from '../utils/withResolvers.ts'

const PATIENCE = 10_000

/**
 * For requests that count once however often they arrive. A bad network tells nobody that a connection leads nowhere any
 * more, and the browser goes on using it. So what isn't answered in time also goes out over another one; the first try
 * stays open, as the school may only be long at work.
 */
export function fetchInsisting(url: string, request: RequestInit): Promise<Response> {
  const { promise, resolve, reject } = withResolvers<Response>()
  let tries: AbortController[] = []
  let isSettled = false

  const keepOnly = (kept?: AbortController) => {
    for (const one of tries) if (one !== kept) one.abort()
    tries = kept ? [kept] : []
  }
  const settle = (answered?: AbortController) => {
    if (isSettled) return
    isSettled = true
    clearInterval(timer)
    keepOnly(answered)
  }
  const send = async () => {
    const own = new AbortController()
    tries.push(own)
    const answer = await fetch(url, { ...request, signal: own.signal })
    settle(own)
    resolve(answer)
  }
  const timer = setInterval(() => {
    keepOnly(tries[0])
    send().catch(() => undefined)
  }, PATIENCE)

  request.signal?.addEventListener('abort', () => keepOnly())
  send().catch((reason) => {
    settle()
    reject(reason)
  })
  return promise
}
