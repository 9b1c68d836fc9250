import { getSentence } from '#foundation/locale/getSentence.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { ask, noOrYes } from '#ui-kit/modals/ask.tsx'

/**
 * Who finishes can't go on, so nobody does it by mistake while questions are open. The question goes once there are none,
 * as when time runs out.
 */
export async function isSureToFinish(countOpen: () => number): Promise<boolean> {
  const openCount = countOpen()
  if (openCount === 0) return true
  const { finishTitle: title, finishMessage, goOn } = lang.assessmentPlayer
  const answers = noOrYes(goOn, lang.assessmentlearner.buttons.finish)
  const body = stringFormat(getSentence(openCount, finishMessage), openCount)
  const question = ask({ title, body, answers, defaultAnswer: 'no', holds: () => countOpen() > 0 })
  return (await question.answer) === 'yes'
}
