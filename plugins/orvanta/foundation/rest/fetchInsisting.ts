const PATIENCE = 8000

/**
 * For small requests that count once however often they arrive. A bad network tells nobody that its connections lead nowhere
 * any more, and the browser goes on using them one by one. Giving a try up closes its connection, and the next takes another.
 * Each may last longer than those before, for slow lines; work that takes the school long goes on meanwhile.
 */
export async function fetchInsisting(url: string, request: RequestInit): Promise<Response> {
  for (let waited = 0; ; ) {
    const patience = Math.max(PATIENCE, waited)
    const answer = await fetchWithin(patience, url, request)
    if (answer) return answer
    waited += patience
  }
}

/** Nothing when no answer has begun by then. */
async function fetchWithin(patience: number, url: string, request: RequestInit): Promise<Response | undefined> {
  const own = new AbortController()
  const giveUp = () => own.abort()
  let isSilent = false
  const timer = setTimeout(() => {
    isSilent = true
    giveUp()
  }, patience)
  if (request.signal?.aborted) giveUp()
  request.signal?.addEventListener('abort', giveUp)
  try {
    return await fetch(url, { ...request, signal: own.signal })
  } catch (failure) {
    if (isSilent && !request.signal?.aborted) return undefined
    throw failure
  } finally {
    clearTimeout(timer)
  }
}
