import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import type { PropertyChange } from './PropertyChange.ts'

/** The changes that make one record into another. Unlike `deepDiff` it reports, whole, a nested value that is new. */
export function diffProperties(before: object | undefined, after: object | undefined, prefix = ''): PropertyChange[] {
  if (before === after) return []
  const [previous, next] = [Object(before), Object(after)]
  return [...new Set([...Object.keys(next), ...Object.keys(previous)])].flatMap((key) => {
    const [old, value] = [previous[key], next[key]]
    if (old === value || Object.is(old, value)) return []
    const property = prefix + key
    return canBeWalked(old, value) ? diffProperties(old, value, `${property}.`) : [{ property, value, old }]
  })
}

function canBeWalked(old: unknown, value: unknown): boolean {
  if (Array.isArray(old) && Array.isArray(value)) return true
  if (!isPlainObject(old) || !isPlainObject(value)) return false
  // A path can't name a key that holds a point.
  const hasPoint = Object.keys({ ...old, ...value }).some((key) => key.includes('.'))
  return !hasPoint || JSON.stringify(old) === JSON.stringify(value)
}
