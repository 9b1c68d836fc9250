import { lang } from '#foundation/locale/lang.ts'
import { clearNotices, showNotice } from '#foundation/notices/showNotice.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'

/** Tells every reason for a refusal on a line of its own, or else the fallback. */
export function showFailure(failure: unknown, fallback: string, ownTexts?: Record<string, string>): void {
  clearNotices()
  showRefusal(failure, fallback, ownTexts)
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
