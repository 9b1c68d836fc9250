/** The sender as others may know it: an id, or a record with ids and names. */
export type Sender = string | { id?: string; address?: string; [field: string]: unknown }

/** A message as it goes over the wire. Its `data` is plain, or a list of compressed pieces of its JSON. */
export interface CollabEnvelope {
  type?: string
  version?: string
  from?: Sender
  sourceSystem?: string
  collaborationToken?: string
  data?: unknown
  /** Present only when `data` is plain. */
  uncompressed?: true
  /** Tells the pages of one user apart. */
  signature?: string
  _uid?: string
  uid?: string
  /** What the server adds. */
  ts?: number
  msgId?: string
  isError?: boolean
  errorMsg?: string
  /** In place of a type when somebody comes ("register") or goes ("unregister"). */
  action?: string
  client?: { address: string; token: string; type: string }
  [field: string]: unknown
}

/** The public part of a collaboration token: all before its last colon. */
export function readSessionId(token = ''): string | undefined {
  const end = token.lastIndexOf(':')
  return end < 0 ? undefined : token.slice(0, end)
}
