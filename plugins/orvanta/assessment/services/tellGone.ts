import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import type { Question } from '../model/Question.ts'

/** The school copies what is left of the chosen questions: one may have been deleted since. */
export function tellGone(chosenIds: readonly string[], copies: readonly Question[] = []): void {
  if (copies.length < chosenIds.length) showNotice({ type: 'warning', text: lang.bank.failures.gone, timeout: 8000 })
}
