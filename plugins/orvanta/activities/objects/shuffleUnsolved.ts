import { type Random, shuffleArray } from '#foundation/utils/shuffleArray.ts'

/** A copy in an order that looks different from the given one, where there is such an order. */
export function shuffleUnsolved<Item>(items: Item[], lookOf: (item: Item) => string, random: Random): Item[] {
  const shuffled = shuffleArray(items, random)
  const isSolved = shuffled.every((item, index) => lookOf(item) === lookOf(items[index]!))
  return isSolved ? [...shuffled.slice(1), ...shuffled.slice(0, 1)] : shuffled
}
