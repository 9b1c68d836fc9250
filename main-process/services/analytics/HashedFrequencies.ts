// Kept for its names: nothing in the product uses this file.

export type FrequencyDump = Array<[key: string, count: number]>

const counts = new Map<string, number>()

/** Counts by key, one map for the whole process. */
export const HashedFrequencies = {
  increment(key: string): void {
    if (typeof key !== 'string' || !key) {
      throw new TypeError('To increment counters, you need a non-empty string hash')
    }
    counts.set(key, (counts.get(key) ?? 0) + 1)
  },

  /** In the order in which the keys were first counted. */
  saveDump: (): FrequencyDump => [...counts],

  loadDump(dump: FrequencyDump): void {
    counts.clear()
    for (const [key, count] of dump) counts.set(key, count)
  },
}
