import type { Store } from '../store/Store.ts'
import { hashSecret } from './secrets.ts'
import type { Session } from './sessions.ts'
import { findUser, type User } from './users.ts'

/** Proves a session to the event bus, whose connections bring no cookie. Others see only the part before the colon. */
export function collaborationToken({ id, token }: Pick<Session, 'id' | 'token'>): string {
  return derivedToken(id, hashSecret(token))
}

/** Whose session a collaboration token proves, unless it has been idle since before `idleSince`. */
export function findCollaborator(
  db: Store,
  token: string,
  idleSince: number,
): { sessionId: string; user: User; browser: string | null } | undefined {
  const sessionId = token.slice(0, token.lastIndexOf(':'))
  const session = db.one<{ hash: string; userId: string; browser: string | null }>(
    'SELECT token AS hash, account_id AS userId, browser FROM session WHERE id = ? AND used_at >= ?',
    sessionId,
    idleSince,
  )
  const user = session && token === derivedToken(sessionId, session.hash) ? findUser(db, session.userId) : undefined
  return user && { sessionId, user, browser: session!.browser }
}

function derivedToken(sessionId: string, hash: string): string {
  return `${sessionId}:${hashSecret(`collaboration ${hash}`)}`
}
