import { lang } from '#foundation/locale/lang.ts'
import type { Question } from '#ui-kit/modals/ask.tsx'

/** For an assessment at which students are still at work: stopping it can't be taken back. */
export function stopQuestion(): Question {
  const { stopTitle: title, stopMessage: body, keepRunning, stop } = lang.assessmentPresenter
  const answers = [
    { id: 'no', text: keepRunning },
    { id: 'yes', text: stop, buttonType: 1 as const, wrapperCls: 'caution' },
  ]
  return { title, body, answers, defaultAnswer: 'no' }
}
