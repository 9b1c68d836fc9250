/*
 * Works out from a question, its graded response and the settings which buttons appear, what the
 * student is told and whether the player moves on by itself. It keeps no state. Without a response
 * only submitting and skipping are in question; with one, the verdict, retries and key are settled
 * first, and moving on follows from them.
 */
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import type { DeliveredQuestion, DeliverySettings, Verdict } from '#tenant-server/contract/assessmentEngine.ts'
import { typeNameOf } from '../rules/answerFormOf.ts'

const { PREVIEW, INTERACTIVE } = CONSTANTS.LEARNER.ASSESSMENT_MODE
/**
 * Typed as `unknown[]` so that `includes` also accepts an undefined type.
 */
const UNJUDGED_TYPES: unknown[] = ['LONG_TEXT', 'LIKERT_SCALE', 'CREATIVE_RESPONSE']

export interface Evaluation {
  /** What the student is told. */
  verdict?: Exclude<Verdict, 'ANSWERED'>
  /** After sending, the next question follows by itself. */
  movesOn: boolean
  showsKey: boolean
  showSubmit: boolean
  showSkip: boolean
  showNext: boolean
  showRetryCount: boolean
}

/** What the settings make of a question and its graded response. */
export function evaluateResponse(
  question: Pick<Partial<DeliveredQuestion>, 'activityType' | 'feedBack'>,
  settings: Partial<DeliverySettings>,
  mode: string = INTERACTIVE,
): Evaluation {
  const { feedBack } = question
  const { showFeedback, showIncorrectFeedback, allowResubmitResponse = false, allowSkipQuestion = false } = settings
  const type = typeNameOf(question)
  if (!feedBack) {
    // A type that isn't known can't be answered, so skipping is allowed whatever the settings say.
    const isSupported = type !== undefined
    const hidden = { movesOn: false, showsKey: false, showNext: false, showRetryCount: false }
    return { ...hidden, showSubmit: isSupported, showSkip: allowSkipQuestion || !isSupported }
  }

  const status = feedBack.activityResponseStatus
  const isJudged = status !== 'ANSWERED'
  // Right and wrong answers have separate settings; partly correct follows the one for wrong.
  const isTold = isJudged && Boolean(status === 'CORRECT' ? showFeedback : showIncorrectFeedback)
  const hasRetries = allowResubmitResponse && feedBack.numberOfRetriesRemaining > 0
  const isPraised = Boolean(showIncorrectFeedback) && status === 'CORRECT'
  const canRetry = hasRetries && !isPraised
  // The key waits until no retry remains, as it would give the answer away.
  const showsKey = feedBack.showCorrectAnswer && isJudged && status !== 'CORRECT' && !hasRetries
  const hasResult = (mode === INTERACTIVE && isJudged) || canRetry
  const needsNoLook = !(showFeedback || showIncorrectFeedback) || (hasResult && UNJUDGED_TYPES.includes(type))
  // A key to read stops the automatic step. A wrong choice answer with feedback on and 1 retry
  // left stays too: it is told, and `needsNoLook` is false.
  return {
    verdict: isTold ? status : undefined,
    movesOn: !showsKey && ((isJudged && !isTold) || (mode !== PREVIEW && needsNoLook)),
    showsKey,
    showSubmit: canRetry,
    showSkip: false,
    showNext: true,
    showRetryCount: allowResubmitResponse && !isPraised,
  }
}
