import type { Means } from '../http/resource.ts'
import type { Store } from '../store/Store.ts'
import { hashSecret, newSecret } from './secrets.ts'
import { findUser, type User } from './users.ts'

export const SESSION_COOKIE = 'orvanta-session'

/** A session's last use is written down at most this often, so that reading costs no write. */
const USE_GRAIN = 30_000
/** A browser that comes back later than this has no pages open from before. */
const LONGEST_ABSENCE = 30 * 86_400_000

export interface Session {
  /** What the cookie carries. */
  token: string
  /** The session's public name among people who work together. */
  id: string
  user: User
  /** What stands for the browser; none for a sign-in of before browsers were noted. */
  browser: string | null
}

/** Opens a session, or the same one anew, and gives the token that its cookie carries. */
export function openSession(
  db: Store,
  { id, user, browser }: { id: string; user: Pick<User, 'id'>; browser: string | null },
  now: number,
  token = newSecret(),
): string {
  const sql = 'INSERT OR REPLACE INTO session (token, id, account_id, browser, used_at) VALUES (?, ?, ?, ?, ?)'
  db.run(sql, hashSecret(token), id, user.id, browser, now)
  return token
}

/** The session of a token, unless it has ended. Asking keeps it alive. */
export function resumeSession(
  { db, bus, settings }: Pick<Means, 'db' | 'bus' | 'settings'>,
  token: string,
  now: number,
): Session | undefined {
  const hash = hashSecret(token)
  const row = db.one<{ id: string; userId: string; browser: string | null; usedAt: number }>(
    'SELECT id, account_id AS userId, browser, used_at AS usedAt FROM session WHERE token = ?',
    hash,
  )
  if (!row) return undefined
  if (now - row.usedAt > settings.sessionIdle) {
    endSession({ db, bus }, row.id)
    db.run('DELETE FROM session WHERE used_at < ?', now - LONGEST_ABSENCE)
    return undefined
  }
  if (now - row.usedAt > USE_GRAIN) db.note('UPDATE session SET used_at = ? WHERE token = ?', now, hash)
  const user = findUser(db, row.userId)
  return user?.isActive ? { token, id: row.id, user, browser: row.browser } : undefined
}

/** Keeps a session alive whose user works over the event bus, unless it has ended already. */
export function renewSession(db: Store, id: string, now: number, idle: number): void {
  db.note(
    'UPDATE session SET used_at = ? WHERE id = ? AND used_at BETWEEN ? AND ?',
    now,
    id,
    now - idle,
    now - USE_GRAIN,
  )
}

/** Whether whoever came by a session may still go on. */
export function isSessionOpen(db: Store, id: string, idleSince: number): boolean {
  return db.one('SELECT 1 FROM session WHERE id = ? AND used_at >= ?', id, idleSince) !== undefined
}

/** Ends a session with all pages that were opened by it: none of them hears or says anything more. */
export function endSession({ db, bus }: Pick<Means, 'db' | 'bus'>, id: string): void {
  db.run('DELETE FROM session WHERE id = ?', id)
  bus.cut((who) => who.sessionId === id)
}
