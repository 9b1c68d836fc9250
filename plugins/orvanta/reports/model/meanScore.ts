/** The plain mean. Without entries there is none, which is not the same as 0. */
export function meanScore(entries: readonly { score: number }[]): number | null {
  return entries.length ? entries.reduce((total, { score }) => total + score, 0) / entries.length : null
}
