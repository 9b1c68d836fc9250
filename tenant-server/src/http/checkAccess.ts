/*
 * Goes from the loosest access to the strictest, and the first check that fails decides the status
 * and message key.
 */
import { MESSAGE_KEYS } from '../../contract/paths.ts'
import type { User } from '../auth/users.ts'
import { refusal } from './refusal.ts'
import type { Access } from './resource.ts'

/** Refuses whom a row doesn't let in. */
export function checkAccess(access: Access, user: User | undefined, hadSession: boolean): void {
  if (access === 'public') return
  if (!user) throw refusal(401, hadSession ? MESSAGE_KEYS.sessionInvalid : MESSAGE_KEYS.notLoggedIn)
  // Must stand before the next check: such rows also serve users who haven't accepted the terms.
  if (access === 'session') return
  if (!user.termsAccepted) throw refusal(403, MESSAGE_KEYS.termsNotAccepted)
  // `access` may be one code or a list, of which one is enough.
  const allowed =
    access === 'signed-in' ||
    (access === 'staff' && user.type === 'STAFF') ||
    (access === 'student' && user.type === 'STUDENT') ||
    user.permissions.some((code) => [access].flat().includes(code))
  if (!allowed) throw refusal(403, MESSAGE_KEYS.accessDenied)
}
