import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { isSure } from '#ui-kit/modals/isSure.ts'

/** A code that was mistyped may be the neighbouring class's, and its list and results would keep the student. */
export function isSureToJoin(className: string): Promise<boolean> {
  const { newTitle, newNote: body, otherCode: stay, join: act } = lang.learner.join
  // The code ends with Enter too, and whoever presses it once more would be back at the code.
  return isSure({ title: stringFormat(newTitle, className), body, act, stay, defaultAnswer: undefined })
}
