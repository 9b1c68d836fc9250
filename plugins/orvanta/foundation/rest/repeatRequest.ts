import { generateHouseId } from '../users/houseIds.ts'
import { PageNotices } from './PageNotices.ts'

export interface Reply {
  /** 0 when none came. */
  status: number
  text: string
  cause?: unknown
}

interface Wish {
  method: string
  url: string
  body?: unknown
}

const PAUSES = [1000, 2000, 4000, 8000, 15_000, 15_000, 15_000]
/** For how long the same wish counts as another try of the one whose answer was lost. */
const MEMORY = 10 * 60_000

/** The keys of the requests whose answers were lost, by what was wished. */
const unanswered = new Map<string, { key: string; until: number }>()
let trying = 0
let hideNotice: (() => void) | undefined

/**
 * Sends a change under a key by which the school knows it again, so that it counts once. When the connection breaks
 * it goes out again and again for a minute, and a second press after that takes the same key.
 */
export async function repeatRequest(wish: Wish, send: (key: string) => Promise<Reply>): Promise<Reply> {
  const key = (unanswered.size > 0 && recallKey(wish)) || generateHouseId()
  let reply = await send(key)
  // Behind a page that the desktop shell shows from a file there is no school to come back.
  if (reply.status === 0 && location.protocol !== 'file:') {
    const hide = showTrying()
    try {
      for (const pause of PAUSES) {
        unanswered.set(describe(wish), { key, until: Date.now() + MEMORY })
        await networkOr(pause)
        reply = await send(key)
        if (reply.status > 0) break
      }
    } finally {
      hide()
    }
  }
  if (reply.status > 0 && unanswered.size > 0) unanswered.delete(describe(wish))
  return reply
}

function recallKey(wish: Wish): string | undefined {
  const known = unanswered.get(describe(wish))
  return known && Date.now() < known.until ? known.key : undefined
}

function describe({ method, url, body }: Wish): string {
  const fields = body instanceof FormData ? Array.from(body, ([name, value]) => [name, describeValue(value)]) : body
  return JSON.stringify([method, url, fields])
}

function describeValue(value: FormDataEntryValue): unknown {
  return typeof value === 'string' ? value : [value.name, value.size, value.lastModified]
}

/** One notice for all that are trying at the same time. */
function showTrying(): () => void {
  trying += 1
  hideNotice ??= PageNotices.showTrying?.()
  return () => {
    trying -= 1
    if (trying > 0) return
    hideNotice?.()
    hideNotice = undefined
  }
}

/** Waits for the network to come back, but no longer than this. */
function networkOr(pause: number): Promise<void> {
  return new Promise((resolve) => {
    const watch = new AbortController()
    const end = () => {
      watch.abort()
      clearTimeout(timer)
      resolve()
    }
    const timer = setTimeout(end, pause)
    addEventListener('online', end, { signal: watch.signal })
  })
}
