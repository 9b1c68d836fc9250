import { REQUEST_HEADERS } from '#tenant-server/contract/paths.ts'

const PATIENCE = 8000

/**
 * For small requests that count once however often they arrive. A bad network tells nobody that its connections lead nowhere
 * any more, and the browser goes on using them one by one. So another try begins beside one that isn't answered: the line may
 * also be slow, or the school at work. The third ends the first, whose connection is closed by that, and each waits longer.
 */
export function fetchInsisting(url: string, request: RequestInit): Promise<Response> {
  return new Promise((resolve, reject) => {
    let tries: AbortController[] = []
    let timer: ReturnType<typeof setTimeout> | undefined
    const keep = (kept: AbortController[]) => {
      const ended = tries.filter((one) => !kept.includes(one))
      tries = kept
      for (const one of ended) one.abort()
    }
    const begin = (waited: number) => {
      const own = new AbortController()
      const patience = Math.max(PATIENCE, waited)
      timer = setTimeout(begin, patience, waited + patience)
      keep([...tries.slice(-1), own])
      const end = (settle: () => void) => {
        clearTimeout(timer)
        keep([own])
        settle()
      }
      fetch(url, { ...request, headers: agedBy(waited, request), signal: own.signal }).then(
        (answer) => tries.includes(own) && end(() => resolve(answer)),
        (failure) => tries.at(-1) === own && end(() => reject(failure)),
      )
    }
    const giveUp = () => {
      for (const one of tries) one.abort()
    }
    begin(0)
    // Also while the answer is being read.
    request.signal?.addEventListener('abort', giveUp)
    if (request.signal?.aborted) giveUp()
  })
}

/** Homework that was turned in on time isn't late, and a pause holds from when it was pressed. */
function agedBy(waited: number, { headers }: RequestInit): HeadersInit | undefined {
  const aged = new Headers(headers)
  if (!waited || !aged.has(REQUEST_HEADERS.key)) return headers
  aged.set(REQUEST_HEADERS.age, String(Number(aged.get(REQUEST_HEADERS.age)) + waited))
  return aged
}
