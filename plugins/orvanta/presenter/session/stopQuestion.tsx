import { lang } from '#foundation/locale/lang.ts'
import type { Question } from '#ui-kit/modals/ask.tsx'
import type { SessionRecord } from './sessionRecords.ts'

/** For an assessment at which students are still at work: stopping it can't be taken back. */
export function stopQuestion({ assessmentName, sectionName }: SessionRecord = {}): Question {
  const { stopTitle: title, stopMessage, keepRunning, stop } = lang.assessmentPresenter
  const names = [assessmentName, sectionName].filter(Boolean).join(' · ')
  const body = (
    <>
      {names && (
        <p>
          <b>{names}</b>
        </p>
      )}
      <p>{stopMessage}</p>
    </>
  )
  const answers = [
    { id: 'no', text: keepRunning },
    { id: 'yes', text: stop, buttonType: 1 as const, wrapperCls: 'caution' },
  ]
  return { title, body, answers, defaultAnswer: 'no' }
}
