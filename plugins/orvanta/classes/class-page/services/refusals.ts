import { errorKeysOf } from '#drive/services/driveRequest.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'

/** Why a request failed: by the caller's text for its key, by the school's own words, or else by the fallback. */
export function explain(failure: unknown, fallback: string, textsByKey: Record<string, string> = {}): string {
  const [reason] = errorKeysOf(failure)
  if (!reason) return fallback
  const known: Record<string, string> = { ...lang.security.errorCodes, ...textsByKey }
  const isStillAKey = /^[\w.]+$/.test(reason)
  return isStillAKey ? (known[reason] ?? fallback) : reason
}

export function showRefusal(failure: unknown, fallback: string, textsByKey?: Record<string, string>): void {
  showError(explain(failure, fallback, textsByKey))
}
