export interface PreviewParameters {
  /** What has at least so many cards, questions or pages shows the larger number of them. */
  minPagesForLargePreview?: number
  pagesInLargePreview?: number
  pagesInSmallPreview?: number
}

/** How many of its cards, questions or pages a product shows to somebody who hasn't bought it. */
export function previewLength(total: number, parameters: PreviewParameters = {}): number {
  const { minPagesForLargePreview = 10, pagesInLargePreview = 5, pagesInSmallPreview = 3 } = parameters
  return Math.min(total, total >= minPagesForLargePreview ? pagesInLargePreview : pagesInSmallPreview)
}

/** The sections with no more questions than that in all. */
export function firstQuestions<Section extends { activities?: unknown[] }>(
  sections: readonly Section[],
  parameters: PreviewParameters = {},
  total?: number,
): Section[] {
  const all = sections.flatMap(({ activities = [] }) => activities)
  const shown = all.slice(0, previewLength(total ?? all.length, parameters))
  return sections.map((section) => ({
    ...section,
    activities: section.activities?.filter((one) => shown.includes(one)),
  }))
}
