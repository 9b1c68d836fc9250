// Kept for its names: nothing in the product uses this file.

export type Entry = Record<string, unknown>

export interface EntryList {
  title: Entry
  entries: Entry[]
}

/** The entries with exactly one empty one at their end, for the next that is written. */
export function withOneEmptyEntry(entries: readonly Entry[]): Entry[] {
  if (!entries.length) return []
  const filled = withoutEmptyEnd(entries)
  return [...filled, entries[filled.length] ?? {}]
}

export function withoutEmptyEnd(entries: readonly Entry[]): Entry[] {
  return entries.slice(0, entries.findLastIndex(hasValue) + 1)
}

function hasValue(entry: Entry | null | undefined): boolean {
  return Object.values(entry ?? {}).some((value) => value !== undefined && value !== null && value !== '')
}
