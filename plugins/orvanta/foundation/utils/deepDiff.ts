// Kept for its names: nothing in the product uses this file.

import { isPlainObject } from './isPlainObject.ts'

export interface Difference {
  /** Dotted path of the changed value. */
  property: string
  value: unknown
  old: unknown
}

/** What changed between two versions of a record. A nested value that the old version lacks is no difference. */
export function deepDiff(newRecord: unknown, oldRecord: unknown, prefix = '', shallow = false): Difference[] {
  if (!oldRecord) return []
  const current = Object(newRecord)
  const previous = Object(oldRecord)
  const pathOf = (key: string) => (prefix ? `${prefix}.${key}` : key)

  const changed = Object.keys(current).flatMap((key): Difference[] => {
    const [value, old] = [current[key], previous[key]]
    const property = pathOf(key)
    if (Array.isArray(value) || isPlainObject(value)) return shallow ? [] : deepDiff(value, old, property)
    return value === old ? [] : [{ property, value, old }]
  })
  const removed = Object.keys(previous)
    .filter((key) => (previous[key] ?? null) !== null && !(key in current))
    .map((key): Difference => ({ property: pathOf(key), value: undefined, old: previous[key] }))
  return [...changed, ...removed]
}
