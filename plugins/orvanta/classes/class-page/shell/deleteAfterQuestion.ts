/*
 * Runs a deletion in a fixed order: ask, remove, report. The caller supplies the texts and the
 * removal itself, and learns from the boolean whether to update its view.
 */
import { confirm } from '#drive/details/questions.tsx'
import { inBold } from '#drive/notices.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'

interface Deletion {
  title: string
  /** Takes the name. */
  msg: string
  name?: string
  yesText: string
  noText?: string
  errorText: string
}

/** Deletes after a question, and tells whether it has. A failure is shown. */
export async function deleteAfterQuestion(texts: Deletion, remove: () => Promise<unknown>): Promise<boolean> {
  const { title, msg, name = '', yesText, noText = lang.elementModal.cancelLabel, errorText } = texts
  // A refusal ends here, before remove is called, and gives false without a notice.
  if (!(await confirm({ title, msg: stringFormat(msg, inBold(name)), yesText, noText, isFinal: true }))) return false
  try {
    await remove()
    return true
  } catch (failure) {
    // A rejected removal is shown and also gives false, so callers need no catch of their own for
    // it.
    showRefusal(failure, errorText)
    return false
  }
}
