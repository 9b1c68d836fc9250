/** Gives fractions from 0 up to 1. */
export type Random = () => number

/**
 * Swaps from the end down in a copy, so the caller's list keeps its order.
 */
export function shuffleArray<Item>(items: readonly Item[], random: Random = Math.random): Item[] {
  const list = [...items]
  for (let last = list.length - 1; last > 0; last--) {
    // The + 1 lets an item stay where it is; a fraction of 1 would point past `last`.
    const other = Math.floor(random() * (last + 1))
    ;[list[last], list[other]] = [list[other]!, list[last]!]
  }
  return list
}

/** The same fractions for the same seed, on every machine. */
export function seededRandom(seed: string | number): Random {
  // The seed is folded in as text, so 7 and '7' give the same sequence.
  let state = 0x811c9dc5
  for (const sign of String(seed)) state = Math.imul(state ^ sign.codePointAt(0)!, 0x01000193)
  return () => {
    state = (state + 0x9e3779b9) | 0
    let mixed = Math.imul(state ^ (state >>> 16), 0x21f0aaad)
    mixed = Math.imul(mixed ^ (mixed >>> 15), 0x735a2d97)
    return ((mixed ^ (mixed >>> 15)) >>> 0) / 2 ** 32
  }
}
