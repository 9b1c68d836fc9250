import { observable } from 'mobx'

/** A copy whose fields are observed one by one. What they hold stays plain, and is replaced as a whole. */
export function observeFields<Fields extends object>(record: Fields): Fields {
  return observable.object({ ...record }, undefined, { deep: false })
}

export function replaceFields<Fields extends object>(record: Fields, fields: Fields): void {
  for (const name of Object.keys(record)) if (!(name in fields)) Reflect.deleteProperty(record, name)
  Object.assign(record, fields)
}
