import { lazyPart } from '#foundation/routing/lazyPart.ts'

/** For a page that will offer polls: the chooser then opens at once. */
export const fetchQuickPollPanel = () => import('./polls/choose/LessonQuickPollPanel.tsx')

/** What the presenting screens show of polls, each in a piece of code of its own. */
export const pollViews = {
  /** The chooser of the connection panel and of the tool bar. */
  QuickPollPanel: lazyPart(fetchQuickPollPanel),
  ResultsViewerPanel: lazyPart(() => import('./polls/results/ResultsViewerPanel.tsx')),
  /** On a phone, in the place of a poll card. */
  PollCardResults: lazyPart(() => import('./polls/results/PollCardResults.tsx')),
  /** What the viewer shows of a delivered assessment. It follows the session through the manager's `listen`. */
  AssessmentResults: lazyPart(() => import('#question-types/results/LiveResults.tsx')),
}
