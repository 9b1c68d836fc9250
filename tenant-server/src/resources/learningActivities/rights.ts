import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import type { Entry, Reader } from '../drive/core/Entry.ts'
import { findEntry, realEntry } from '../drive/core/findEntry.ts'
import type { Right } from '../drive/core/Rights.ts'
import { requireRight, rightsOf } from '../drive/core/rightsOf.ts'
import { mayEditLesson, mayReadLesson } from '../lessons/rights.ts'
import { isOnCardOf } from './inLessons.ts'
import { OBJECT_TYPE } from './records.ts'

/** By the activity's id, its entry's or a link's. It asks for no right. */
export function findActivityEntry(db: Store, id: string, options?: { evenDeleted: boolean }): Entry | undefined {
  const entry = findEntry(db, id, options)
  return entry?.objectType === OBJECT_TYPE ? realEntry(db, entry) : undefined
}

export function requireActivity(reader: Reader, id: string, right: Right): Entry {
  const entry = findActivityEntry(reader.db, id)
  if (!entry) throw refusal(403, MESSAGE_KEYS.accessDenied)
  return requireRight(reader, entry, right)
}

/** Those of the ids that are activities which the caller reads. */
export function findReadableActivities(reader: Reader, ids: Iterable<string>): Entry[] {
  return [...new Set(ids)].flatMap((id) => {
    const entry = findActivityEntry(reader.db, id)
    return entry?.objectId === id && rightsOf(reader, entry).read ? entry : []
  })
}

/** The drive's grant for all who read a lesson that shows the activity, and for its editors, who may have cut it to paste it elsewhere. */
export function heldByLesson(reader: Reader, { objectType, objectId }: Entry) {
  if (objectType !== OBJECT_TYPE) return undefined
  const lessons = reader.db.values<string>('SELECT lesson_id FROM lesson_activity WHERE activity_id = ?', objectId)
  const isOpen = (id: string) => isOnCardOf(reader.db, id, objectId) || mayEditLesson(reader, id)
  return lessons.some((id) => mayReadLesson(reader, id) && isOpen(id)) && {}
}
