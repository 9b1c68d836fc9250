import type { RestEnvelope } from './RestEnvelope.ts'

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

/** Sends one request of the older screens, with JSON and cookies for our own back-end. */
export async function send(request: SentRequest): Promise<unknown> {
  const { url, method, data, contentType, cache, dataType, externalService } = request
  const hasQuery = /^(get|head)$/i.test(method)
  const type = externalService ? contentType : contentType !== false && 'application/json; charset=utf-8'

  const sent = fetch(hasQuery ? withQuery(url, data) : url, {
    method: method.toUpperCase(),
    headers: { ...request.headers, ...(type ? { 'Content-Type': type } : {}) },
    credentials: externalService ? 'omit' : 'include',
    cache: cache === false ? 'no-store' : 'default',
    body: hasQuery ? undefined : toBody(data),
  })
  const { ok, status, text } = await sent
    .then(async (response) => ({ ok: response.ok, status: response.status, text: await response.text() }))
    .catch((cause: unknown) => {
      throw new FailedRequest(0, '', cause)
    })
  if (!ok) throw new FailedRequest(status, text)
  const answer = dataType === 'text' ? text : parse(text)
  // Our back-end answers with records: this is somebody in between, such as a network's own sign-in page.
  if (typeof answer === 'string' && dataType !== 'text' && !externalService) throw new FailedRequest(status, text)
  return answer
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
