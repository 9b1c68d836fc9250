import type { Readable, Writable } from 'node:stream'
import type { ProtocolMapping } from 'devtools-protocol/types/protocol-mapping'

type Commands = ProtocolMapping.Commands
type Events = ProtocolMapping.Events
type Listener = (params: never) => void

interface Call {
  sessionId: string | undefined
  resolve: (result: never) => void
  reject: (error: Error) => void
}

interface Incoming {
  id?: number
  sessionId?: string
  method?: string
  params?: unknown
  result?: unknown
  error?: { message: string }
}

type Detached = Events['Target.detachedFromTarget'][0]

/** Bytes. The browser ends, with all its windows, at a text that is hardly longer. */
const LONGEST_TEXT = 100_000_000

/** The other end has gone: its page was closed or the browser has ended. */
export class ConnectionEnded extends Error {}

/** The browser's DevTools protocol over a pair of pipes: JSON texts, each ended by a zero byte. */
export class DevTools {
  readonly browser: DevToolsSession
  /** Resolves when the browser has said its last word. */
  readonly closed: Promise<void>
  private readonly output: Writable
  private readonly sessions = new Map<string | undefined, DevToolsSession>()
  private readonly calls = new Map<number, Call>()
  private lastCall = 0
  private isClosed = false

  constructor(output: Writable, input: Readable) {
    this.output = output
    this.browser = this.session()
    readTexts(input, (text) => this.receive(JSON.parse(text)))
    this.closed = new Promise((resolve) => {
      input.on('close', () => {
        this.close()
        resolve()
      })
    })
    // A write after the browser has gone reports here; the calls themselves are refused by `close`.
    output.on('error', () => this.close())
  }

  session(id?: string): DevToolsSession {
    const known = this.sessions.get(id)
    if (known) return known
    const session = new DevToolsSession(
      (method, params) => this.call(id, method, params),
      (child) => this.session(child),
    )
    this.sessions.set(id, session)
    return session
  }

  private call(sessionId: string | undefined, method: string, params: unknown): Promise<never> {
    return new Promise((resolve, reject) => {
      if (this.isClosed || !this.sessions.has(sessionId))
        return reject(new ConnectionEnded(`${method}: the page has gone`))
      const id = ++this.lastCall
      const text = JSON.stringify({ id, method, params, sessionId })
      if (Buffer.byteLength(text) > LONGEST_TEXT) return reject(new Error(`${method}: too long for the browser`))
      this.calls.set(id, { sessionId, resolve, reject })
      this.output.write(`${text}\0`)
    })
  }

  private receive(message: Incoming): void {
    if (message.id === undefined) {
      this.sessions.get(message.sessionId)?.receive(message.method!, message.params)
      if (message.method === 'Target.detachedFromTarget') this.endSession((message.params as Detached).sessionId)
      return
    }
    const call = this.calls.get(message.id)
    this.calls.delete(message.id)
    if (message.error) call?.reject(new Error(message.error.message))
    else call?.resolve(message.result as never)
  }

  private endSession(sessionId: string): void {
    this.sessions.delete(sessionId)
    this.refuse((call) => call.sessionId === sessionId)
  }

  private close(): void {
    this.isClosed = true
    this.refuse(() => true)
  }

  private refuse(concerned: (call: Call) => boolean): void {
    for (const [id, call] of this.calls) {
      if (!concerned(call)) continue
      this.calls.delete(id)
      call.reject(new ConnectionEnded('the page has gone'))
    }
  }
}

/** The protocol of one page, or of the browser as a whole. */
export class DevToolsSession {
  /** The session of a page or frame that has been attached to this one. */
  readonly child: (id: string) => DevToolsSession
  private readonly call: (method: string, params: unknown) => Promise<never>
  private readonly listeners = new Map<string, Listener[]>()

  constructor(call: (method: string, params: unknown) => Promise<never>, child: (id: string) => DevToolsSession) {
    this.call = call
    this.child = child
  }

  send<Method extends keyof Commands>(
    method: Method,
    ...[params]: Commands[Method]['paramsType']
  ): Promise<Commands[Method]['returnType']> {
    return this.call(method, params ?? {})
  }

  /** A command that holds beyond a crash: what the page hasn't heard by then, it hears when it has come back. */
  async insist<Method extends keyof Commands>(
    method: Method,
    ...params: Commands[Method]['paramsType']
  ): Promise<Commands[Method]['returnType']> {
    try {
      return await this.send(method, ...params)
    } catch (error) {
      if ((error as Error).message !== 'Target crashed') throw error
      return this.insist(method, ...params)
    }
  }

  /** A command whose answer nobody needs: that its page has gone meanwhile is no fault. */
  tell<Method extends keyof Commands>(method: Method, ...params: Commands[Method]['paramsType']): void {
    this.insist(method, ...params).catch((error: Error) => {
      if (!(error instanceof ConnectionEnded)) console.error(`DevTools ${method}:`, error.message)
    })
  }

  on<Name extends keyof Events>(name: Name, listener: (params: Events[Name][0]) => void): void {
    this.listeners.set(name, [...(this.listeners.get(name) ?? []), listener])
  }

  receive(method: string, params: unknown): void {
    for (const listener of this.listeners.get(method) ?? []) listener(params as never)
  }
}

function readTexts(input: Readable, onText: (text: string) => void): void {
  let pieces: Buffer[] = []
  input.on('data', (chunk: Buffer) => {
    let rest = chunk
    for (let end = rest.indexOf(0); end >= 0; end = rest.indexOf(0)) {
      const text = Buffer.concat([...pieces, rest.subarray(0, end)]).toString()
      pieces = []
      rest = rest.subarray(end + 1)
      onText(text)
    }
    if (rest.length > 0) pieces.push(rest)
  })
}
