import type { IncomingMessage, ServerResponse } from 'node:http'
import { LARGEST_UPLOAD, MESSAGE_KEYS, REQUEST_HEADERS } from '../../contract/paths.ts'
import { resumeSession, SESSION_COOKIE, type Session } from '../auth/sessions.ts'
import type { Tries } from '../auth/Tries.ts'
import type { Store } from '../store/Store.ts'
import { letOthersPass } from '../work/letOthersPass.ts'
import { workingFor } from '../work/workingFor.ts'
import { checkAccess } from './checkAccess.ts'
import { readCookies, writeCookie } from './cookies.ts'
import { spendOnFiles, storeFor } from './DailyAllowance.ts'
import type { Envelope } from './envelope.ts'
import { FileAnswer } from './FileAnswer.ts'
import { HeldBody } from './HeldBody.ts'
import type { HeldMemory } from './HeldMemory.ts'
import { hasLostUser } from './hasLostUser.ts'
import { type KeptAnswers, toEnvelope } from './KeptAnswers.ts'
import type { LearnerTurns, Line } from './LearnerTurns.ts'
import { parseBody, readBody } from './readBody.ts'
import { readFields } from './readFields.ts'
import { readUpload, type UploadRule } from './readUpload.ts'
import { Refusal, refusal } from './refusal.ts'
import type { Means, Route } from './resource.ts'
import { Sender } from './Sender.ts'
import type { FindSource } from './sourceFinder.ts'

/** A connection that leads nowhere any more would keep its place for an hour, and its sender from sending anew. */
const LONGEST_SILENCE = 60_000
/** Bytes of a body. Whoever sends many longer ones fills the memory. */
const LONG = 64 * 1024

/** What all visits share. */
export interface Common {
  means: Means
  now: () => number
  kept: KeptAnswers
  findSource: FindSource
  tries: Tries
  turns: LearnerTurns
  memory: HeldMemory
}

/** A request with the row that answers it. */
interface Asked {
  request: IncomingMessage
  response: ServerResponse
  route: Route
  params: Record<string, string>
  search: URLSearchParams
}

type Call = Parameters<Route['answer']>[0]

/** What a request has brought. */
interface Load {
  /** Nothing when it was asked without one. */
  body?: HeldBody
  upload?: Awaited<ReturnType<typeof readUpload>>
  /** The school's data, which its sender may change or only read. */
  db: Store
}

/** One request, from its arrival to its answer. The steps stand below in the order in which they are taken. */
export class Visit {
  private readonly common: Common
  private readonly asked: Asked
  private readonly begunAt: number
  private call: Call | undefined

  constructor(common: Common, asked: Asked) {
    this.common = common
    this.asked = asked
    this.begunAt = common.now()
  }

  async run(): Promise<Envelope | FileAnswer> {
    try {
      return await this.takeSteps()
    } catch (error) {
      const isClosed = error instanceof Refusal && error.status === 403 && this.asked.route.mayNeedSignIn
      const { headers } = this.asked.request
      const isLost = isClosed && hasLostUser({ user: this.requireAccess()?.user ?? null, headers })
      throw isLost ? refusal(401, MESSAGE_KEYS.sessionInvalid) : error
    }
  }

  private async takeSteps(): Promise<Envelope | FileAnswer> {
    const { request, response, route } = this.asked
    const { turns } = this.common
    const isAsking = isReading(request)
    const sender = this.admit()
    const line = lineOf(request, route)
    const begin = async () => {
      // Who has gone while waiting has taken along what was to come.
      if (request.socket.destroyed) throw refusal(400, 'error.invalid.request')
      return isAsking ? this.read() : this.take(sender)
    }
    const onEnd = (hear: () => void) => void response.once('close', hear)
    return workingFor.run({ name: sender.name, isStaff: sender.kind === 'staff', onEnd }, () =>
      isAsking ? turns.take(sender, line, route, begin) : turns.takeIn(sender, line, begin),
    )
  }

  /** Answers what needs no body, and at once. */
  async read(): Promise<Envelope | FileAnswer> {
    return toEnvelope(await this.answer({ db: this.common.means.db }))
  }

  private async take(sender: Sender): Promise<Envelope | FileAnswer> {
    const body = new HeldBody(this.asked.request, sender, this.common.memory)
    const forget = this.common.memory.add(body)
    let load: Load | undefined
    try {
      // Before any wait: whoever closes the page right after a change takes along what hasn't been read.
      load = await this.receive(sender, body)
      return await this.show(sender, load, await this.answerOnce(sender, load))
    } finally {
      forget()
      if (load?.upload) await this.common.means.files.discard(load.upload.file)
    }
  }

  private admit(): Sender {
    const session = this.requireAccess()
    const { means, now, memory } = this.common
    const sender = new Sender({ db: means.db, now: now(), headers: this.asked.request.headers }, session)
    memory.watch(this.asked.response, sender.kind)
    return sender
  }

  private async receive(sender: Sender, body: HeldBody): Promise<Load> {
    const { request, route } = this.asked
    const { db, files } = this.common.means
    request.setTimeout(LONGEST_SILENCE)
    const upload = route.upload && (await readUpload(request, files, ruleFor(sender, route.upload), body))
    if (!upload) body.text = await this.readText(sender, body)
    request.setTimeout(0)
    // What strangers may send too is not for a student to use up: signing out, or answering a test.
    if (upload || route.access === 'public') return { body, upload, db }
    return { body, db: storeFor(sender, body.text.length) }
  }

  private readText(sender: Sender, body: HeldBody): Promise<string> {
    const { request, route } = this.asked
    const isLearner = sender.kind === 'student' || sender.kind === 'guest'
    const limit = (isLearner && route.studentLimit) || route.limit
    return readBody(request, limit ?? sender.longestBody, body)
  }

  private async answerOnce(sender: Sender, load: Load): Promise<Envelope | FileAnswer> {
    const { request, response, route } = this.asked
    const { means, kept, turns } = this.common
    const inTurn = <Result>(work: () => Promise<Result>) => turns.take(sender, 'writing', route, work)
    const key = readHeader(request, REQUEST_HEADERS.key)
    // Who may only read does nothing that could count twice.
    if (!key || load.db !== means.db) return inTurn(async () => toEnvelope(await this.answer(load)))
    return kept.answerOnce({
      // Of strangers nothing is known but what they send.
      request: [key, sender.name ?? load.body?.text ?? '', request.method ?? '', request.url ?? ''],
      now: sender.now,
      answer: () => this.answer(load),
      inTurn,
      response,
    })
  }

  private answer(load: Load): unknown {
    load.body?.begin()
    const call = this.makeCall(load)
    this.call = call
    // Not sooner: a film whose answer was lost arrives again, and counts once.
    if (load.upload) spendOnFiles(call, load.upload.file.size)
    const work = this.asked.route.answer(call)
    return work instanceof Promise ? work.then((last) => this.guardLastStep(last)) : work
  }

  /** Long work comes before it, in which its sender may have been signed out. */
  private guardLastStep(last: unknown): unknown {
    if (typeof last !== 'function') return last
    return () => {
      this.requireAccess()
      return last()
    }
  }

  private async show(sender: Sender, load: Load, answered: Envelope | FileAnswer): Promise<Envelope | FileAnswer> {
    const { show } = this.asked.route
    // What an earlier version has kept isn't only an id.
    if (!show || answered instanceof FileAnswer || typeof answered.data !== 'string') return answered
    const id = answered.data
    await letOthersPass()
    return this.common.turns.take(sender, 'writing', this.asked.route, async () =>
      toEnvelope(await show(this.call ?? this.makeCall(load), id)),
    )
  }

  /**
   * What the row gets. Looks once more who asks: whoever has waited or sent for long may have been signed out since, and a
   * test be over.
   */
  private makeCall({ body, upload, db }: Load): Call {
    const text = body?.text ?? ''
    const { request, response, route, params, search } = this.asked
    const { means, findSource, tries } = this.common
    const session = this.requireAccess()
    const { address, secure } = findSource(request)
    const origin = `${secure ? 'https' : 'http'}://${request.headers.host}`
    if (!URL.canParse(origin)) throw refusal(400, 'error.invalid.request')
    return {
      ...means,
      db,
      now: this.common.now(),
      begunAt: this.begunAt,
      params,
      tries,
      user: session?.user ?? null,
      session: session ?? null,
      text,
      body: route.body ? readFields(route.body, upload?.fields ?? parseBody(text)) : {},
      query: route.query ? readFields(route.query, Object.fromEntries(search)) : {},
      file: upload?.file,
      headers: request.headers,
      address,
      origin,
      setCookie: (name, value, options) =>
        response.appendHeader('Set-Cookie', writeCookie(name, value, { secure, ...options })),
    }
  }

  /** Who is signed in, if the row lets them in. */
  private requireAccess(): Session | undefined {
    const { request, route } = this.asked
    const { means, now } = this.common
    // Some programs send a cookie that was ended as an empty one.
    const token = readCookies(request.headers.cookie).get(SESSION_COOKIE) || undefined
    const resumed = token ? resumeSession(means, token, now()) : undefined
    // Somebody else may have signed in since the page was opened, and what is done on it isn't theirs.
    const pageUser = readHeader(request, REQUEST_HEADERS.user)
    const session = pageUser && resumed?.user.id !== pageUser ? undefined : resumed
    checkAccess(route.access, session?.user, token !== undefined)
    return session
  }
}

function ruleFor({ kind }: Sender, rule: UploadRule): UploadRule {
  return kind === 'staff' ? rule : { ...rule, limit: Math.min(rule.limit ?? LARGEST_UPLOAD, LARGEST_UPLOAD) }
}

function isReading({ method }: IncomingMessage): boolean {
  return method === 'GET' || method === 'HEAD'
}

function lineOf(request: IncomingMessage, { upload }: Route): Line {
  const { headers } = request
  if (isReading(request)) return headers.accept?.startsWith('image/') ? 'pictures' : 'reading'
  if (upload) return 'files'
  const size = headers['transfer-encoding'] ? Infinity : Number(headers['content-length'] ?? 0)
  return size > LONG ? 'long' : 'sending'
}

function readHeader(request: IncomingMessage, name: string): string | undefined {
  const value = request.headers[name.toLowerCase()]
  return typeof value === 'string' ? value : undefined
}
