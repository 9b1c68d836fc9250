import { PROTOCOL } from '../constants/PROTOCOL.ts'
import { generateHouseId } from '../users/houseIds.ts'
import { type CollabEnvelope, readSessionId, type Sender } from './CollabEnvelope.ts'

/** Where the two kinds of messages differ: the name of their id, this page's signature, and who signs by default. */
export interface Signer {
  idField: '_uid' | 'uid'
  signature: string
  sender: () => { token?: string; from?: Sender }
}

/** A message on its way out (a type and an envelope), or one that came in (its body). */
export abstract class BusMessage {
  readonly incoming: boolean
  type: string | undefined
  from: Sender | undefined
  sourceSystem: string | undefined
  ts: number | undefined
  uncompressed: boolean | undefined
  version: string | undefined
  collaborationToken: string | undefined
  /** Whose join or leave the message tells of. */
  sessionId: string | undefined
  protected readonly body: CollabEnvelope
  /** This page's, whoever has sent the message. */
  readonly signature: string
  private readonly id = generateHouseId(false)

  constructor(signer: Signer, ...[first, envelope]: [body: CollabEnvelope] | [type: string, envelope: CollabEnvelope]) {
    this.incoming = envelope === undefined
    this.signature = signer.signature
    this.body = envelope ?? (first as CollabEnvelope)
    if (envelope) this.sign(first as string, signer)
    else this.read()
    this.body[signer.idField] ??= this.id
  }

  getBody(): CollabEnvelope {
    return this.body
  }

  isFromThisClient(): boolean {
    return this.body.signature === this.signature
  }

  getCollaborationToken(): string | undefined {
    return this.collaborationToken
  }

  getSessionId(): string | undefined {
    return this.sessionId ?? readSessionId(this.collaborationToken)
  }

  isError(): boolean {
    return Boolean(this.body.isError)
  }

  getError(): string | undefined {
    return this.body.errorMsg
  }

  getOriginatingMessageId(): string | undefined {
    return this.body._uid
  }

  getUid(): string {
    return this.id
  }

  /** For logs, which must not hold the token's secret half. */
  toString(): string {
    return `[${this.getSessionId() ?? ''}] ${this.type}`
  }

  private sign(type: string, signer: Signer): void {
    const { body } = this
    const { token, from } = signer.sender()
    this.collaborationToken = body.collaborationToken || token
    this.from = withoutSecrets(body.from || from)
    this.sourceSystem = body.sourceSystem
    this.uncompressed = body.uncompressed
    this.version = body.version
    this.type = body.type || type
    body.collaborationToken = this.collaborationToken
    body.from = this.from
    body.signature = this.signature
  }

  private read(): void {
    const { type, action, client } = this.body
    if (type) {
      const { from, sourceSystem, ts, uncompressed, version, collaborationToken, data } = this.body
      Object.assign(this, { type, from, sourceSystem, ts, uncompressed, version, collaborationToken })
      if (type === 'lessonJoin' || type === 'lessonLeave') this.sessionId = Object.keys(data ?? {})[0]
    } else if (action) {
      this.from = client?.address
      this.sourceSystem = PROTOCOL.SOURCE.orvanta
      this.type = action
      this.uncompressed = false
      this.version = PROTOCOL.VERSION.v3
    }
  }
}

/** Everybody on the channel reads the sender, so a user's record goes without what only its owner may know. */
function withoutSecrets(from: Sender | undefined): Sender | undefined {
  if (typeof from !== 'object' || from === null) return from
  const { userHash: _, collaborationToken: __, permissions: ___, ...known } = from
  return known
}
