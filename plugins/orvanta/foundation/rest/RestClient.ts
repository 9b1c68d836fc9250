import { lang } from '../locale/lang.ts'
import type { MessageParams } from '../locale/MessageKeys.ts'
import type { Schema } from '../records/Schema.ts'
import { isSignedOut } from './askSchool.ts'
import { Environment } from './Environment.ts'
import { localizeEnvelope } from './localizeEnvelope.ts'
import { PageUser } from './PageUser.ts'
import type { RestEnvelope } from './RestEnvelope.ts'
import { FailedRequest, type SentRequest, send, withQuery } from './request.ts'

// biome-ignore lint/suspicious/noExplicitAny: any record's schema will do
type AnySchema = Schema<any>

export interface RequestOptions extends Omit<SentRequest, 'method'> {
  /** POST unless told otherwise; `method` says the same and wins. */
  type?: string
  method?: string
  /** Reads the answer's data: every record of a list with `[schema]`, one record, kept beside them as `items`, without. */
  schema?: AnySchema | readonly [AnySchema]
  /** Laid over the body that a schema has prepared. */
  params?: object
  /** The body holds the empty values too. */
  noOptimize?: boolean
  /** For each message key the values of its placeholders. */
  msgParams?: MessageParams
}

/** The older screens' way to the back-end. They get the data of an answer; with `raw`, the whole answer. */
export const RestClient = { handle, schema, get, post, vow: handle, urlExist }

function handle<Data = unknown>(options: RequestOptions, raw: true): Promise<RestEnvelope<Data>>
function handle<Data = unknown>(options: RequestOptions, raw?: boolean): Promise<Data>
async function handle(options: RequestOptions, raw = false): Promise<unknown> {
  const { type, method = type ?? 'POST', schema: reader, msgParams } = options
  const answer = await sendWatched({ ...options, method }, msgParams)
  if (typeof answer === 'string') return raw ? answer : undefined
  const envelope: RestEnvelope = typeof answer === 'object' && answer !== null ? answer : {}
  localizeEnvelope(envelope, msgParams)
  if (reader) readData(envelope, reader)
  return raw ? envelope : envelope.data
}

/** Sends a record in its wire form, and reads the answer through the same schema. */
function schema<Data = unknown>(options: RequestOptions & { schema: AnySchema }, raw: true): Promise<RestEnvelope<Data>>
function schema<Data = unknown>(options: RequestOptions & { schema: AnySchema }, raw?: boolean): Promise<Data>
async function schema(options: RequestOptions & { schema: AnySchema }, raw = false): Promise<unknown> {
  const { schema: record, url, cache, headers, noOptimize } = options
  const type = (options.method ?? options.type ?? 'post').toLowerCase()
  const body = { ...(noOptimize ? record(options.data) : record.optimize(options.data)), ...options.params }
  const data = type === 'get' ? body : JSON.stringify(body)
  const envelope = await handle({ type, url, cache, headers, data }, true)
  if (raw) return envelope
  return Array.isArray(envelope.data) ? envelope.data.map((one) => record(one)) : record(envelope.data)
}

function get<Data = unknown>(options: RequestOptions, raw: true): Promise<RestEnvelope<Data>>
function get<Data = unknown>(options: RequestOptions, raw?: boolean): Promise<Data>
function get({ data, ...options }: RequestOptions, raw?: boolean): Promise<unknown> {
  return handle({ ...options, method: 'get', url: withQuery(options.url, data) }, raw)
}

function post<Data = unknown>(options: RequestOptions, raw: true): Promise<RestEnvelope<Data>>
function post<Data = unknown>(options: RequestOptions, raw?: boolean): Promise<Data>
function post(options: RequestOptions, raw?: boolean): Promise<unknown> {
  return handle({ ...options, method: 'post' }, raw)
}

/** Resolves with the address when something answers there; rejects without a reason otherwise. */
async function urlExist(url: string): Promise<string> {
  try {
    await sendWatched({ method: 'HEAD', url })
  } catch {
    return Promise.reject()
  }
  return url
}

async function sendWatched(request: SentRequest, params?: MessageParams): Promise<unknown> {
  const url = Environment.normalizeUrl(request.url)
  try {
    return await send({ ...request, url, externalService: request.externalService ?? Environment.isExternal(url) })
  } catch (error) {
    if (!(error instanceof FailedRequest)) throw error
    if (error.responseJSON) localizeEnvelope(error.responseJSON, params)
    // The question who is signed in may go unanswered.
    const isLost = PageUser.isNeeded && !PageUser.id && isSignedOut({ status: error.status, text: error.responseText })
    if (isLost && !url.includes('/fundara/login/user')) Environment.navigateToHomePage()
    throw error.status === 404 ? (lang.core?.errors.serverError ?? 'Server Error') : error
  }
}

function readData(envelope: RestEnvelope, reader: AnySchema | readonly [AnySchema]): void {
  const data = envelope.data as { items?: unknown } | undefined
  if (typeof reader === 'function') {
    const items = reader(data)
    envelope.data = typeof data === 'object' && data !== null ? Object.assign(data, { items }) : { items }
    return
  }
  const records = data?.items ?? data
  if (!Array.isArray(records)) return
  records.forEach((one, index) => {
    records[index] = reader[0](one)
  })
}
