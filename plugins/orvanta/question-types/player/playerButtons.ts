import type { AssessmentPlayerStore } from './AssessmentPlayerStore.ts'

/** Which buttons a student has now; the class page's toolbar and the player's footer show the same. */
export function playerButtons(store: AssessmentPlayerStore) {
  const { evaluation, showSummary, timeIsUp, hasFinished, assessmentDetails } = store
  const { allowNavigateQuestionSet, leveled, questionCount } = assessmentDetails
  const mayNavigate = Boolean(allowNavigateQuestionSet) && !timeIsUp && !hasFinished
  const isAsking = !showSummary && !timeIsUp
  return {
    showNavigate: mayNavigate,
    showFlag: mayNavigate && isAsking,
    // Where a level's question has come again, it would only lead around the open ones.
    showSkip: isAsking && evaluation.showSkip && !store.isReturned,
    showSubmit: isAsking && evaluation.showSubmit,
    showNext: isAsking && evaluation.showNext,
    // Nothing follows, and the teacher waits until that button is pressed. A level's question may come again.
    nextFinishes: !allowNavigateQuestionSet && !leveled && store.currentQuestion.questionNumber === questionCount,
    showFinish: !isAsking,
  }
}
