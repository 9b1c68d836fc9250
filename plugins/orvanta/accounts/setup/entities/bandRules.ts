import type { PerformanceBand } from '#tenant-server/contract/setup.ts'

export type BandFault = 'title' | 'label' | 'order' | 'cover'

/** Some schools give marks from 0 to 20, others from F to A+. */
export const MOST_BANDS = 30

/** What is wrong with a set. Its bands run from 100 down to 0, and each begins where the next one ends. */
export function findBandFaults(title: string, bands: readonly Omit<PerformanceBand, 'id'>[]): BandFault[] {
  const checks: Record<BandFault, boolean> = {
    title: title.trim() !== '',
    label: bands.every(({ label }) => label.trim() !== ''),
    order: bands.every(({ gradeMin, gradeMax }) => gradeMin < gradeMax),
    cover:
      bands[0]?.gradeMax === 100 &&
      bands.every(({ gradeMin }, place) => Object.is(gradeMin, bands[place + 1]?.gradeMax ?? 0)),
  }
  return (['title', 'label', 'order', 'cover'] as const).filter((fault) => !checks[fault])
}

/** The bands with the bounds that follow from their lower ones. */
export function joinBands(bands: readonly PerformanceBand[]): PerformanceBand[] {
  return bands.map((band, place) => ({
    ...band,
    gradeMax: bands[place - 1]?.gradeMin ?? 100,
    gradeMin: place === bands.length - 1 ? 0 : band.gradeMin,
  }))
}
