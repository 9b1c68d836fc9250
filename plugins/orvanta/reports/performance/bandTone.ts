import type { PerformanceBand } from '#tenant-server/contract/setup.ts'

const TONES = ['green', 'teal', 'blue', 'amber', 'orange', 'red']

/** From green for the highest of a set to red for its lowest. */
export function bandTone(bands: readonly PerformanceBand[], { id }: PerformanceBand) {
  const place = bands.findIndex((band) => band.id === id)
  const tone = TONES[Math.round((place * (TONES.length - 1)) / Math.max(1, bands.length - 1))]
  return { fill: `var(--ov-${tone}-300)`, text: `var(--ov-${tone}-700)`, ground: `var(--ov-${tone}-100)` }
}
