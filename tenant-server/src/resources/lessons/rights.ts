import { refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import type { Entry, Reader } from '../drive/core/Entry.ts'
import { findEntry, realEntry } from '../drive/core/findEntry.ts'
import { rightsOf } from '../drive/core/rightsOf.ts'
import { readLesson } from './records.ts'

/** What doesn't exist and what is forbidden are refused in the same words. */
export const INVALID_LESSON = 'error.lesson.invalidLessonId'

/** By the lesson's id, its entry's or a link's. It asks for no right. */
export function findLessonEntry(
  db: Store,
  id: string | undefined,
  options?: { evenDeleted: boolean },
): Entry | undefined {
  const entry = id ? findEntry(db, id, options) : undefined
  return entry?.objectType === 'LESSON' ? realEntry(db, entry) : undefined
}

export function mayReadLesson(reader: Reader, lesson: string | Entry | undefined): boolean {
  const entry = toEntry(reader, lesson)
  return !!entry && rightsOf(reader, entry).read
}

export function mayEditLesson(reader: Reader, lesson: string | Entry | undefined): boolean {
  const entry = toEntry(reader, lesson)
  if (!entry || !reader.user?.permissions.includes('LESSON_ACCESS')) return false
  return rightsOf(reader, entry).edit || isOwnTemporary(reader, entry)
}

/** Made for one presentation. Its teacher writes on it even when it is the copy of a protected lesson. */
export function isOwnTemporary({ db, user }: Reader, entry: Entry): boolean {
  return entry.place === null && entry.ownerId === user?.id && !!readLesson(db, entry.objectId)?.temporary
}

/** The lesson's entry, if the caller has the right. */
export function requireLesson(reader: Reader, id: string | undefined, right: 'read' | 'edit'): Entry {
  const entry = findLessonEntry(reader.db, id)
  const may = right === 'read' ? mayReadLesson : mayEditLesson
  if (!entry || !may(reader, entry)) throw refusal(403, INVALID_LESSON)
  return entry
}

function toEntry({ db }: Reader, lesson: string | Entry | undefined): Entry | undefined {
  return typeof lesson === 'string' ? findLessonEntry(db, lesson) : lesson
}
