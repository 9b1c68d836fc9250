import { labelledText } from '#foundation/locale/labelled.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showError, showNotice } from '#foundation/notices/showNotice.ts'
import { explain } from '#foundation/notices/showRefusal.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'

export function showSuccess(text: string): void {
  showNotice({ type: 'success', text })
}

/** Names those of a selection that are no longer among the stored ones, as somebody has deleted them meanwhile. */
export function tellGone(items: readonly { id: string; name?: string }[], stored: readonly { id?: string }[]): void {
  const gone = items.filter(({ id }) => !stored.some((entry) => entry.id === id))
  const names = gone.map(({ name }) => name).join(', ')
  if (gone.length > 0) showError(labelledText(names, lang.drive.list.deniedDescription))
}

/** A name as it stands in a sentence. */
export const inQuotes = (name: string): string => stringFormat(lang.drive.nameInQuotes, name)

/** A name as it stands in a question. */
export const inBold = (name: string): string => `<strong>${escapeHtml(name)}</strong>`

/** Why no folder has got this name. */
export function explainNoFolder(failure: unknown, name: string, fallback: string): string {
  const isTaken = hasError(failure, MESSAGE_KEYS.folderExists)
  return isTaken ? stringFormat(lang.drive.errors.duplicateFolderName, inQuotes(name)) : explain(failure, fallback)
}
