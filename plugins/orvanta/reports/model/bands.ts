import { round } from '#foundation/utils/numbers.ts'
import type { BandSet, PerformanceBand } from '#tenant-server/contract/setup.ts'

export interface CountedBand extends PerformanceBand {
  count: number
  /** Rounded one by one, so that they needn't add up to 100. */
  percentage: number
}

/** A score is a quotient, and 29 may come as 28.999…. */
const settled = (score: number) => round(score, -6)

export const wholePart = (score: number): number => Math.trunc(settled(score))

/** Both bounds belong to a band, and the first that holds the score has it. */
export function findBand(bands: readonly PerformanceBand[], score: number | null): PerformanceBand | undefined {
  if (score === null) return undefined
  return bands.find(({ gradeMin, gradeMax }) => gradeMin <= settled(score) && settled(score) <= gradeMax)
}

/** Whoever has no average is in no band. Bands of one label share their count. */
export function addCountsToPerformanceBands(
  students: readonly { averageScore: number | null }[],
  bands: readonly PerformanceBand[],
): CountedBand[] {
  const labels = students.map(({ averageScore }) => findBand(bands, averageScore)?.label)
  const counted = bands.map((band) => ({ ...band, count: labels.filter((label) => label === band.label).length }))
  const total = counted.reduce((all, { count }) => all + count, 0)
  return counted.map((band) => ({ ...band, percentage: total && Math.round((100 * band.count) / total) }))
}

export function preferredBandSet(sets: readonly BandSet[], gradeLevelId?: string | null): BandSet | undefined {
  return sets.find(({ gradeLevels }) => gradeLevels.some(({ id }) => id === gradeLevelId)) ?? sets[0]
}
