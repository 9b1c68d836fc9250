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
/** Cards and components that one message brings back, each by a change of its own. Nobody writes on as many at once. */
const MOST_RESTORED = 1000

/** Keeps what a change has removed, as the messages that bring it back. */
export function keepRemoved(
  actor: Actor,
  before: Lesson,
  after: Lesson,
  { page, revision }: { page: string; revision: number },
): void {
  const removed = listRemoved(before, after)
  if (removed.length === 0) return
  const { db, now } = actor
  // Two for each that comes: all of yesterday's may be a gigabyte, for which everybody would wait.
  const oldest = 'SELECT lesson_id, revision FROM lesson_removed WHERE removed_at < ? ORDER BY removed_at LIMIT 2'
  db.run(`DELETE FROM lesson_removed WHERE (lesson_id, revision) IN (${oldest})`, now - MEMORY)
  if (isTimeToLook(db, after.id, revision)) forgetOldest(db, after.id)
  const content = JSON.stringify(removed)
  db.run('INSERT INTO lesson_removed VALUES (?, ?, ?, ?, ?)', after.id, revision, page, now, content)
}

/** Whoever adds and removes in turns would never remove at one certain revision. */
function isTimeToLook(db: Store, lessonId: string, revision: number): boolean {
  const sql = 'SELECT max(revision) FROM lesson_removed WHERE lesson_id = ?'
  const last = db.value<number | null>(sql, lessonId)
  return typeof last === 'number' && Math.floor(last / LOOK) < Math.floor(revision / LOOK)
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

interface Removal {
  page: string
  content: string
  /** Those of the content, once one of them was looked for. */
  messages?: LessonMessage[]
}

/** What other pages have removed of these cards and components, to be brought back. */
export function findRemoved(db: Store, lesson: Lesson, ids: readonly string[], page: string): Restored[] {
  let removals: Map<string, Set<Removal>> | undefined
  let found = 0
  return bringBack(lesson, ids, (id) => {
    removals ??= listRemovals(db, lesson.id)
    for (const removal of removals.get(id) ?? []) {
      removal.messages ??= JSON.parse(removal.content) as LessonMessage[]
      const message = removal.messages.find((one) => brings(one, id))
      if (!message) continue
      if (removal.page === page || ++found > MOST_RESTORED) return undefined
      return { message, removedBy: removal.page }
    }
    return undefined
  })
}

/** By the ids that they name, the latest first: to look through all of them for each id would keep everybody waiting. */
function listRemovals(db: Store, lessonId: string): Map<string, Set<Removal>> {
  const removals = new Map<string, Set<Removal>>()
  const sql = 'SELECT page, content FROM lesson_removed WHERE lesson_id = ? ORDER BY revision DESC'
  for (const removal of db.all<Removal>(sql, lessonId)) {
    for (const [, id = ''] of removal.content.matchAll(/"id":"([\w.:-]+)"/g)) {
      const known = removals.get(id)
      if (known) known.add(removal)
      else removals.set(id, new Set([removal]))
    }
  }
  return removals
}

/** The card as a page has seen it: with what other pages have taken off it since, or without any place in the lesson. */
export function findAsSeen(db: Store, lesson: Lesson, cardId: string, { page, seen }: Sender): Card | undefined {
  const restored = findRemoved(db, lesson, [cardId], page).map(({ message }) => message)
  const sql =
    'SELECT content FROM lesson_removed WHERE lesson_id = ? AND revision > ? AND page <> ? ORDER BY revision DESC'
  const since = db.values<string>(sql, lesson.id, seen ?? lesson.revision!, page)
  const removed = since.flatMap((content): LessonMessage[] => (content.includes(cardId) ? JSON.parse(content) : []))
  const ofCard = removed.filter((message) => writtenOn(message).includes(cardId))
  const past = [...restored, ...ofCard.slice(0, MOST_RESTORED)].reduce(
    (present, message) => (findRefusal(present, message) ? present : applyLessonMessage(present, message)),
    lesson,
  )
  return findCardById(past, cardId)
}
