import { findCardById, findCardOfComponent } from '#lesson/model/findCardById.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { LESSON_REFUSAL } from '#lesson/model/messages/findRefusal.ts'
import type { LessonMessage } from '#lesson/model/messages/LessonMessage.ts'
import { removedByMessage } from '#lesson/model/messages/namedByMessage.ts'
import { isRemoval, writtenOn } from '#lesson/model/messages/writtenOn.ts'
import type { EditingPage } from '../../../contract/lessons.ts'
import { refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import type { Actor } from '../drive/core/Entry.ts'

/** No page waits this long to send a message again. */
const MESSAGE_MEMORY = 30 * 24 * 60 * 60_000

interface Sent {
  page: string
  /** None for a change that no page has sent over the bus. */
  uid?: string
  revision: number
}

/** Keeps in mind that a message was applied, and what its page has written on. */
export function noteWritten(
  { db, now, newId }: Actor,
  lesson: Lesson,
  message: LessonMessage,
  { page, uid, revision }: Sent,
): void {
  const ids = new Set(writtenOn(message).flatMap((id) => [id, findCardOfComponent(lesson, id)?.id ?? []].flat()))
  if (!uid && ids.size === 0) return
  noteApplied({ db, now }, lesson.id, { page, uid: uid ?? newId(), revision }, [...ids])
}

/** Keeps in mind that a message was applied. */
export function noteApplied(
  { db, now }: Pick<Actor, 'db' | 'now'>,
  lessonId: string,
  { page, uid, revision }: Required<Sent>,
  ids: string[] = [],
): void {
  const written = ids.length > 0 ? JSON.stringify(ids) : null
  const sql = `INSERT INTO lesson_message (lesson_id, uid, revision, applied_at, page, written) VALUES (?, ?, ?, ?, ?, ?)`
  db.run(sql, lessonId, uid, revision, now, page, written)
  if (revision % 500 > 0) return
  db.run('DELETE FROM lesson_message WHERE lesson_id = ? AND applied_at < ?', lessonId, now - MESSAGE_MEMORY)
}

/** The revision that a message has made, if it has been applied. */
export function findAppliedMessage({ db }: Actor, lessonId: string, uid: string): number | undefined {
  const sql = 'SELECT revision FROM lesson_message WHERE lesson_id = ? AND uid = ?'
  return db.value<number>(sql, lessonId, uid)
}

/** The ids of the messages by which a page has written something since a revision. */
export function selectWritten(db: Store, lessonId: string, { signature, seen }: EditingPage): string[] {
  const sql = `SELECT uid FROM lesson_message
    WHERE lesson_id = ? AND revision > ? AND page = ? AND written IS NOT NULL`
  return db.values<string>(sql, lessonId, seen, signature)
}

/**
 * The message without the removal of what another page has written on since, as its sender hasn't seen it, and of the
 * components that others have `inHand`: they may be in the middle of a word.
 */
export function spareWritten(
  db: Store,
  lesson: Lesson & { revision: number },
  message: LessonMessage,
  { page, seen = lesson.revision, inHand }: { page: string; seen?: number; inHand: ReadonlySet<string> },
): LessonMessage {
  const { type, data } = message
  // The members of a group stay when it goes.
  if (!isRemoval(message) || type === 'componentGroupRemove') return message
  if (seen >= lesson.revision && inHand.size === 0) return message
  const sql = `SELECT DISTINCT value FROM lesson_message, json_each(written)
    WHERE lesson_id = ? AND revision > ? AND page <> ? AND written IS NOT NULL`
  const written = db.values<string>(sql, lesson.id, seen, page)
  const spared = new Set([...written, ...inHand])

  if (type === 'cardRemove') {
    const tracks = findCardById(lesson, data.id)?.tracks ?? []
    if ([data, ...tracks].some(({ id }) => spared.has(id))) throw refusal(409, LESSON_REFUSAL.CHANGED_SINCE)
    return message
  }
  const ids = removedByMessage(message)
  const removed = ids.filter((id) => !spared.has(id))
  if (removed.length === ids.length) return message
  if (removed.length === 0) throw refusal(409, LESSON_REFUSAL.CHANGED_SINCE)
  return {
    ...message,
    data: { ...data, componentIds: undefined, components: removed },
    isSpared: true,
  } as LessonMessage
}
