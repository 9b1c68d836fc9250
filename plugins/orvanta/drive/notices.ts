import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { explain } from '#foundation/notices/showRefusal.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'

/** Tells of a failure: by the school's reason if it gives one, else by the text. */
export function showFailure(text: string, failure?: unknown, timeout = 8000): void {
  showNotice({ type: 'error', text: explain(failure, text), timeout })
}

export function showSuccess(text: string): void {
  showNotice({ type: 'success', text })
}

/** A name as it stands in a sentence. */
export const inQuotes = (name: string): string => stringFormat(lang.drive.nameInQuotes, name)

/** A name as it stands in a question. */
export const inBold = (name: string): string => `<strong>${escapeHtml(name)}</strong>`
