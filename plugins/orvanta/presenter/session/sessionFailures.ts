import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import { decodeLang } from '#foundation/locale/decodeLang.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { SESSION_REFUSALS } from '#tenant-server/contract/sessions.ts'

export const TOO_MANY_SESSIONS = 'too many sessions'

const CONNECTION_FAILURES: unknown[] = ['NotConnected', 'Connection Lost', 'Channel is not ready yet']

/** Why something in a class session has failed, in words for the teacher. */
export function describeSessionFailure(reason: unknown): string {
  const { error } = lang.presenter
  const { invalidSession } = lang.core.errors
  const unreachable = ConnectionManager.isSignedOut ? invalidSession : lang.core.lostConnection.noInternetMsg
  if (isConnectionFailure(reason)) return unreachable
  const known: Record<string, string> = {
    [TOO_MANY_SESSIONS]: error.tooManySessions,
    [SESSION_REFUSALS.tooMany]: error.tooManySessions,
    [SESSION_REFUSALS.notActive]: error.noSession,
    [MESSAGE_KEYS.accessDenied]: error.accessDenied,
    [MESSAGE_KEYS.noRoom]: lang.security.errorCodes[MESSAGE_KEYS.noRoom],
    'error.request.too.large': lang.security.errorCodes['error.request.too.large'],
    'error.too.much.sent': lang.security.errorCodes['error.too.much.sent'],
    [MESSAGE_KEYS.notLoggedIn]: invalidSession,
    [MESSAGE_KEYS.sessionInvalid]: invalidSession,
  }
  const key = typeof reason === 'string' ? reason : ''
  const told = known[key] ?? decodeLang(key, lang)
  if (told) return told
  // Then all kinds of things fail, down to a piece of the page that was never fetched.
  if (ConnectionManager.isLost) return unreachable
  // Some refusals are texts already, and only those end like a sentence.
  return /[.!?。]$/.test(key) ? key : error.general
}

export function showSessionFailure(reason: unknown): void {
  if (reason instanceof Error && !isConnectionFailure(reason)) ErrorLog.error('showSessionFailure', reason)
  showError(describeSessionFailure(reason))
}

/** A request that reaches nobody fails with a type error. */
export function isConnectionFailure(reason: unknown): boolean {
  return (
    CONNECTION_FAILURES.includes(reason) || (reason instanceof TypeError && /fetch|network|load/i.test(reason.message))
  )
}

/** The session has ended, or this page has no place in it any more. */
export function isSessionGone(reason: unknown): boolean {
  return reason === SESSION_REFUSALS.notActive || reason === SESSION_REFUSALS.removed
}
