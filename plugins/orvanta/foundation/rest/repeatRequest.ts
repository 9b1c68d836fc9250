import { generateHouseId } from '../users/houseIds.ts'
import { showTrying } from './PageNotices.ts'

export interface Reply {
  /** 0 when none came. */
  status: number
  text: string
  cause?: unknown
}

type Send = () => Promise<Reply>

interface Wish {
  method: string
  url: string
  body?: unknown
}

/** Together a minute. What a teacher has pressed, such as Pause, waits for the end of one when the school is back. */
const PAUSES = [1000, 2000, 4000, ...Array<number>(11).fill(5000)]
/** What takes longer, in milliseconds, wasn't lost on a bad connection. */
const SLOW = 8000
/** For how long the same wish counts as another try of the one whose answer was lost. */
const MEMORY = 10 * 60_000

/** The keys of the changes whose answers were lost, by what was wished. */
const unanswered = new Map<string, { url: string; key: string; until: number }>()
/** What is going out again, by its address. */
const repeated = new Map<string, Promise<unknown>>()

/** The key by which the school knows a change again: that of the same wish, if its answer was lost, or a new one. */
export function keyFor(wish: Wish): string {
  const known = unanswered.size > 0 ? unanswered.get(describe(wish)) : undefined
  return known && Date.now() < known.until ? known.key : generateHouseId()
}

/**
 * Sends a change, and when the connection breaks again and again for a minute. Later changes at the same address wait for
 * it: it would else undo them.
 */
export async function repeatRequest(wish: Wish, key: string, send: Send): Promise<Reply> {
  while (repeated.has(wish.url)) await repeated.get(wish.url)
  let reply = await send()
  const mayComeAgain = async (answer: Reply) => {
    if (!isLost(answer) || !(await hasItsFiles(wish.body))) return false
    unanswered.set(describe(wish), { url: wish.url, key, until: Date.now() + MEMORY })
    return true
  }
  if (await mayComeAgain(reply)) {
    const again = tryAgain(reply, send, mayComeAgain)
    const turn: Promise<unknown> = Promise.allSettled([again]).then(
      () => repeated.get(wish.url) === turn && repeated.delete(wish.url),
    )
    repeated.set(wish.url, turn)
    reply = await again
  }
  // That a sign-in has ended says nothing of what was done before.
  if (!isLost(reply) && reply.status !== 401) forgetKeys(wish.url)
  return reply
}

/**
 * Asks for what is only read, and again for as long. What was slow is asked again only once: a tablet may have gone over to
 * another network, but the school may also still be at work on it.
 */
export async function repeatReading(send: Send): Promise<Reply> {
  let start = 0
  let slowLosses = 0
  const ask = () => {
    start = performance.now()
    return send()
  }
  const mayComeAgain = (answer: Reply) => isLost(answer) && (performance.now() - start < SLOW || ++slowLosses === 1)
  const reply = await ask()
  return mayComeAgain(reply) ? tryAgain(reply, ask, mayComeAgain) : reply
}

async function tryAgain(
  lost: Reply,
  send: Send,
  mayComeAgain: (reply: Reply) => boolean | Promise<boolean>,
): Promise<Reply> {
  // Behind a page that the desktop shell shows from a file there is no school to come back.
  if (location.protocol === 'file:') return lost
  const hide = showTrying()
  try {
    let reply = lost
    for (const pause of PAUSES) {
      await networkOr(pause)
      reply = await send()
      if (!(await mayComeAgain(reply))) break
    }
    return reply
  } finally {
    hide()
  }
}

const isLost = ({ status }: Reply) => status === 0

/** A browser can't send a file that has been changed since it was chosen, or whose stick has been drawn out. */
export async function hasItsFiles(body: unknown): Promise<boolean> {
  if (!(body instanceof FormData)) return true
  const files = [...body.values()].filter((value) => typeof value !== 'string')
  const readings = await Promise.allSettled(files.map((file) => file.slice(0, 1).arrayBuffer()))
  return readings.every(({ status }) => status === 'fulfilled')
}

/** Whoever wishes the same once more after another change there wants it done anew. */
function forgetKeys(url: string): void {
  for (const [wish, known] of unanswered) if (known.url === url) unanswered.delete(wish)
}

function describe({ method, url, body }: Wish): string {
  const fields = body instanceof FormData ? Array.from(body, ([name, value]) => [name, describeValue(value)]) : body
  return JSON.stringify([method, url, fields])
}

function describeValue(value: FormDataEntryValue): unknown {
  return typeof value === 'string' ? value : [value.name, value.size, value.lastModified]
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
