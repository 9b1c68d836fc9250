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
    if (canBeWalked(old, value)) return diffProperties(old, value, `${property}.`)
    // It is compared as a whole, and not again at each level within.
    const isSame = isPlainObject(old) && isPlainObject(value) && JSON.stringify(old) === JSON.stringify(value)
    return isSame ? [] : [{ property, value, old }]
  })
}

function canBeWalked(old: unknown, value: unknown): boolean {
  if (Array.isArray(old) && Array.isArray(value)) return true
  if (!isPlainObject(old) || !isPlainObject(value)) return false
  // A path can't name a key that holds a point.
  return !Object.keys({ ...old, ...value }).some((key) => key.includes('.'))
}
