/*
 * Translates delivery settings between the stored flags and the form. `toDeliveryForm` fills every
 * field, `fromDeliveryForm` turns the form back into a full set of flags, and `chosenDeliveryForm`
 * decides whether stored flags should override the form's own settings at all. The two directions
 * aren't mirror images: navigation and feedback each set more than one flag on the way back.
 */
import type { AssessmentProperties, DeliveryFlags } from './Assessment.ts'

/** The delivery settings under the names of their form. */
export interface DeliveryForm {
  scored?: boolean
  provideSummary?: boolean
  timed?: boolean
  /**
   * Filled even when there is no limit, so that switching the timer on starts from a usable
   * number.
   */
  timedMin?: number
  navigateQuestions?: boolean
  /** Navigating has switched skipping and resubmitting on, and locks them. */
  navigateDisable?: boolean
  showAnswerFeedback?: boolean
  skipQuestions?: boolean
  randomizeQuestions?: boolean
  resubmitQuestions?: boolean
  showAnswerOnIncorrectResponse?: boolean
}

const USUAL_MINUTES = 30

/**
 * Missing flags become false, except `scored`, which is off only when it is exactly false. A time
 * of 0 or none gives `timed` false with 30 minutes ready; 45 gives `timed` true with 45.
 */
export function toDeliveryForm(flags: DeliveryFlags): Required<DeliveryForm> {
  return {
    scored: flags.scored !== false,
    provideSummary: Boolean(flags.showSummaryOnAssessmentCompletion),
    timed: Boolean(flags.allottedTime),
    timedMin: flags.allottedTime || USUAL_MINUTES,
    navigateQuestions: Boolean(flags.allowNavigateQuestionSet),
    navigateDisable: Boolean(flags.allowNavigateQuestionSet),
    showAnswerFeedback: Boolean(flags.showFeedback),
    skipQuestions: Boolean(flags.allowSkipQuestion),
    randomizeQuestions: Boolean(flags.randomizeQuestion),
    resubmitQuestions: Boolean(flags.allowResubmitResponse),
    showAnswerOnIncorrectResponse: Boolean(flags.showAnswerOnIncorrectResponse),
  }
}

/** A record says no to everything until somebody has chosen. The form then begins with its own settings. */
export function chosenDeliveryForm({ isDeliveryChosen, ...flags }: AssessmentProperties): DeliveryForm {
  if (isDeliveryChosen) return toDeliveryForm(flags)
  const [form, untouched] = [toDeliveryForm(flags), toDeliveryForm({})]
  // Comparing as JSON works because both forms come from the same function, with the same order of
  // keys and only booleans and numbers. One differing flag is enough for the whole form to be
  // returned.
  return JSON.stringify(form) === JSON.stringify(untouched) ? {} : form
}

/**
 * Expects a filled form: a missing `scored` means false here, whereas `toDeliveryForm` reads it as
 * true. The minutes count only while `timed` is on, so 30 left in an untimed form is stored as 0.
 * Skipping and resubmitting are forced by `navigateDisable`, not by `navigateQuestions`, so the
 * form has to keep those two in step.
 */
export function fromDeliveryForm(form: DeliveryForm): Required<DeliveryFlags> {
  return {
    scored: Boolean(form.scored),
    showSummaryOnAssessmentCompletion: Boolean(form.provideSummary),
    allottedTime: form.timed ? (form.timedMin ?? 0) : 0,
    allowNavigateQuestionSet: Boolean(form.navigateQuestions),
    showFeedback: Boolean(form.showAnswerFeedback),
    showIncorrectFeedback: Boolean(form.showAnswerFeedback),
    allowSkipQuestion: Boolean(form.skipQuestions || form.navigateDisable),
    randomizeQuestion: Boolean(form.randomizeQuestions),
    allowResubmitResponse: Boolean(form.resubmitQuestions || form.navigateDisable),
    showAnswerOnIncorrectResponse: Boolean(form.showAnswerOnIncorrectResponse),
  }
}
