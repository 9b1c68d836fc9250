import { MESSAGE_KEYS, NOBODY, REQUEST_HEADERS } from '#tenant-server/contract/paths.ts'
import { agreedReplacement } from './laterSaves.ts'
import { PageNotices } from './PageNotices.ts'
import { PageUser } from './PageUser.ts'
import { keyFor, type Reply, repeatReading, repeatRequest } from './repeatRequest.ts'

/**
 * What a request does without. 'repeated': its caller sends it until it is answered, under an id of its own.
 * 'background': nobody waits for it. 'signing-in': it asks or changes who is signed in, whoever that is.
 */
export type Care = 'repeated' | 'background' | 'signing-in'

export interface SchoolRequest {
  method: string
  url: string
  body?: unknown
  care?: Care
}

type Send = (headers: Record<string, string>) => Promise<Reply>

/**
 * Sends a request for the page's own user, again when it is lost, and a change so that it counts once for all that. When
 * the sign-in has ended, it goes out again as soon as the user has signed in over the page; and when it would undo
 * somebody's save, once the user wants that.
 */
export async function askSchool(request: SchoolRequest, send: Send): Promise<Reply> {
  const replying = sendUntilSettled(request, async (headers) => withoutStrangers(await send(headers)))
  if (!request.care) PageNotices.followWork?.(replying)
  const reply = withoutRepetition(request, await replying)
  if (!request.care && !isReading(request)) noteOutcome(request.url, reply.status)
  return reply
}

/**
 * The school answers with records: a page comes from somebody in between, such as a network's own sign-in, and tells nothing.
 * Nor does a proxy that couldn't reach the school, in whatever words.
 */
function withoutStrangers(reply: Reply): Reply {
  const { status, text } = reply
  const isPage = (status < 300 || status >= 500) && /^\s*</.test(text)
  if (!isPage && (status < 502 || status > 504)) return reply
  return { status: 0, text: '', cause: new TypeError('Failed to fetch: somebody else has answered') }
}

/** What this page has had deleted, with the school's answers. */
const deletions = new Map<string, Reply>()

/** Who confirms once more while a slow line shows nothing yet has what was asked for, though the school finds nothing left. */
function withoutRepetition({ url, body }: SchoolRequest, reply: Reply): Reply {
  if (!/\/(delete|remove)/.test(url)) return reply
  const act = `${url} ${typeof body === 'string' ? body : JSON.stringify(body)}`
  if (reply.status === 403 && reply.text.includes(MESSAGE_KEYS.accessDenied)) return deletions.get(act) ?? reply
  if (reply.status === 200) deletions.set(act, reply)
  return reply
}

/** What was refused or not answered, and hasn't worked since. */
const failed = new Set<string>()

function noteOutcome(url: string, status: number): void {
  if (status < 200 || status > 299) failed.add(url)
  else if (failed.delete(url)) PageNotices.clearErrors?.()
}

async function sendUntilSettled(request: SchoolRequest, send: Send): Promise<Reply> {
  const { care } = request
  const key = care || isReading(request) ? undefined : keyFor(request)
  const start = performance.now()
  let replaced: string | undefined
  for (;;) {
    const { returns } = PageUser
    const pageUser = PageUser.id ?? (PageUser.isForGuests ? NOBODY : undefined)
    const user = care === 'signing-in' ? undefined : pageUser
    const named = {
      ...(user && { [REQUEST_HEADERS.user]: user }),
      ...(replaced && { [REQUEST_HEADERS.replaced]: replaced }),
      ...(key && { [REQUEST_HEADERS.key]: key }),
    }
    // Others at its address, the network and a sign-in may hold a change back. It was wished before all that.
    const sendAged = () => {
      const age = Math.round(performance.now() - start)
      return send(age > 0 ? { ...named, [REQUEST_HEADERS.age]: String(age) } : named)
    }
    const ask = () => send(named)
    const reply = await (key ? repeatRequest(request, key, sendAged) : care ? ask() : repeatReading(ask))
    replaced = await agreedReplacement(reply)
    if (replaced) continue
    if (!user || care === 'background' || !isSignedOut(reply)) return reply
    if (!(await PageUser.signInAgain(returns))) return reply
  }
}

const isReading = ({ method }: SchoolRequest) => /^(get|head)$/i.test(method)

/** Whether the school refuses because nobody is signed in, or no longer the page's user. */
export function isSignedOut({ status, text }: Reply): boolean {
  return status === 401 && [MESSAGE_KEYS.notLoggedIn, MESSAGE_KEYS.sessionInvalid].some((key) => text.includes(key))
}
