import { ObservableRecord } from '#ui-kit/legacy/core/ObservableRecord.ts'

/** A record as plain data, also when an older view holds it as an observable one. */
export function plain<Value>(value: Value): Value {
  if (Array.isArray(value)) return value.map(plain) as Value
  return value instanceof ObservableRecord ? (value.toJSON() as Value) : value
}
