import type { ComponentType } from 'react'
import { lazyPart } from '#foundation/routing/lazyPart.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import type { PollCardResultsProps } from './polls/results/PollCardResults.tsx'
import type { PresenterSessionManager } from './session/manager/PresenterSessionManager.ts'
import type { PollRequest } from './session/manager/startActivity.ts'

/** What the presenting screens show of polls, each in a piece of code of its own. */
export interface PollViews {
  /** The chooser of the connection panel and of the tool bar. */
  QuickPollPanel: ComponentType<{
    wrapperCls?: string
    firstCount?: number
    onStartPoll: (request: PollRequest) => unknown
  }>
  ResultsViewerPanel: ComponentType<{
    wrapperCls?: string
    activeCards?: Card[]
    presenterSessionManager: PresenterSessionManager
    onClose: () => void
  }>
  /** On a phone, in the place of a poll card. */
  PollCardResults: ComponentType<PollCardResultsProps>
  /** What that panel shows of a delivered assessment. It follows the session through the manager's `listen`. */
  AssessmentResults: ComponentType<{ presenterSessionManager: PresenterSessionManager; mode?: string }>
}

/** For a page that will offer polls: the chooser then opens at once. */
export const fetchQuickPollPanel = () => import('./polls/choose/LessonQuickPollPanel.tsx')

export const pollViews: PollViews = {
  ResultsViewerPanel: lazyPart(() => import('./polls/results/ResultsViewerPanel.tsx')),
  PollCardResults: lazyPart(() => import('./polls/results/PollCardResults.tsx')),
  AssessmentResults: lazyPart(() => import('#question-types/results/LiveResults.tsx')),
  QuickPollPanel: lazyPart(fetchQuickPollPanel),
}
