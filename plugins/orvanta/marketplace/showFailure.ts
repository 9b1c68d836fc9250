import { errorKeysOf } from '#drive/services/driveRequest.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'

/** Tells of a failure: by the server's own reason where that has a sentence, else by the text. */
export function showFailure(text: string, failure?: unknown): void {
  const reasons: Record<string, string> = lang.security.errorCodes
  const key = errorKeysOf(failure).find((key) => Object.hasOwn(reasons, key))
  showNotice({ type: 'error', text: key ? reasons[key]! : text, timeout: 8000 })
}
