import { findCardById } from '#lesson/model/findCardById.ts'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'
import { applyLessonMessage } from '#lesson/model/messages/applyLessonMessage.ts'
import { bringBack, brings, listRemoved } from '#lesson/model/messages/bringBack.ts'
import { findRefusal } from '#lesson/model/messages/findRefusal.ts'
import type { LessonMessage } from '#lesson/model/messages/LessonMessage.ts'
import { writtenOn } from '#lesson/model/messages/writtenOn.ts'
import type { Store } from '../../store/Store.ts'
import type { Actor } from '../drive/core/Entry.ts'

/** Files that nothing names any more stay as long. */
const MEMORY = 24 * 60 * 60_000
/** Bytes that are kept of one lesson, about: all of them are searched for what somebody still writes on. */
const MOST_KEPT = 20_000_000
/** Revisions between two looks at that. */
const LOOK = 20

/** Keeps what a change has removed, as the messages that bring it back. */
export function keepRemoved(
  { db, now }: Actor,
  before: Lesson,
  after: Lesson,
  { page, revision }: { page: string; revision: number },
): void {
  const removed = listRemoved(before, after)
  if (removed.length === 0) return
  db.run('DELETE FROM lesson_removed WHERE removed_at < ?', now - MEMORY)
  if (revision % LOOK === 0) forgetOldest(db, after.id)
  const content = JSON.stringify(removed)
  db.run('INSERT INTO lesson_removed VALUES (?, ?, ?, ?, ?)', after.id, revision, page, now, content)
}

function forgetOldest(db: Store, lessonId: string): void {
  const sizes = `SELECT revision, sum(octet_length(content)) OVER (ORDER BY revision DESC) AS size
    FROM lesson_removed WHERE lesson_id = ?`
  const sql = `DELETE FROM lesson_removed WHERE lesson_id = ? AND revision IN (SELECT revision FROM (${sizes}) WHERE size > ?)`
  db.run(sql, lessonId, lessonId, MOST_KEPT)
}

/** A page, and the revision that it had. */
export interface Sender {
  page: string
  seen?: number
}

interface Restored {
  message: LessonMessage
  /** The page that is to hear that it stays. */
  removedBy: string
}

/** What other pages have removed of these cards and components, to be brought back. */
export function findRemoved(db: Store, lesson: Lesson, ids: readonly string[], page: string): Restored[] {
  return bringBack(lesson, ids, (id) => {
    const sql = 'SELECT page, content FROM lesson_removed WHERE lesson_id = ? ORDER BY revision DESC'
    for (const { page: removedBy, content } of db.all<{ page: string; content: string }>(sql, lesson.id)) {
      // Ids are long: a text that holds one nearly always names it.
      const messages: LessonMessage[] = content.includes(id) ? JSON.parse(content) : []
      const message = messages.find((one) => brings(one, id))
      if (message) return removedBy === page ? undefined : { message, removedBy }
    }
    return undefined
  })
}

/** The card as a page has seen it: with what other pages have taken off it since, or without any place in the lesson. */
export function findAsSeen(db: Store, lesson: Lesson, cardId: string, { page, seen }: Sender): Card | undefined {
  const restored = findRemoved(db, lesson, [cardId], page).map(({ message }) => message)
  const sql =
    'SELECT content FROM lesson_removed WHERE lesson_id = ? AND revision > ? AND page <> ? ORDER BY revision DESC'
  const since = db.all<{ content: string }>(sql, lesson.id, seen ?? lesson.revision!, page)
  const removed = since.flatMap(({ content }): LessonMessage[] => (content.includes(cardId) ? JSON.parse(content) : []))
  const ofCard = removed.filter((message) => writtenOn(message).includes(cardId))
  const past = [...restored, ...ofCard].reduce(
    (present, message) => (findRefusal(present, message) ? present : applyLessonMessage(present, message)),
    lesson,
  )
  return findCardById(past, cardId)
}
