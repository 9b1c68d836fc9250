import { useEffect, useRef } from 'react'
import { ask, type OpenQuestion } from '#ui-kit/modals/ask.tsx'
import type { PresenterSessionManager } from '../session/manager/PresenterSessionManager.ts'
import { isAssessment } from '../session/manager/sessionActivity.ts'
import { stopQuestion } from '../session/stopQuestion.tsx'

/** Gives a function that tells whether what runs may be stopped. The question goes with the page, and with what runs. */
export function useStopping(manager: PresenterSessionManager | undefined): () => Promise<boolean> {
  const question = useRef<OpenQuestion>(undefined)
  useEffect(() => () => question.current?.close(), [])
  return async () => {
    const activity = manager?.state.sessionActivity
    if (!activity || !isAssessment(activity) || manager?.countUnresponded() === 0) return true
    question.current?.close()
    question.current = ask({
      ...stopQuestion(manager.state),
      holds: () => manager.state.sessionActivity?.assessmentToken === activity.assessmentToken,
    })
    return (await question.current.answer) === 'yes'
  }
}
