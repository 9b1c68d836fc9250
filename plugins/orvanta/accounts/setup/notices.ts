import { errorKeysOf } from '#drive/services/driveRequest.ts'
import { lang } from '#foundation/locale/lang.ts'
import { MessageKeys } from '#foundation/locale/MessageKeys.ts'
import { clearNotices, showError, showNotice } from '#foundation/notices/showNotice.ts'

/** The text of a reason that the school gives, which may be a text already. */
export function reasonOf(key: string, ownTexts: Record<string, string> = {}): string | undefined {
  const known: Record<string, string> = { ...lang.security.errorCodes, ...ownTexts }
  const text = known[key] ?? MessageKeys.updateKeyToString(key)
  return /^[\w.]+$/.test(text) ? undefined : text
}

/** Tells every reason for a refusal on a line of its own, or else the fallback. */
export function showFailure(failure: unknown, fallback: string, ownTexts?: Record<string, string>): void {
  const reasons = errorKeysOf(failure).flatMap((key) => reasonOf(key, ownTexts) ?? [])
  clearNotices()
  showError(reasons.join('<br/>') || fallback)
}

/** In the place of what an earlier try has said. */
export function showDone(text: string, timeout?: number): void {
  clearNotices()
  showNotice({ type: 'success', text, timeout })
}

/** For reads whose list has nowhere to tell of a failure. */
export function tellIfFailed<Answer>(reading: Promise<Answer>): Promise<Answer> {
  return reading.catch((failure: unknown) => {
    showFailure(failure, lang.config.details.errors.readFailed)
    throw failure
  })
}
