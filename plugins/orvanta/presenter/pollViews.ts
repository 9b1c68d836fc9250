import { type ComponentType, lazy } from 'react'
import type { Card } from '#lesson/model/Lesson.ts'
import type { PresenterSessionManager } from './session/manager/PresenterSessionManager.ts'
import type { PollRequest } from './session/manager/startActivity.ts'

interface PollConfigProps {
  onBackClick: () => void
  onStartPollClick: (option: number | string) => unknown
}

/** What the presenting screens show of polls, each in a piece of code of its own. They go without what is missing. */
export interface PollViews {
  /** The open-class modal's chooser and its two second steps, and the start of a poll without a lesson. */
  quickPoll?: {
    Options: ComponentType<{ onPollOptionClick: (kind: string) => unknown }>
    MultipleChoiceConfig: ComponentType<PollConfigProps>
    LikertConfig: ComponentType<PollConfigProps>
    start(request: PollRequest): Promise<unknown>
  }
  /** The chooser of the connection panel and of the tool bar. */
  QuickPollPanel?: ComponentType<{
    wrapperCls?: string
    firstCount?: number
    onStartPoll: (request: PollRequest) => unknown
  }>
  ResultsViewerPanel?: ComponentType<{
    wrapperCls?: string
    activeCards?: Card[]
    presenterSessionManager: PresenterSessionManager
    onClose: () => void
  }>
  /** What that panel shows of a delivered assessment. It follows the session through the manager's `listen`. */
  AssessmentResults?: ComponentType<{ presenterSessionManager: PresenterSessionManager; mode?: string }>
}

const loadPanels = () => import('./polls/choose/openClassPanels.tsx')

export const pollViews: PollViews = {
  quickPoll: {
    Options: lazy(async () => ({ default: (await loadPanels()).OVOCMQuickPollOptionsPanel })),
    MultipleChoiceConfig: lazy(async () => ({ default: (await loadPanels()).OVOCMMultipleChoiceConfigPanel })),
    LikertConfig: lazy(async () => ({ default: (await loadPanels()).OVOCMLikertConfigPanel })),
    start: async (request) => (await import('./polls/service/startQuickPoll.ts')).startQuickPoll(request),
  },
  ResultsViewerPanel: lazy(() => import('./polls/results/ResultsViewerPanel.tsx')),
  QuickPollPanel: lazy(() => import('./polls/choose/LessonQuickPollPanel.tsx')),
}
