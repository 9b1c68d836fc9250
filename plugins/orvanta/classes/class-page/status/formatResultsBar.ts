import { lang } from '#foundation/locale/lang.ts'

/** The five segments of an assessment's answers, each as wide as its share of the total. */
export function formatResultsBar(
  correctWithoutRetries: number,
  correctWithRetries: number,
  toBeManuallyScored: number,
  incorrect: number,
  notAnsweredOrUnscorable: number,
  total: number,
) {
  const { tooltips } = lang.class.teacher.dashboard.assessmentStatusList
  const segment = (count: number, tooltip: string) => ({
    count,
    tooltip,
    style: count ? `width: ${(count / total) * 100}%; transition: .5s;` : 'width: 0; display: none;',
  })
  return {
    correctWithoutRetries: segment(correctWithoutRetries, tooltips.pos1TT),
    correctWithRetries: segment(correctWithRetries, tooltips.pos5TT),
    toBeManuallyScored: segment(toBeManuallyScored, tooltips.pos2TT),
    incorrect: segment(incorrect, tooltips.pos3TT),
    notAnsweredOrUnscorable: segment(notAnsweredOrUnscorable, tooltips.pos4TT),
  }
}

export type ResultsBarRecord = ReturnType<typeof formatResultsBar>
