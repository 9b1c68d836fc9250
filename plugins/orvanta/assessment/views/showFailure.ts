/*
 * Logs a failure and shows one notice, with a specific reason where the error carries a known one
 * and the caller's text otherwise.
 */
import { lang } from '#foundation/locale/lang.ts'
import { clearErrors, showError } from '#foundation/notices/showNotice.ts'
import { isGone } from '#foundation/rest/outliveDeletion.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { SETUP_REFUSALS } from '#tenant-server/contract/setup.ts'

/** Tells the teacher that a request has failed, in the place of the last such notice; by default, a save. */
export function showFailure(source: string, reason: unknown, text: string = lang.assessmentBuilder.saveFailed): void {
  ErrorLog.warn(source, reason)
  const has = (...keys: string[]) => keys.some((key) => hasError(reason, key))
  // The first match wins: an error with both `accessDenied` and `noRoom` is told as denied. With
  // no match the chain ends in false, which lets `text` through below.
  const why = has(MESSAGE_KEYS.accessDenied)
    ? lang.assessmentBuilder.reasons.denied
    : isGone(reason)
      ? lang.security.errorCodes[SETUP_REFUSALS.gone]
      : has(MESSAGE_KEYS.changedSince)
        ? lang.lesson.error.changedSince
        : has(MESSAGE_KEYS.noRoom)
          ? lang.security.errorCodes[MESSAGE_KEYS.noRoom]
          : has(MESSAGE_KEYS.notLoggedIn, MESSAGE_KEYS.sessionInvalid) && lang.core.errors.invalidSession
  // Has to come before the new notice, which it would otherwise clear too.
  clearErrors()
  showError(why || text)
}
