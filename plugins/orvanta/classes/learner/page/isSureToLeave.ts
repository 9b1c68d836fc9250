import { lang } from '#foundation/locale/lang.ts'
import { ask, type OpenQuestion } from '#ui-kit/modals/ask.tsx'
import { toQuestion } from '#ui-kit/modals/isSure.ts'

let asked: OpenQuestion | undefined

/** A guest would have to join again. The question goes once what is running has ended, which `holds` tells. */
export async function isSureToLeave(running: 'class' | 'assessment', holds?: () => boolean): Promise<boolean> {
  const { exitTitle, stay, leave: act } = lang.assessmentPresenter
  const { leaveTitle, leaving } = lang.learner.session
  const question =
    running === 'class'
      ? { title: leaveTitle, body: leaving }
      : { title: exitTitle, body: lang.assessmentPlayer.leaving }
  asked = ask(toQuestion({ ...question, act, stay, holds }))
  return (await asked.answer) === 'yes'
}

/** The learner stays. */
export const dropQuestion = (): void => asked?.close()
