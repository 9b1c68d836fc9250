/** A quotient of whole numbers, with halves rounded away from zero. One division keeps a half exact. */
export function ratio(numerator: number, denominator: number, decimals = 0): number {
  const scale = 10 ** decimals
  const rounded = Math.round((Math.abs(numerator) * scale) / denominator) / scale
  return numerator < 0 && rounded > 0 ? -rounded : rounded
}

/** The change in percent. */
export function delta(count: number, comparison: number): number {
  if (comparison === 0) return count === 0 ? 0 : 100
  return ratio(100 * (count - comparison), comparison)
}

const FEWEST_TO_DISCRIMINATE = 4
const GROUP_PERCENT = 27

/** How much more often the strongest were right than the weakest. The takers come strongest first. */
export function discrimination(wereRight: readonly boolean[]): number | null {
  if (wereRight.length < FEWEST_TO_DISCRIMINATE) return null
  const size = ratio(GROUP_PERCENT * wereRight.length, 100)
  const rightIn = (group: boolean[]) => group.filter(Boolean).length
  return ratio(rightIn(wereRight.slice(0, size)) - rightIn(wereRight.slice(-size)), size, 2)
}
