import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { ask, noOrYes } from '#ui-kit/modals/ask.tsx'

/** A code that was mistyped may be the neighbouring class's, and its list and results would keep the student. */
export async function isSureToJoin(className: string): Promise<boolean> {
  const { newTitle, newNote, otherCode, join } = lang.learner.join
  const answers = noOrYes(otherCode, join)
  return (await ask({ title: stringFormat(newTitle, className), body: newNote, answers }).answer) === 'yes'
}
