import { getSentence } from '#foundation/locale/getSentence.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { isSure } from '#ui-kit/modals/isSure.ts'

/**
 * Who finishes can't go on, so nobody does it by mistake while questions are open. The question goes once there are none,
 * as when time runs out.
 */
export async function isSureToFinish(countOpen: () => number): Promise<boolean> {
  const openCount = countOpen()
  if (openCount === 0) return true
  const { finishTitle: title, finishMessage, goOn: stay } = lang.assessmentPlayer
  const { finish: act } = lang.assessmentlearner.buttons
  const body = stringFormat(getSentence(openCount, finishMessage), openCount)
  return isSure({ title, body, act, stay, holds: () => countOpen() > 0 })
}
