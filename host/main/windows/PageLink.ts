import { randomUUID } from 'node:crypto'
import type { Protocol } from 'devtools-protocol'
import type { FromMain, FromPage, HostPort } from '../../wire.ts'
import { ConnectionEnded, type DevToolsSession } from '../browser/DevTools.ts'
import { isAllowed, pageScript, receiverName } from './pageScript.ts'

/** Letters that go to the page at once. The browser takes no text of a hundred megabytes, and a year's lesson is longer. */
const LONGEST_PIECE = 4_000_000

export interface PageLinkOptions {
  mainFrameId: string
  allowed: string[]
  bridge: string | undefined
  /** What the page finds when it starts. */
  port: () => Pick<HostPort, 'windowId' | 'kind' | 'info' | 'values'>
}

interface Connection {
  contextId: number
  /** The page's end, known to main alone. */
  receiver: string
}

/**
 * The line between main and the documents that a window shows one after the other.
 * Main trusts no word of the page about itself: frame and address are read from the browser for every new document.
 */
export class PageLink {
  private readonly session: DevToolsSession
  private readonly options: PageLinkOptions
  private readonly binding = `host${randomUUID().replaceAll('-', '')}`
  private readonly receive: (message: FromPage) => void
  private readonly contexts = new Map<number, Protocol.Runtime.ExecutionContextDescription>()
  private readonly early = new Map<number, string[]>()
  private connection: Connection | undefined
  private waiting: string[] = []
  private outgoing: string[] = []
  private script: Promise<string> | undefined

  constructor(session: DevToolsSession, options: PageLinkOptions, receive: (message: FromPage) => void) {
    this.session = session
    this.options = options
    this.receive = receive
    session.on('Runtime.executionContextCreated', ({ context }) => this.contexts.set(context.id, context))
    session.on('Runtime.executionContextDestroyed', ({ executionContextId }) => this.forget(executionContextId))
    session.on('Runtime.executionContextsCleared', () => this.disconnect())
    session.on('Runtime.bindingCalled', ({ name, payload, executionContextId }) => {
      if (name === this.binding) this.hear(executionContextId, payload)
    })
    session.tell('Runtime.enable')
    session.tell('Runtime.addBinding', { name: this.binding })
  }

  /** Gives the next document the values as they stand now. */
  async refreshScript(): Promise<void> {
    const last = this.script
    this.script = this.session
      .insist('Page.addScriptToEvaluateOnNewDocument', { source: this.source() })
      .then(({ identifier }) => identifier)
    const [old] = await Promise.all([last, this.script])
    if (old !== undefined) await this.session.send('Page.removeScriptToEvaluateOnNewDocument', { identifier: old })
  }

  /** The page's documents are gone; what is sent from now on waits for the next one. */
  disconnect(): void {
    for (const id of [...this.contexts.keys()]) this.forget(id)
  }

  /** For news that a later document finds in its values anyway, and for events, which a page hears as soon as it listens. */
  tell(message: FromMain): void {
    const isConnecting = this.early.size > 0
    if (this.connection) this.post(JSON.stringify(message))
    else if (isConnecting && message.type === 'event') this.waiting.push(JSON.stringify(message))
  }

  /** For messages: a page that is still on its way gets them when it has come. */
  send(message: FromMain): void {
    if (this.connection) this.post(JSON.stringify(message))
    else this.waiting.push(JSON.stringify(message))
  }

  /** The path of a file that the page holds. */
  async pathOfFile(index: number): Promise<string> {
    const { result } = await this.session.send('Runtime.callFunctionOn', {
      objectId: this.connection?.receiver,
      functionDeclaration: 'function (index) { return this.file(index) }',
      arguments: [{ value: index }],
    })
    const { path } = await this.session.send('DOM.getFileInfo', { objectId: result.objectId! })
    return path
  }

  private source(): string {
    const { allowed, bridge, port } = this.options
    return pageScript({ binding: this.binding, allowed, bridge, port: port() })
  }

  private hear(contextId: number, text: string): void {
    const early = this.early.get(contextId)
    if (this.connection?.contextId === contextId) {
      this.receive(JSON.parse(text))
    } else if (early) {
      early.push(text)
    } else {
      this.early.set(contextId, [])
      this.connect(contextId).catch((error: Error) => {
        // A page that goes on to another one at once takes its context along.
        if (!(error instanceof ConnectionEnded) && !/context/.test(error.message))
          console.error('PageLink -> connect', error)
      })
    }
  }

  private async connect(contextId: number): Promise<void> {
    const context = this.contexts.get(contextId)
    if (!context?.auxData.isDefault || context.auxData.frameId !== this.options.mainFrameId) return
    const [address, receiver] = await Promise.all([
      this.session.send('Runtime.evaluate', { contextId, expression: 'location.href', returnByValue: true }),
      this.session.send('Runtime.evaluate', { contextId, expression: receiverName(this.binding) }),
    ])
    if (!isAllowed(String(address.result.value), this.options.allowed) || !receiver.result.objectId) return
    if (!this.contexts.has(contextId)) return
    this.connection = { contextId, receiver: receiver.result.objectId }
    this.tell({ type: 'refresh', values: this.options.port().values })
    for (const text of this.waiting.splice(0)) this.post(text)
    for (const text of this.early.get(contextId) ?? []) this.receive(JSON.parse(text))
    this.early.delete(contextId)
  }

  private post(text: string): void {
    this.outgoing.push(text)
    if (this.outgoing.length > 1) return
    // What main says in one go travels in one go.
    queueMicrotask(() => {
      const texts = this.outgoing.splice(0)
      if (texts.reduce((sum, { length }) => sum + length, 0) <= LONGEST_PIECE) return this.call('receive', texts)
      for (const text of texts) {
        const pieces = piecesOf(text)
        const last = pieces.pop()
        for (const piece of pieces) this.call('hold', piece)
        this.call('receive', [last])
      }
    })
  }

  private call(method: 'hold' | 'receive', value: unknown): void {
    if (!this.connection) return
    const call = this.session.send('Runtime.callFunctionOn', {
      objectId: this.connection.receiver,
      functionDeclaration: `function (value) { this.${method}(value) }`,
      arguments: [{ value }],
    })
    // The page was just leaving; the next document starts with fresh values.
    call.catch(() => {})
  }

  private forget(contextId: number): void {
    this.contexts.delete(contextId)
    this.early.delete(contextId)
    if (this.connection?.contextId === contextId) this.connection = undefined
  }
}

function piecesOf(text: string): string[] {
  const pieces: string[] = []
  for (let from = 0, end = 0; from < text.length; from = end) {
    end = from + LONGEST_PIECE
    // A letter of two halves stays whole.
    if (/[\ud800-\udbff]/.test(text.charAt(end - 1))) end++
    pieces.push(text.slice(from, end))
  }
  return pieces
}
