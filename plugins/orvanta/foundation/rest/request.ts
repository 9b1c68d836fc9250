import { REQUEST_HEADERS } from '#tenant-server/contract/paths.ts'
import { askSchool, type Care } from './askSchool.ts'
import { fetchInsisting } from './fetchInsisting.ts'
import { hearTime } from './hearTime.ts'
import type { RestEnvelope } from './RestEnvelope.ts'
import type { Reply } from './repeatRequest.ts'

export interface SentRequest {
  url: string
  method: string
  /** A record's members become query parameters of a GET, and JSON otherwise. */
  data?: unknown
  headers?: Record<string, string>
  /** False: neither the browser nor anything between may answer from its store. */
  cache?: boolean
  /** False: the JSON content type is not forced, as for a form. */
  contentType?: string | false
  /** 'text': the answer is no JSON. */
  dataType?: string
  /** True: an outside service, which gets neither our content type nor our cookies. */
  externalService?: boolean
  care?: Care
}

/** What the older screens are handed when a request fails. */
export class FailedRequest extends Error {
  override readonly name = 'FailedRequest'
  /** 0 when no answer came. */
  readonly status: number
  readonly responseText: string
  readonly responseJSON?: RestEnvelope

  constructor(status: number, responseText = '', cause?: unknown) {
    super(status ? `The server answered ${status}` : 'The server could not be reached', { cause })
    this.status = status
    this.responseText = responseText
    const answer = parse(responseText)
    if (typeof answer === 'object' && answer !== null) this.responseJSON = answer
  }
}

/**
 * The school has said no, and asking again would bring the same. Whoever else answers, such as a web filter or a network's own
 * sign-in page, knows nothing of what was asked for.
 */
export function isRefusal(failure: unknown): boolean {
  const { status = 0, responseJSON } = Object(failure) as Partial<FailedRequest>
  return status < 500 && Boolean(responseJSON?.errorMsgKeys?.length)
}

/** Sends one request of the older screens, with JSON and cookies for our own back-end. */
export async function send(request: SentRequest): Promise<unknown> {
  const { url, method, data, contentType, cache, dataType, externalService } = request
  const hasQuery = /^(get|head)$/i.test(method)
  const type = externalService ? contentType : contentType !== false && 'application/json; charset=utf-8'

  const body = hasQuery ? undefined : toBody(data)
  const address = hasQuery ? withQuery(url, data) : url
  const sendOnce = (headers: Record<string, string>) =>
    fetchReply(
      address,
      {
        method: method.toUpperCase(),
        headers: { ...request.headers, ...(type ? { 'Content-Type': type } : {}), ...headers },
        credentials: externalService ? 'omit' : 'include',
        cache: cache === false ? 'no-store' : 'default',
        body,
      },
      request.care,
    )
  const sent = { method, url: address, body, care: request.care }
  const { status, text, cause } = externalService ? await sendOnce({}) : await askSchool(sent, sendOnce)
  if (status < 200 || status > 299) throw new FailedRequest(status, text, cause)
  const answer = dataType === 'text' ? text : parse(text)
  // Our back-end answers with records: these words come from somebody in between.
  if (typeof answer === 'string' && dataType !== 'text' && !externalService) throw new FailedRequest(status, text)
  return answer
}

/** How long the school may be silent after a request that its caller sends again, or that nobody waits for. */
const PATIENCE: Partial<Record<Care, number>> = { repeated: 30_000, background: 10_000 }
/** Bytes in a millisecond over the slowest line. A drawing must get through there before it is given up. */
const SLOWEST_LINE = 10
/** In bytes: as much as a photo that answers a question. */
const SMALL = 40_000

/**
 * The answer as a whole: one that breaks off on its way counts as none. A request that a bad network has swallowed would
 * not fail by itself for minutes, and hold one of the few connections that a browser opens to a school.
 */
export async function fetchReply(url: string, request: RequestInit, care?: Care): Promise<Reply> {
  const watch = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  const patience = care && PATIENCE[care]
  const expectLife = (sent = 0) => {
    clearTimeout(timer)
    if (patience) timer = setTimeout(() => watch.abort(), patience + sent / SLOWEST_LINE)
  }
  try {
    expectLife(typeof request.body === 'string' ? request.body.length : 0)
    const send = countsOnce(request, care) ? fetchInsisting : fetch
    const answer = await hearTime(() => send(url, { ...request, signal: watch.signal }))
    expectLife()
    return { status: answer.status, text: await (patience ? readPieces(answer, expectLife) : answer.text()) }
  } catch (failure) {
    const cause = watch.signal.aborted ? new TypeError('Failed to fetch: no answer has come') : failure
    return { status: 0, text: '', cause }
  } finally {
    clearTimeout(timer)
  }
}

/** A line isn't dead for as long as something comes, and a question with photos or a drawing takes its time on a slow one. */
async function readPieces({ body }: Response, onPiece: () => void): Promise<string> {
  const reader = body?.getReader()
  const decoder = new TextDecoder()
  let text = ''
  for (let piece = await reader?.read(); piece?.value; piece = await reader?.read()) {
    onPiece()
    text += decoder.decode(piece.value, { stream: true })
  }
  return text + decoder.decode()
}

/** A large request needs its time on a slow line. */
function countsOnce({ headers, body }: RequestInit, care?: Care): boolean {
  return sizeOf(body) < SMALL && (care === 'repeated' || new Headers(headers).has(REQUEST_HEADERS.key))
}

function sizeOf(body: RequestInit['body']): number {
  if (!body || typeof body === 'string') return body?.length ?? 0
  if (!(body instanceof FormData)) return Number.POSITIVE_INFINITY
  return [...body.values()].reduce((sum, value) => sum + (typeof value === 'string' ? value.length : value.size), 0)
}

/** The address with the members of a record as its query parameters. */
export function withQuery(url: string, data: unknown): string {
  const query = typeof data === 'string' ? data : toQuery(data)
  return query ? url + (url.includes('?') ? '&' : '?') + query : url
}

function toQuery(data: unknown): string {
  if (typeof data !== 'object' || data === null) return ''
  const query = new URLSearchParams()
  for (const [name, value] of Object.entries(data)) {
    for (const one of [value].flat()) {
      if (one !== undefined && one !== null) query.append(name, typeof one === 'object' ? JSON.stringify(one) : one)
    }
  }
  return query.toString()
}

function toBody(data: unknown): BodyInit | undefined {
  if (data === undefined || data === null) return undefined
  if (typeof data === 'string' || data instanceof FormData || data instanceof Blob) return data
  return JSON.stringify(data)
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text || undefined
  }
}
