import { hashSecret } from './secrets.ts'
import type { Session } from './sessions.ts'

/** Proves a session to the event bus, whose connections bring no cookie. Others see only the part before the colon. */
export function collaborationToken({ id, token }: Pick<Session, 'id' | 'token'>): string {
  return `${id}:${hashSecret(`collaboration ${hashSecret(token)}`)}`
}
