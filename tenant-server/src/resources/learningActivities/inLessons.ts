import type { Store } from '../../store/Store.ts'
import { copyEntry } from '../drive/core/copyEntry.ts'
import { type Actor, type Entry, isFolder, type Reader } from '../drive/core/Entry.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { moveEntry } from '../drive/core/moveEntry.ts'
import { removeEntry } from '../drive/core/removeEntry.ts'
import { holds } from '../drive/core/rightsOf.ts'
import { selectEntries } from '../drive/core/rows.ts'
import { uninvite } from '../drive/invitations.ts'
import { findReadableActivities } from './rights.ts'

/** Opens activities to a lesson's readers, as far as the editor reads them: naming an id must not open it. */
export function holdActivities(editor: Reader, lessonId: string, ids: Iterable<string>): void {
  for (const { objectId } of findReadableActivities(editor, ids)) holdActivity(editor.db, lessonId, objectId)
}

/** It asks for no right. */
export function holdActivity(db: Store, lessonId: string, id: string): void {
  db.run('INSERT OR IGNORE INTO lesson_activity SELECT id, ? FROM learning_activity WHERE id = ?', lessonId, id)
}

/** The activities that stand on a lesson's cards. They are entries of their own, which the cards only name. */
export function listHeldActivities(db: Store, { objectType, objectId }: Entry): Entry[] {
  if (objectType !== 'LESSON') return []
  return selectEntries(
    db,
    `entry.link_to IS NULL AND entry.deleted = 0 AND entry.object_id IN (
       SELECT activity_id FROM lesson_activity held WHERE lesson_id = ? AND EXISTS (
         SELECT 1 FROM card JOIN component ON card_id = card.id
         WHERE card.lesson_id = held.lesson_id AND instr(component.content, held.activity_id)))`,
    objectId,
  )
}

/**
 * Makes the activities for a lesson's copy, so that nobody else can change or delete what it shows. Only the lessons
 * that hold them open them. A duplicate beside its original shares the user's own. Answers with the id to name for each.
 */
export function copyHeldActivities(actor: Actor, original: Entry, copy: Entry): Map<string, string> {
  const terms = { fromProduct: copy.fromProduct ?? undefined, protect: copy.protected }
  const isBeside = copy.parentId !== null && copy.parentId === original.parentId
  const ids = new Map<string, string>()
  for (const activity of listHeldActivities(actor.db, original)) {
    if (isBeside && holds(actor, activity)) {
      ids.set(activity.objectId, activity.objectId)
      continue
    }
    const { objectId } = copyEntry(actor, activity, { ...terms, outside: 'unowned', trustedSource: true })
    actor.db.run('UPDATE learning_activity SET is_lesson_part = 1 WHERE id = ?', objectId)
    ids.set(activity.objectId, objectId)
  }
  return ids
}

/** Puts the activities of a lesson that the user has just copied into a folder beside it, where they can be edited. */
export function adoptActivities(actor: Actor, lesson: Entry): Entry {
  const { db, user } = actor
  const folder = findEntry(db, lesson.parentId ?? '')
  if (!folder || !isFolder(folder)) return lesson
  for (const activity of listHeldActivities(db, lesson)) {
    if (holds(actor, activity) || activity.protected || activity.fromProduct !== null) continue
    db.run('UPDATE learning_activity SET is_lesson_part = 0 WHERE id = ?', activity.objectId)
    db.run('UPDATE drive_entry SET owner_id = ? WHERE id = ?', user.id, activity.id)
    moveEntry(actor, activity.id, folder.id)
  }
  return lesson
}

export function findHeldByLesson(db: Store, lessonId: string): { id: string }[] {
  return db.all('SELECT activity_id AS id FROM lesson_activity WHERE lesson_id = ?', lessonId)
}

/** Whether a lesson or a poll shows the activity. */
export function isOnCard(db: Store, id: string): boolean {
  const sql = `SELECT 1 FROM lesson_activity held JOIN card ON card.lesson_id = held.lesson_id
      JOIN component ON card_id = card.id WHERE activity_id = ? AND instr(component.content, activity_id)
    UNION ALL SELECT 1 FROM poll_activity WHERE activity_id = ?`
  return db.one(sql, id, id) !== undefined
}

/** Before an activity goes from its folder: while a lesson or a poll shows it, it lives on as a part of that. */
export function leaveToHolders(db: Store, { id, objectId, place, productId, revoked }: Entry): void {
  const isOffered = productId !== null && !revoked
  if (place === null || isOffered || !isOnCard(db, objectId)) return
  uninvite(db, { id })
  db.run('UPDATE learning_activity SET is_lesson_part = 1 WHERE id = ?', objectId)
  db.run(
    `UPDATE drive_entry SET parent_id = NULL, root_id = id, place = NULL, owner_id = NULL, shelf_id = NULL,
       sharing = 'PRIVATE' WHERE id = ?`,
    id,
  )
}

/**
 * Runs what removes a lesson or polls that have held these activities. Those that lie in no drive go along, unless another
 * lesson or poll holds them.
 */
export function releaseActivities(actor: Actor, held: { id: string }[], remove: () => void): void {
  remove()
  const unneeded = selectEntries(
    actor.db,
    `entry.object_id IN (
       SELECT id FROM learning_activity WHERE is_lesson_part AND id IN (SELECT value ->> 'id' FROM json_each(?))
         AND NOT EXISTS (SELECT 1 FROM lesson_activity WHERE activity_id = id)
         AND NOT EXISTS (SELECT 1 FROM poll_activity WHERE activity_id = id))`,
    JSON.stringify(held),
  )
  for (const activity of unneeded) removeEntry(actor, activity, { trusted: true })
}
