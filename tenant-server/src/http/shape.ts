import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import { refusal } from './refusal.ts'

interface Kinds {
  text: string
  number: number
  flag: boolean
  texts: string[]
  list: unknown[]
  record: Record<string, unknown>
  json: unknown
}
type KindName = keyof Kinds

/** What a body or a query must hold, by field name; "?" marks a field that may be absent. */
export type Shape = Readonly<Record<string, KindName | `${KindName}?`>>

type Value<K> = K extends KindName ? Kinds[K] : K extends `${infer N extends KindName}?` ? Kinds[N] | undefined : never

/** The record that a shape describes. A route without a shape reads nothing. */
export type Shaped<S> = { [Field in keyof S]: Value<S[Field]> }

const READERS: { [K in KindName]: (value: unknown) => Kinds[K] | undefined } = {
  text: (value) => (typeof value === 'string' ? value : typeof value === 'number' ? String(value) : undefined),
  number: readNumber,
  flag: (value) =>
    value === 'true' ? true : value === 'false' ? false : typeof value === 'boolean' ? value : undefined,
  texts: (value) => (Array.isArray(value) && value.every((entry) => typeof entry === 'string') ? value : undefined),
  list: (value) => (Array.isArray(value) ? value : undefined),
  record: (value) => (isPlainObject(value) ? value : undefined),
  json: (value) => value,
}

/** The fields of `source` that the shape names; refuses the request when one is missing or of another kind. */
export function readShape(shape: Shape, source: unknown): Record<string, unknown> {
  const record = isPlainObject(source) ? source : {}
  const read: Record<string, unknown> = {}
  for (const [field, kind] of Object.entries(shape)) {
    const optional = kind.endsWith('?')
    const given = Object.hasOwn(record, field) ? record[field] : undefined
    if (optional && (given === undefined || given === null)) continue
    const value = READERS[(optional ? kind.slice(0, -1) : kind) as KindName](given)
    if (value === undefined) throw refusal(400, 'error.invalid.request').at(field)
    read[field] = value
  }
  return read
}

function readNumber(value: unknown): number | undefined {
  const number = typeof value === 'string' && value.trim() !== '' ? Number(value) : value
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined
}
