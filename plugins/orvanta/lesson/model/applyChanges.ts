import { DEEPEST_JSON } from '#foundation/records/nestsDeeperThan.ts'
import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import type { PropertyChange } from './PropertyChange.ts'

/** A list of changes, or a record of new values in which an empty one removes its key. */
export type Changes = readonly PropertyChange[] | Readonly<Record<string, unknown>>

type Level = Record<string, unknown> | unknown[]

const FORBIDDEN = new Set(['__proto__', 'constructor', 'prototype'])
const INDEX = /^\d+$/

/** The record with the changes made. Only the levels on their paths are copied; if nothing changes, none is. */
export function applyChanges<Changed extends object>(record: Changed, changes: Changes): Changed {
  const copies = new Set<Level>()
  let result: unknown = record
  for (const { property, value } of listChanges(changes)) result = put(result, readPath(property), 0, value, copies)
  // Only now, since the changes name a list's elements by the places that they had before.
  for (const copy of copies) while (Array.isArray(copy) && copy.length > 0 && copy.at(-1) === undefined) copy.pop()
  return result as Changed
}

export function listChanges(changes: Changes): readonly PropertyChange[] {
  if (Array.isArray(changes)) return changes
  return Object.entries(changes).map(([property, value]) => ({ property, value: value ?? undefined }))
}

/** A path that leads out of the record, into what all records share, or deeper than any record goes. */
export class UnsafePath extends Error {}

function readPath(property: string): string[] {
  const path = property.split('.')
  if (path.length > DEEPEST_JSON || path.some((key) => FORBIDDEN.has(key))) throw new UnsafePath(property.slice(0, 100))
  return path
}

function put(found: unknown, path: string[], depth: number, value: unknown, copies: Set<Level>): unknown {
  const key = path[depth]
  if (key === undefined) return value
  const isLevel = Array.isArray(found) || isPlainObject(found)
  const level: Level = isLevel ? found : INDEX.test(key) ? [] : {}
  // A co-editor may have shortened the list meanwhile.
  if (Array.isArray(level) && !(INDEX.test(key) && Number(key) <= level.length)) return found
  const old = Object.hasOwn(level, key) ? Reflect.get(level, key) : undefined
  const next = put(old, path, depth + 1, value, copies)
  if (next === old) return found

  const isOwn = !isLevel || copies.has(level)
  const copy = isOwn ? level : Array.isArray(level) ? [...level] : { ...level }
  copies.add(copy)
  if (next === undefined && !Array.isArray(copy)) delete copy[key]
  else Reflect.set(copy, key, next)
  return copy
}
