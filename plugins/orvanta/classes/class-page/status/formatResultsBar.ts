/*
 * Turns the counts of an assessment's answers into bar segments, which carry a count, a tooltip
 * and an inline style, ready to be drawn.
 */
import { lang } from '#foundation/locale/lang.ts'

interface ResponseCounts {
  /** With and without retries. */
  correct: number
  correctWithRetries: number
  partlyCorrect: number
  toBeManuallyScored: number
  incorrect: number
  notAnsweredOrUnscorable: number
  total: number
}

/** The segments of an assessment's answers, each as wide as its share of the total. */
export function formatResultsBar({ correct, total, ...counts }: ResponseCounts) {
  const { tooltips } = lang.class.teacher.dashboard.assessmentStatusList
  // The test for 0 comes before the division, so that an assessment with no questions and no
  // answers never yields a width of NaN. A count of 1 in 3 becomes 33.33…%, unrounded.
  const segment = (count: number, tooltip: string) => ({
    count,
    tooltip,
    style: count ? `width: ${(count / total) * 100}%; transition: .5s;` : 'width: 0; display: none;',
  })
  // The retried answers are part of correct and have to be taken off, or they would be drawn
  // twice.
  return {
    correctWithoutRetries: segment(correct - counts.correctWithRetries, tooltips.pos1TT),
    correctWithRetries: segment(counts.correctWithRetries, tooltips.pos5TT),
    partlyCorrect: segment(counts.partlyCorrect, lang.assessment.resultsViewer.status.PARTIALLY_CORRECT),
    toBeManuallyScored: segment(counts.toBeManuallyScored, tooltips.pos2TT),
    incorrect: segment(counts.incorrect, tooltips.pos3TT),
    notAnsweredOrUnscorable: segment(counts.notAnsweredOrUnscorable, tooltips.pos4TT),
  }
}

export type ResultsBarRecord = ReturnType<typeof formatResultsBar>
