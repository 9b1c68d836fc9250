/**
 * Picks the singular for 1 and -1 and the plural for other counts, 0 and 1.5 included.
 */
export interface CountPair {
  singular: string
  plural: string
}

export function getSentence(count: number, { singular, plural }: CountPair): string {
  return Math.abs(count) === 1 ? singular : plural
}
