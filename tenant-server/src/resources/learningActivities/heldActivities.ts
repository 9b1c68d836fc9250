import type { Store } from '../../store/Store.ts'
import { type CopyOptions, copyEntry } from '../drive/core/copyEntry.ts'
import { type Actor, type Entry, isFolder } from '../drive/core/Entry.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { holds } from '../drive/core/rightsOf.ts'
import { selectEntries } from '../drive/core/rows.ts'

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
 * Gives a fresh frozen lesson activities of its own, so that their author can neither change nor delete what others
 * have taken. They outlive a republishing, as the copies of the lesson go on naming them.
 */
export function freezeActivities(actor: Actor, lesson: Entry, copying: CopyOptions): void {
  replaceByCopies(actor, lesson, listHeldActivities(actor.db, lesson), copying)
}

/**
 * Puts copies of other people's activities beside a lesson that the user has just copied into a folder, or its cards
 * would lose them when those people delete theirs. What is protected, bought or frozen stays where it is.
 */
export function adoptActivities(actor: Actor, lesson: Entry): Entry {
  const folder = findEntry(actor.db, lesson.parentId ?? '')
  if (!folder || !isFolder(folder) || lesson.protected || lesson.fromProduct !== null) return lesson
  const foreign = listHeldActivities(actor.db, lesson).filter(
    (activity) => !holds(actor, activity) && activity.place !== null && !activity.protected && !activity.fromProduct,
  )
  replaceByCopies(actor, lesson, foreign, { trustedParent: folder, trustedSource: true })
  return lesson
}

function replaceByCopies(actor: Actor, lesson: Entry, activities: Entry[], copying: CopyOptions): void {
  const { db } = actor
  for (const activity of activities) {
    const ids = [activity.objectId, copyEntry(actor, activity, copying).objectId, lesson.objectId] as const
    const [before, after, lessonId] = ids
    db.run(
      'UPDATE component SET content = replace(content, ?, ?) WHERE card_id IN (SELECT id FROM card WHERE lesson_id = ?)',
      ...ids,
    )
    db.run(
      'UPDATE lesson_activity SET activity_id = ? WHERE activity_id = ? AND lesson_id = ?',
      after,
      before,
      lessonId,
    )
    db.run('UPDATE lesson SET revision = revision + 1 WHERE id = ?', lessonId)
  }
}
