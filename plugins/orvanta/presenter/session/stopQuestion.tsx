import { lang } from '#foundation/locale/lang.ts'
import type { Question } from '#ui-kit/modals/ask.tsx'
import { toQuestion } from '#ui-kit/modals/isSure.ts'
import type { SessionRecord } from './sessionRecords.ts'

/** It may run for another page, and then nothing else on this one says what stops. */
export const nameActivity = ({ assessmentName, sectionName }: SessionRecord) =>
  [assessmentName, sectionName].filter(Boolean).join(' · ')

/** For an assessment at which students are still at work: stopping it can't be taken back. */
export function stopQuestion({ assessmentName, sectionName }: SessionRecord = {}): Question {
  const { stopTitle: title, stopMessage, keepRunning: stay, stop: act } = lang.assessmentPresenter
  const names = nameActivity({ assessmentName, sectionName })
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
  return toQuestion({ title, body, act, stay, isFinal: true })
}
