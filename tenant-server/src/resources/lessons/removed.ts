import { findCardById, findCardOfComponent, getAllCards } from '#lesson/model/findCardById.ts'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'
import { applyLessonMessage } from '#lesson/model/messages/applyLessonMessage.ts'
import { findRefusal } from '#lesson/model/messages/findRefusal.ts'
import type { LessonMessage } from '#lesson/model/messages/LessonMessage.ts'
import { writtenOn } from '#lesson/model/messages/writtenOn.ts'
import { storeCard, storeComponent } from '#lesson/model/storedForm.ts'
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
  if (before.cards === after.cards) return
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

function listRemoved(before: Lesson, after: Lesson): LessonMessage[] {
  const cards = new Map(getAllCards(after).map((card) => [card.id, card]))
  const isWithin = (card: Card) => card.teacherCard && !cards.has(card.teacherCard.id)
  return getAllCards(before).flatMap((card, index, all): LessonMessage[] => {
    const now = cards.get(card.id)
    if (now === card || isWithin(card)) return []
    if (!now) {
      const afterId = all.slice(0, index).findLast(({ teacherCard }) => !teacherCard)?.id
      return [{ type: 'cardCreate', data: { id: card.id, card: storeCard(card), afterId } }]
    }
    if (now.components.length >= card.components.length) return []
    // What has only moved to another card is still there.
    const isThere = new Set(now.components.map(({ id }) => id))
    return card.components.flatMap((component, place): LessonMessage[] => {
      if (isThere.has(component.id) || findCardOfComponent(after, component.id)) return []
      const data = { cardId: card.id, component: storeComponent(component), index: place }
      return [{ type: 'componentCreate', data }]
    })
  })
}

interface Restored {
  message: LessonMessage
  /** The page that is to hear that it stays. */
  removedBy: string
}

/**
 * What another page has removed while this one was writing on it, to be brought back first. Nobody can write on what
 * they see removed.
 */
export function findRemoved(db: Store, lesson: Lesson, sent: LessonMessage, page: string): Restored[] {
  const restored: Restored[] = []
  let present = lesson

  function restore(id: string): void {
    if (findCardById(present, id) || findCardOfComponent(present, id)) return
    const found = find(id)
    if (!found || found.removedBy === page) return
    const { message } = found
    // The card that it lies on, or below, may be gone, too.
    for (const holder of writtenOn(message)) restore(holder)
    if (findRefusal(present, message)) return
    restored.push(found)
    present = applyLessonMessage(present, message)
  }

  function find(id: string): Restored | undefined {
    const sql = 'SELECT page, content FROM lesson_removed WHERE lesson_id = ? ORDER BY revision DESC'
    for (const { page: removedBy, content } of db.all<{ page: string; content: string }>(sql, lesson.id)) {
      // Ids are long: a text that holds one nearly always names it.
      const messages: LessonMessage[] = content.includes(id) ? JSON.parse(content) : []
      const message = messages.find((one) => brings(one, id))
      if (message) return { message, removedBy }
    }
    return undefined
  }

  // Of a copied card the page may show the copy already, and write on it.
  for (const id of sent.type === 'cardClone' ? [sent.data.id] : writtenOn(sent)) restore(id)
  return restored
}

function brings({ type, data }: LessonMessage, id: string): boolean {
  if (type === 'componentCreate') return data.component.id === id
  if (type !== 'cardCreate') return false
  const { card } = data
  const cards = [card, ...(card.tracks ?? [])]
  return cards.some((one) => one.id === id || one.components?.some((component) => component.id === id))
}
