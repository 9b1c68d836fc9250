import { isPlainObject } from './isPlainObject.ts'

/** Copies lists and plain objects at any depth; other values are shared. */
export function deepcopy<T>(value: T): T {
  if (Array.isArray(value)) return value.map(deepcopy) as T
  if (!isPlainObject(value)) return value
  return Object.fromEntries(Object.entries(value).map(([key, inner]) => [key, deepcopy(inner)])) as T
}
