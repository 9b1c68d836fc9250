import { lang } from '#foundation/locale/lang.ts'
import { ask } from '#ui-kit/modals/ask.tsx'

/** A guest would have to join again. */
export async function isSureToLeave(running: 'class' | 'assessment'): Promise<boolean> {
  const { exitTitle, stay, leave } = lang.assessmentPresenter
  const { leaveTitle, leaving } = lang.learner.session
  const question =
    running === 'class'
      ? { title: leaveTitle, body: leaving }
      : { title: exitTitle, body: lang.assessmentPlayer.leaving }
  const answers = [
    { id: 'no', text: stay },
    { id: 'yes', text: leave, buttonType: 1 as const },
  ]
  return (await ask({ ...question, answers, defaultAnswer: 'no' }).answer) === 'yes'
}
