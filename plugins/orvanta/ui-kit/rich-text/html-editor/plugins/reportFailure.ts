import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'

/** For a command that needs the network and didn't get its answer. */
export function reportFailure(source: string, error: unknown): void {
  ErrorLog.error(source, error)
  showNotice({ type: 'error', text: lang.elementEditor.html.failed, timeout: 0 })
}
