import type { IncomingHttpHeaders, IncomingMessage, ServerResponse } from 'node:http'
import { pipeline } from 'node:stream/promises'
import { createGzip } from 'node:zlib'
import { MESSAGE_KEYS, SCHOOL_TIME } from '../../contract/paths.ts'
import { Tries } from '../auth/Tries.ts'
import type { Log } from '../Log.ts'
import { isOutOfRoom } from '../store/isOutOfRoom.ts'
import { envelope } from './envelope.ts'
import { FileAnswer } from './FileAnswer.ts'
import type { HeldMemory } from './HeldMemory.ts'
import type { KeptAnswers } from './KeptAnswers.ts'
import { LearnerTurns } from './LearnerTurns.ts'
import { LongJson } from './LongJson.ts'
import { corsHeaders, judgeOrigin } from './origins.ts'
import { blurLength, listEncodings, pack } from './pack.ts'
import { Refusal, refusal } from './refusal.ts'
import type { Means, Resource, Route } from './resource.ts'
import { Router } from './router.ts'
import type { FindSource } from './sourceFinder.ts'
import { type Common, Visit } from './Visit.ts'

/** Characters of an answer that leaves in a connection's first packets anyway. It needn't wait until longer ones are packed. */
const SHORT = 14_000
/** Characters of an unknown path that the log gets: a script has a new one each time. */
const LONGEST_PATH = 300

export interface GatewayOptions {
  /** What every address begins with, such as "/fundara". The gateway without one has the rows that lie outside. */
  root: string
  resources: readonly Resource[]
  means: Means
  log: Log
  now: () => number
  kept: KeptAnswers
  memory: HeldMemory
  /** Pages of these other origins may call too, such as the bundler's development server. */
  allowedOrigins: readonly string[]
  findSource: FindSource
  /** May hold a request back and give a failure to answer instead. */
  intervene?: (path: string) => Promise<{ status: number; body: unknown } | undefined>
}

/** Answers every request under its root: checks from which page it comes, finds its row, and sends what its visit brings. */
export class Gateway {
  readonly now: () => number
  private readonly root: string
  private readonly options: GatewayOptions
  private readonly router: Router
  private readonly common: Common

  constructor(options: GatewayOptions) {
    this.root = options.root
    this.now = options.now
    this.options = options
    this.common = { ...options, tries: new Tries(), turns: new LearnerTurns() }
    const belongsHere = ({ outsideRoot = false }: Route) => outsideRoot === (this.root === '')
    this.router = new Router(options.resources, belongsHere)
  }

  /** Under a root every request is its own; without one, only those for which it has a row. */
  takes({ method, url = '' }: IncomingMessage): boolean {
    if (this.root) return url.startsWith(`${this.root}/`)
    return this.router.find(methodOf(method), url.split('?', 1)[0]!.split('/').slice(1)) !== undefined
  }

  async handle(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { origin, host } = request.headers
    const standing = judgeOrigin(origin, host, this.options.allowedOrigins)
    response.setHeader('Vary', 'Origin')
    if (origin && standing === 'allowed') {
      for (const [name, value] of Object.entries(corsHeaders(origin))) response.setHeader(name, value)
    }
    if (request.method === 'OPTIONS') {
      response.writeHead(204).end()
      return
    }
    try {
      const address = splitAddress((request.url ?? '').slice(this.root.length))
      if (standing === 'foreign') {
        const route = this.router.find(methodOf(request.method), address.segments)?.route
        if (!route?.anyOrigin) throw refusal(403, 'error.origin.not.allowed')
        response.setHeader('Access-Control-Allow-Origin', '*')
      }
      const failure = await this.options.intervene?.(address.path)
      if (failure) {
        this.sendJson(response, failure.status, failure.body)
        return
      }
      const answer = await this.open(address, request, response).run()
      if (answer instanceof FileAnswer) {
        await answer.send(request, response)
        return
      }
      await this.sendAnswer(request, response, answer)
    } catch (error) {
      this.turnDown(request, response, error)
    }
  }

  /**
   * What this sender would be told who also asked "METHOD /path", without a body. Nothing when that fails: the question
   * itself will then tell it.
   */
  async foretell(
    question: string,
    request: IncomingMessage,
    response: ServerResponse,
  ): Promise<{ status: number; body: unknown } | undefined> {
    const [method = '', path = ''] = question.split(' ')
    try {
      return { status: 200, body: await this.open(splitAddress(path), request, response, method).read() }
    } catch (error) {
      return error instanceof Refusal ? toReply(error) : undefined
    }
  }

  /** For the row that answers, which may be another than that of the request itself. */
  private open(
    { path, segments, search }: Address,
    request: IncomingMessage,
    response: ServerResponse,
    method = methodOf(request.method),
  ): Visit {
    const match = this.router.find(method, segments)
    if (!match) {
      this.options.log.add({ kind: 'unknown-path', text: `${method} ${path}`.slice(0, LONGEST_PATH) })
      throw refusal(400, MESSAGE_KEYS.notImplemented)
    }
    if (match.route.onlyNavigation && !isNavigation(request.headers)) throw refusal(403, MESSAGE_KEYS.accessDenied)
    return new Visit(this.common, { ...match, request, response, search })
  }

  private turnDown(request: IncomingMessage, response: ServerResponse, error: unknown): void {
    if (error instanceof Refusal) {
      const { status, body } = toReply(error)
      this.sendJson(response, status, body)
      return
    }
    if (request.socket.destroyed && isBrokenOff(error)) return
    const isFull = isOutOfRoom(error)
    const address = (request.url ?? '').split('?')[0]
    const cause = error instanceof Error ? (error.stack ?? error.message) : String(error)
    // Told once, whatever was asked: the log may lie on the same disk.
    this.options.log.add({ kind: 'fault', text: isFull ? String(error) : `${request.method} ${address}: ${cause}` })
    if (response.headersSent) response.destroy()
    else if (isFull) this.turnDown(request, response, refusal(409, MESSAGE_KEYS.noRoom))
    else this.sendJson(response, 500, envelope(null, { errorMsgKeys: ['error.internal'] }))
  }

  private get jsonHeaders() {
    return { ...JSON_HEADERS, [SCHOOL_TIME.header]: String(this.now()) }
  }

  /** A longer one is compressed, beside the one thread. */
  private async sendAnswer(request: IncomingMessage, response: ServerResponse, answer: unknown): Promise<void> {
    const { text, parts } = LongJson.stringify(answer)
    if (parts.length > 0) {
      const isPacked = listEncodings(request).includes('gzip')
      response.writeHead(200, { ...this.jsonHeaders, ...(isPacked && { 'Content-Encoding': 'gzip' }) })
      if (isPacked) await pipeline(LongJson.write({ text: text + blurLength(), parts }), createGzip(), response)
      else await pipeline(LongJson.write({ text, parts }), response)
    } else if (text.length > SHORT) {
      const { bytes, headers } = await pack(request, text)
      response.writeHead(200, { ...this.jsonHeaders, ...headers, 'Content-Length': bytes.length }).end(bytes)
    } else this.sendText(response, 200, text)
  }

  /** Sends a body as JSON, also for "nothing": clients reject an answer without a body. */
  private sendJson(response: ServerResponse, status: number, answer: unknown): void {
    this.sendText(response, status, JSON.stringify(answer))
  }

  private sendText(response: ServerResponse, status: number, text: string): void {
    // As text it leaves in one packet with the headers.
    response.writeHead(status, { ...this.jsonHeaders, 'Content-Length': Buffer.byteLength(text) }).end(text)
  }
}

function toReply({ status, keys, fields, data }: Refusal) {
  return { status, body: envelope(data, { errorMsgKeys: keys, fieldLevelErrorMsgKeys: fields }) }
}

function methodOf(method = 'GET'): string {
  return method === 'HEAD' ? 'GET' : method
}

/** Whether the client went away while it sent or received. */
function isBrokenOff(error: unknown): boolean {
  return (
    error instanceof Error && 'code' in error && ['ECONNRESET', 'ERR_STREAM_PREMATURE_CLOSE'].includes(`${error.code}`)
  )
}

const JSON_HEADERS = {
  'Content-Type': 'application/json; charset=utf-8',
  'Cache-Control': 'no-store',
  'X-Content-Type-Options': 'nosniff',
}

/** Browsers say what they ask for, but over plain HTTP only by what they accept. */
function isNavigation({ accept = '', ...headers }: IncomingHttpHeaders): boolean {
  const wanted = headers['sec-fetch-dest']
  return wanted === undefined ? accept.includes('text/html') : wanted === 'document'
}

interface Address {
  path: string
  segments: string[]
  search: URLSearchParams
}

/** Clients join paths with one slash too many, and some queries hold a second "?" inside a value. */
function splitAddress(address: string): Address {
  const at = address.indexOf('?')
  const path = (at < 0 ? address : address.slice(0, at)).replace(/\/{2,}/g, '/')
  const search = new URLSearchParams(at < 0 ? '' : address.slice(at + 1))
  try {
    return { path, segments: path.split('/').slice(1).map(decodeURIComponent), search }
  } catch {
    throw refusal(400, 'error.invalid.request')
  }
}
