import type { AssessmentPlayerStore } from './AssessmentPlayerStore.ts'

/** Which buttons a student has now; the class page's toolbar and the player's footer show the same. */
export function playerButtons(store: AssessmentPlayerStore) {
  const { evaluation, showSummary, timeIsUp, hasFinished } = store
  const mayNavigate = Boolean(store.assessmentDetails.allowNavigateQuestionSet) && !timeIsUp && !hasFinished
  const isAsking = !showSummary && !timeIsUp
  return {
    showNavigate: mayNavigate,
    showFlag: mayNavigate && isAsking,
    // Where a level's question has come again, it would only lead around the open ones.
    showSkip: isAsking && evaluation.showSkip && !store.isReturned,
    showSubmit: isAsking && evaluation.showSubmit,
    showNext: isAsking && evaluation.showNext,
    showFinish: !isAsking,
  }
}
