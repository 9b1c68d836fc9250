/*
 * Translates the codes for scoring, answer kinds and Likert scales by their ids, and falls back on
 * the name that the code brings along.
 */
import { ANSWER_OPTION_TYPES, LIKERT_SCALES, SCORING_OPTIONS } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { RefCode } from '../model/Question.ts'

/** The name of a reference code in the page's language, where there is one. */
export function nameOfCode({ id, name }: RefCode): string {
  const { tool } = lang.assessmentQuestionScale
  const kinds = lang.assessmentQuestionFillBlank
  // Built at each call, so the names follow the texts that `lang` holds at that moment.
  const names: Record<string, string> = {
    [SCORING_OPTIONS.SCORED.id]: lang.bank.codes.scored,
    [SCORING_OPTIONS.SCORED_PER_OPTION.id]: lang.bank.codes.scoredPerOption,
    [SCORING_OPTIONS.UNSCORED.id]: lang.assessment.activityPanel.unscored,
    [ANSWER_OPTION_TYPES.DRAG_AND_DROP.id]: kinds.dragAndDropAnswerOption,
    [ANSWER_OPTION_TYPES.DROPDOWN.id]: kinds.dropDownAnswerOption,
    [ANSWER_OPTION_TYPES.SHORT_TEXT.id]: kinds.shortTextAnswerOption,
    [LIKERT_SCALES.AGREEMENT.id]: tool.likertAgreement,
    [LIKERT_SCALES.CONFIDENCE.id]: tool.likertConfidence,
    [LIKERT_SCALES.CUSTOM.id]: lang.bank.codes.custom,
    [LIKERT_SCALES.FREQUENCY.id]: tool.likertFrequency,
    [LIKERT_SCALES.QUALITY.id]: tool.likertQuality,
    [LIKERT_SCALES.SATISFACTION.id]: tool.likertSatisfaction,
  }
  // An id outside the table gives the code's own name, and without one an empty string, so the
  // result can be shown as it is.
  return names[id] ?? name ?? ''
}
