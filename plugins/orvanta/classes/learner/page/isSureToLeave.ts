import { lang } from '#foundation/locale/lang.ts'
import { ask, noOrYes, type OpenQuestion } from '#ui-kit/modals/ask.tsx'

let asked: OpenQuestion | undefined

/** A guest would have to join again. The question goes once what is running has ended, which `holds` tells. */
export async function isSureToLeave(running: 'class' | 'assessment', holds?: () => boolean): Promise<boolean> {
  const { exitTitle, stay, leave } = lang.assessmentPresenter
  const { leaveTitle, leaving } = lang.learner.session
  const question =
    running === 'class'
      ? { title: leaveTitle, body: leaving }
      : { title: exitTitle, body: lang.assessmentPlayer.leaving }
  asked = ask({ ...question, answers: noOrYes(stay, leave), defaultAnswer: 'no', holds })
  return (await asked.answer) === 'yes'
}

/** The learner stays. */
export const dropQuestion = (): void => asked?.close()
