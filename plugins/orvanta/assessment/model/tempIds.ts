const MARK = '_tmp'
const SAVED_LENGTH = 32

let made = 0

/** An id for a record that hasn't been saved. No two are alike, and each is shorter than a lasting id. */
export function newTempId(): string {
  return `${MARK}${Date.now() + 1}${++made}`
}

export function isTempId(id?: string | null): boolean {
  return String(id ?? '').includes(MARK)
}

/** Whether the school or the assessment's file knows a record by this id. */
export function isSavedId(id?: string | null): id is string {
  return (id?.length ?? 0) >= SAVED_LENGTH && !isTempId(id)
}
