import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { errorKeysOf } from '#foundation/rest/post.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'

/** Tells of a failure: by its own reason where the user can act on it, else by the text. */
export function showFailure(text: string, failure?: unknown, timeout = 8000): void {
  const { move } = lang.drive.details
  const reasons: Record<string, string> = {
    'error.drive.item.move.into.itself': move.intoItself,
    'error.drive.item.bought.shared': move.bought,
  }
  showNotice({ type: 'error', text: reasons[errorKeysOf(failure)[0] ?? ''] ?? text, timeout })
}

export function showSuccess(text: string): void {
  showNotice({ type: 'success', text })
}

/** A name as it stands in a sentence. */
export const inQuotes = (name: string): string => stringFormat(lang.drive.nameInQuotes, name)

/** A name as it stands in a question. */
export const inBold = (name: string): string => `<strong class="bold">${escapeHtml(name)}</strong>`
