import { getSentence } from '#foundation/locale/getSentence.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { ask } from '#ui-kit/modals/ask.tsx'

/** Who finishes can't go on, so nobody does it by mistake while questions are open. */
export async function isSureToFinish(openCount: number): Promise<boolean> {
  const { finishTitle: title, finishMessage, goOn } = lang.assessmentPlayer
  const answers = [
    { id: 'no', text: goOn },
    { id: 'yes', text: lang.assessmentlearner.buttons.finish, buttonType: 1 as const },
  ]
  const body = stringFormat(getSentence(openCount, finishMessage), openCount)
  return (await ask({ title, body, answers, defaultAnswer: 'no' }).answer) === 'yes'
}
