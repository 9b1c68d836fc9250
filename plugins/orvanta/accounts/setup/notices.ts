import { lang } from '#foundation/locale/lang.ts'
import { clearNotices, showNotice } from '#foundation/notices/showNotice.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'

/** In the place of what an earlier try has said. */
export function showDone(text: string, timeout?: number): void {
  clearNotices()
  showNotice({ type: 'success', text, timeout })
}

/** For reads whose list has nowhere to tell of a failure. */
export function tellIfFailed<Answer>(reading: Promise<Answer>): Promise<Answer> {
  return reading.catch((failure: unknown) => {
    showRefusal(failure, lang.config.details.errors.readFailed)
    throw failure
  })
}
