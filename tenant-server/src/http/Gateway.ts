import type { IncomingHttpHeaders, IncomingMessage, ServerResponse } from 'node:http'
import { pipeline } from 'node:stream/promises'
import { MESSAGE_KEYS, REQUEST_HEADERS } from '../../contract/paths.ts'
import { resumeSession, SESSION_COOKIE, type Session } from '../auth/sessions.ts'
import { Tries } from '../auth/Tries.ts'
import type { User } from '../auth/users.ts'
import type { Log } from '../Log.ts'
import { findDeviceMembers, readDevice } from '../resources/sessions/devices.ts'
import { readerLanguage } from '../store/readerLanguage.ts'
import type { Store } from '../store/Store.ts'
import { letOthersPass } from '../work/letOthersPass.ts'
import { Shares } from '../work/Shares.ts'
import { Turns } from '../work/Turns.ts'
import { workingFor } from '../work/workingFor.ts'
import { readCookies, writeCookie } from './cookies.ts'
import { allowancesOf, spendOnFiles, storeFor } from './DailyAllowance.ts'
import { type Envelope, envelope } from './envelope.ts'
import { FileAnswer } from './FileAnswer.ts'
import { type KeptAnswers, toEnvelope } from './KeptAnswers.ts'
import { LongJson } from './LongJson.ts'
import { languageOf } from './languageOf.ts'
import { corsHeaders, judgeOrigin } from './origins.ts'
import { parseBody, readBody } from './readBody.ts'
import { readFields } from './readFields.ts'
import { readUpload } from './readUpload.ts'
import { Refusal, refusal } from './refusal.ts'
import type { Access, Means, Resource, Route } from './resource.ts'
import { Router } from './router.ts'
import type { FindSender } from './senderFinder.ts'

/** Strangers have little to say, learners in a session send drawings; a row that takes whole lessons names its own limit. */
const BODY_LIMIT = { public: 64 * 1024, known: 1024 * 1024, member: 4 * 1024 * 1024 }

/** Characters of an answer. */
const LONG = 64 * 1024

/** Requests of one learner at work: more than a browser sends, and too few for a script to keep everybody else waiting. */
const AT_ONCE = 8
/** What one learner sends is taken in for so many requests at once. The rest stays with the sender, and costs no memory. */
const IN_HAND = 16
/** A connection that leads nowhere any more would keep its place for an hour, and its sender from sending anew. */
const LONGEST_SILENCE = 60_000

/** A request with the row that answers it. */
interface Asked {
  request: IncomingMessage
  response: ServerResponse
  method: string
  address: Address
  route: Route
  params: Record<string, string>
}

type Call = Parameters<Route['answer']>[0]

/** Where a learner's request waits. */
interface Place {
  line: string
  /** How many of the learner's may have their turn in this line. */
  atOnce: number
  learner: string
  device: string | undefined
}

/** What a request has brought. */
interface Load {
  text: string
  upload?: Awaited<ReturnType<typeof readUpload>>
  /** The school's data, which its sender may change or only read. */
  db: Store
}

export interface GatewayOptions {
  /** What every address begins with, such as "/fundara". The gateway without one has the rows that lie outside. */
  root: string
  resources: readonly Resource[]
  means: Means
  log: Log
  now: () => number
  kept: KeptAnswers
  /** Pages of these other origins may call too, such as the bundler's development server. */
  allowedOrigins: readonly string[]
  findSender: FindSender
  /** May hold a request back and give a failure to answer instead. */
  intervene?: (path: string) => Promise<{ status: number; body: unknown } | undefined>
}

/** Answers every request under its root: finds its row, checks who asks and what, and wraps what the row answers. */
export class Gateway {
  private readonly root: string
  private readonly options: GatewayOptions
  private readonly router: Router
  private readonly tries = new Tries()
  private readonly turns = new Map<string, Turns>()
  private readonly shares = new Shares()

  constructor(options: GatewayOptions) {
    this.root = options.root
    this.options = options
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
        sendJson(response, failure.status, failure.body)
        return
      }
      const answer = await this.answer(address, request, response)
      const long = answer instanceof FileAnswer ? undefined : LongJson.in(answer)
      if (answer instanceof FileAnswer) await answer.send(request, response)
      else if (long) await pipeline(long.write(answer), response.writeHead(200, JSON_HEADERS))
      else sendJson(response, 200, answer)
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
      return { status: 200, body: await this.answer(splitAddress(path), request, response, method) }
    } catch (error) {
      return error instanceof Refusal ? toReply(error) : undefined
    }
  }

  private async answer(
    address: Address,
    request: IncomingMessage,
    response: ServerResponse,
    foretold?: string,
  ): Promise<Envelope | FileAnswer> {
    const method = foretold ?? methodOf(request.method)
    const { means } = this.options
    const match = this.router.find(method, address.segments)
    if (!match) {
      this.options.log.add({ kind: 'unknown-path', text: `${method} ${address.path}` })
      throw refusal(400, MESSAGE_KEYS.notImplemented)
    }
    const { route, params } = match
    if (route.onlyNavigation && !isNavigation(request.headers)) throw refusal(403, MESSAGE_KEYS.accessDenied)
    const asked = { request, response, method, address, route, params }
    const { session, now } = this.admit(asked)
    const studentId = session?.user.type === 'STUDENT' ? session.user.id : undefined
    const [member] = session ? [] : findDeviceMembers({ db: means.db, now, headers: request.headers })
    const learner = foretold === undefined ? (studentId ?? member?.userToken) : undefined
    const inTurn = <Result>(line: string, atOnce: number, work: () => Promise<Result>) =>
      learner ? this.takeTurn({ line, atOnce, learner, device: session?.id }, work) : work()
    const isSending = methodOf(request.method) !== 'GET'
    // Pictures of pages may take minutes, also for a page that was left, and nothing else waits for them.
    const kind = request.headers.accept?.startsWith('image/') ? 'pictures' : 'reading'
    const line = !isSending ? kind : route.upload ? 'files' : 'sending'
    const work = async () => {
      // Who has gone while waiting has taken along what was to come.
      if (request.socket.destroyed) throw refusal(400, 'error.invalid.request')
      if (!isSending) return toEnvelope(await route.answer(this.call(asked, { text: '', db: means.db })))
      const load = await this.receive(asked, session?.user)
      try {
        const key = readHeader(request, REQUEST_HEADERS.key)
        let call: Call | undefined
        const answer = () => {
          call = this.call(asked, load)
          const work = route.answer(call)
          return work instanceof Promise ? work.then((last) => this.guardLastStep(asked, last)) : work
        }
        const write = <Result>(work: () => Promise<Result>) => inTurn('writing', AT_ONCE, work)
        // Who may only read does nothing that could count twice.
        const answered =
          !key || load.db !== means.db
            ? await write(async () => toEnvelope(await answer()))
            : await this.options.kept.answerOnce({
                // Of strangers nothing is known but what they send.
                request: [
                  ...[key, session?.user.id ?? readDevice(request.headers) ?? load.text],
                  ...[method, request.url ?? ''],
                ],
                now,
                answer,
                inTurn: write,
                hearSize: (bytes) => studentId && allowancesOf(means.db).work.count(studentId, bytes, now),
                response,
              })
        const { show } = route
        // What an earlier version has kept isn't only an id.
        if (!show || answered instanceof FileAnswer || typeof answered.data !== 'string') return answered
        const id = answered.data
        await letOthersPass()
        return await write(async () => toEnvelope(await show(call ?? this.call(asked, load), id)))
      } finally {
        if (load.upload) await means.files.discard(load.upload.file)
      }
    }
    const person = session?.user.id ?? member?.userToken
    return readerLanguage.run(languageOf(request.headers), () =>
      workingFor.run(person, () => inTurn(line, isSending ? IN_HAND : AT_ONCE, work)),
    )
  }

  private async receive({ request, route }: Asked, user: User | undefined): Promise<Load> {
    const { db, files } = this.options.means
    const isMember = findDeviceMembers({ db, now: this.options.now(), headers: request.headers }).length > 0
    request.setTimeout(LONGEST_SILENCE)
    const upload = route.upload && (await readUpload(request, files, route.upload))
    const own = (user?.type === 'STUDENT' && route.studentLimit) || route.limit
    const text = upload
      ? ''
      : await readBody(request, own ?? BODY_LIMIT[isMember ? 'member' : user ? 'known' : 'public'])
    request.setTimeout(0)
    // What strangers may send too is not for a student to use up: signing out, or answering a test.
    const isCounted = user && !upload && route.access !== 'public'
    return { text, upload, db: isCounted ? storeFor({ db, user, now: this.options.now() }, text.length) : db }
  }

  /**
   * What the row gets. Looks once more who asks: whoever has waited or sent for long may have been signed out since, and a
   * test be over.
   */
  private call(asked: Asked, { text, upload, db }: Load): Call {
    const { request, response, address, route, params } = asked
    const { means, findSender } = this.options
    const { now, session } = this.admit(asked)
    const { address: from, secure } = findSender(request)
    // Not sooner: a film whose answer was lost arrives again, and counts once.
    if (session && upload) spendOnFiles({ db, user: session.user, now }, upload.file.size)
    return {
      ...means,
      db,
      now,
      params,
      tries: this.tries,
      user: session?.user ?? null,
      session: session ?? null,
      text,
      body: route.body ? readFields(route.body, upload?.fields ?? parseBody(text)) : {},
      query: route.query ? readFields(route.query, Object.fromEntries(address.search)) : {},
      file: upload?.file,
      headers: request.headers,
      address: from,
      origin: `${secure ? 'https' : 'http'}://${request.headers.host}`,
      setCookie: (name, value, options) =>
        response.appendHeader('Set-Cookie', writeCookie(name, value, { secure, ...options })),
    }
  }

  /** Long work comes before it, in which its sender may have been signed out, too. */
  private guardLastStep(asked: Asked, last: unknown): unknown {
    if (typeof last !== 'function') return last
    return () => {
      this.admit(asked)
      return last()
    }
  }

  /** Who asks, if they may. */
  private admit({ request, response, route }: Asked): { now: number; session: Session | undefined } {
    const { means, findSender } = this.options
    const now = this.options.now()
    // Some programs send a cookie that was ended as an empty one.
    const token = readCookies(request.headers.cookie).get(SESSION_COOKIE) || undefined
    const resumed = token ? resumeSession(means.db, token, now, means.settings.sessionIdle) : undefined
    // Somebody else may have signed in since the page was opened, and what is done on it isn't theirs.
    const pageUser = readHeader(request, REQUEST_HEADERS.user)
    const session = pageUser && resumed?.user.id !== pageUser ? undefined : resumed
    if (token && !resumed && route.forgetsEndedSession) {
      const { secure } = findSender(request)
      response.appendHeader('Set-Cookie', writeCookie(SESSION_COOKIE, '', { maxAge: 0, secure }))
    }
    checkAccess(route.access, session?.user, token !== undefined)
    return { now, session }
  }

  /** Devices of one learner take turns too: a script on one doesn't keep the others waiting. */
  private takeTurn<Result>({ line, atOnce, learner, device }: Place, work: () => Promise<Result>): Promise<Result> {
    const name = `${line} ${learner}`
    const turns = this.turns.get(name) ?? new Turns(atOnce)
    this.turns.set(name, turns)
    const taken = turns.take(async () => {
      let result!: Promise<Result>
      // What is done at once may itself take long.
      await this.shares.take(learner, () => {
        result = work()
      })
      return result
    }, device)
    // Guests come under a new name each time.
    return taken.finally(() => turns.isIdle && this.turns.delete(name))
  }

  private turnDown(request: IncomingMessage, response: ServerResponse, error: unknown): void {
    if (error instanceof Refusal) {
      const { status, body } = toReply(error)
      sendJson(response, status, body)
      return
    }
    if (request.socket.destroyed && isBrokenOff(error)) return
    const address = (request.url ?? '').split('?')[0]
    const cause = error instanceof Error ? (error.stack ?? error.message) : String(error)
    this.options.log.add({ kind: 'fault', text: `${request.method} ${address}: ${cause}` })
    if (response.headersSent) response.destroy()
    else sendJson(response, 500, envelope(null, { errorMsgKeys: ['error.internal'] }))
  }
}

function toReply({ status, keys, fields, data }: Refusal) {
  return { status, body: envelope(data, { errorMsgKeys: keys, fieldLevelErrorMsgKeys: fields }) }
}

function methodOf(method = 'GET'): string {
  return method === 'HEAD' ? 'GET' : method
}

function readHeader(request: IncomingMessage, name: string): string | undefined {
  const value = request.headers[name.toLowerCase()]
  return typeof value === 'string' ? value : undefined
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

/** Sends a body as JSON, also for "nothing": clients reject an answer without a body. */
function sendJson(response: ServerResponse, status: number, answer: unknown): void {
  const text = JSON.stringify(answer)
  // As text it leaves in one packet with the headers, but a long one would be read through twice.
  const body = text.length > LONG ? Buffer.from(text) : text
  response.writeHead(status, { ...JSON_HEADERS, 'Content-Length': Buffer.byteLength(body) })
  response.end(body)
}

/** Browsers say what they ask for, but over plain HTTP only by what they accept. */
function isNavigation({ accept = '', ...headers }: IncomingHttpHeaders): boolean {
  const wanted = headers['sec-fetch-dest']
  return wanted === undefined ? accept.includes('text/html') : wanted === 'document'
}

function checkAccess(access: Access, user: User | undefined, hadSession: boolean): void {
  if (access === 'public') return
  if (!user) throw refusal(401, hadSession ? MESSAGE_KEYS.sessionInvalid : MESSAGE_KEYS.notLoggedIn)
  if (access === 'session') return
  if (!user.termsAccepted) throw refusal(403, MESSAGE_KEYS.termsNotAccepted)
  const allowed =
    access === 'signed-in' ||
    (access === 'staff' && user.type === 'STAFF') ||
    (access === 'student' && user.type === 'STUDENT') ||
    user.permissions.some((code) => [access].flat().includes(code))
  if (!allowed) throw refusal(403, MESSAGE_KEYS.accessDenied)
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
