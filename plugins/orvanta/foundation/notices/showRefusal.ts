import { lang } from '../locale/lang.ts'
import { MessageKeys } from '../locale/MessageKeys.ts'
import { errorKeysOf } from '../rest/post.ts'
import { showError } from './showNotice.ts'

/** The text of a reason that the school gives: the caller's, the common one, or what is a text already. */
export function reasonOf(key: string, textsByKey: Record<string, string> = {}): string | undefined {
  const known: Record<string, string> = { ...lang.security.errorCodes, ...textsByKey }
  const text = known[key] ?? MessageKeys.updateKeyToString(key)
  return /^[\w.]+$/.test(text) ? undefined : text
}

/** Why a request failed, each reason on a line of its own, or else the fallback. */
export function explain(failure: unknown, fallback: string, textsByKey?: Record<string, string>): string {
  const reasons = keysOf(failure).flatMap((key) => reasonOf(key, textsByKey) ?? [])
  return reasons.join('\n') || fallback
}

/** The newer client rejects with the first key alone. */
function keysOf(failure: unknown): string[] {
  return typeof failure === 'string' && /^[\w.]+$/.test(failure) ? [failure] : errorKeysOf(failure)
}

export function showRefusal(failure: unknown, fallback: string, textsByKey?: Record<string, string>): void {
  showError(explain(failure, fallback, textsByKey))
}
