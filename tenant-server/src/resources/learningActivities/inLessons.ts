import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { getStoredType } from '#lesson/model/storedForm.ts'
import type { Store } from '../../store/Store.ts'
import { type Copies, type CopyOptions, copyUsed } from '../drive/core/copyEntry.ts'
import { type Actor, type Entry, isFolder, liesNowhere, type Reader } from '../drive/core/Entry.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { freeName } from '../drive/core/freeName.ts'
import { putInto } from '../drive/core/moveEntry.ts'
import { removeEntry } from '../drive/core/removeEntry.ts'
import { leaveToOthers } from '../drive/core/restoreEntry.ts'
import { holds, rightsOf } from '../drive/core/rightsOf.ts'
import { selectEntries, writeEntry } from '../drive/core/rows.ts'
import { idsBelow } from '../drive/core/tree.ts'
import { findActivityIds, replaceActivityIds } from './activityIds.ts'
import { findReadableActivities } from './rights.ts'

const INK = getStoredType(COMPONENT_TYPE.SCRIBBLE)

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
       SELECT activity_id FROM lesson_activity
       WHERE lesson_id = ? AND activity_id IN (SELECT value FROM json_each(?)))`,
    objectId,
    JSON.stringify(listNamedOnCards(db, objectId)),
  )
}

/** A lesson's cards are looked through once, not for each activity: there may be a thousand, and megabytes of ink. */
function listNamedOnCards(db: Store, lessonId: string): string[] {
  const shown = db.values<string>(
    `SELECT component.content FROM card JOIN component ON card_id = card.id
     WHERE lesson_id = ? AND instr(component.content, '"learningActivityId"')`,
    lessonId,
  )
  return shown.flatMap(findActivityIds)
}

/** Those that lie in the lesson's own folder. */
export function listActivitiesBeside(db: Store, lesson: Entry): Entry[] {
  return listHeldActivities(db, lesson).filter(({ parentId }) => parentId !== null && parentId === lesson.parentId)
}

/**
 * The activities for a lesson's copy, so that no change of the original's reaches what it shows. Only the lessons that hold
 * them open them, until `adoptActivities`. Answers with the id to name for each.
 */
export function copyHeldActivities(actor: Actor, held: Entry[], copy: Entry, made: Copies): Map<string, string> {
  const terms = { fromProduct: copy.fromProduct ?? undefined, protect: copy.protected, made }
  return copyAsParts(actor, held, terms)
}

/** The same for a card that is copied to another lesson, whose entry is `target`. */
export function copyActivitiesOnCard(actor: Actor, original: Entry, card: Card, target: Entry): Card {
  const named = findActivityIds(JSON.stringify(card))
  const activities = listHeldActivities(actor.db, original).filter(({ objectId }) => named.includes(objectId))
  return withCopies(actor, target, card, activities)
}

/** What changes a lesson, with copies in the place of the activities that it brings and that could change under it. */
export function ownForeignActivities<Change extends object>(
  editor: Actor,
  lesson: Entry,
  change: Change,
  named = findActivityIds(JSON.stringify(change)),
): Change {
  if (named.length === 0) return change
  const held = findHeldByLesson(editor.db, lesson.objectId)
  const foreign = findReadableActivities(editor, named).filter(
    (activity) => !held.includes(activity.objectId) && isForeign(editor, lesson, activity),
  )
  return withCopies(editor, lesson, change, foreign)
}

/** Somebody else may change it at any time. In homework, so may its student in their own drive, once it is turned in. */
function isForeign(editor: Actor, lesson: Entry, activity: Entry): boolean {
  const isHomework = lesson.place === null && lesson.ownerId === null
  if (isHomework) return activity.rootId !== lesson.rootId && !liesNowhere(activity)
  return activity.place !== null && activity.ownerId !== lesson.ownerId && !holds(editor, activity)
}

function withCopies<Holder extends object>(actor: Actor, lesson: Entry, holder: Holder, activities: Entry[]): Holder {
  const ids = copyAsParts(actor, activities, { made: new Map() })
  for (const id of ids.values()) holdActivity(actor.db, lesson.objectId, id)
  putBeside(actor, lesson, [...ids.values()])
  return replaceActivityIds(holder, ids)
}

function copyAsParts(actor: Actor, activities: Entry[], terms: CopyOptions & { made: Copies }): Map<string, string> {
  return new Map(
    activities.map((activity) => {
      const id = copyUsed(actor, activity, { ...terms, outside: 'unowned' })
      actor.db.run('UPDATE learning_activity SET is_lesson_part = 1 WHERE id = ?', id)
      return [activity.objectId, id]
    }),
  )
}

/** Puts the activities of the lessons that the user has just copied beside them, where they can be edited. */
export function adoptActivities(actor: Actor, copied: Entry): Entry {
  const lessons = selectEntries(
    actor.db,
    `entry.id IN (SELECT value FROM json_each(?)) AND entry.object_type = 'LESSON' AND entry.link_to IS NULL
       AND EXISTS (SELECT 1 FROM lesson_activity WHERE lesson_id = entry.object_id)`,
    JSON.stringify(idsBelow(actor.db, copied)),
  )
  for (const lesson of lessons) {
    const held = listHeldActivities(actor.db, lesson)
    putBeside(
      actor,
      lesson,
      held.map(({ objectId }) => objectId),
    )
  }
  return copied
}

/** Those that lie nowhere yet go into the lesson's folder, if the user may add to it. */
function putBeside(actor: Actor, lesson: Entry, ids: string[]): void {
  const { db } = actor
  const folder = findEntry(db, lesson.parentId ?? '')
  if (!folder || !isFolder(folder) || !rightsOf(actor, folder).edit) return
  for (const id of ids) {
    const activity = findEntry(db, id)!
    const isItsOwn = liesNowhere(activity) && !isShownBesides(db, id, lesson)
    if (!isItsOwn || activity.protected || activity.fromProduct !== null) continue
    const name = freeName(db, folder, activity.name)
    writeEntry(db, { ...putInto(actor, activity, folder), name })
  }
}

/** Whether a lesson of somebody else shows it, too. */
function isShownBesides(db: Store, id: string, { ownerId }: Entry): boolean {
  const sql = `SELECT 1 FROM lesson_activity JOIN drive_entry ON object_id = lesson_id
    WHERE activity_id = ? AND link_to IS NULL AND deleted = 0 AND owner_id IS NOT ?`
  return db.one(sql, id, ownerId) !== undefined
}

export function findHeldByLesson(db: Store, lessonId: string): string[] {
  return db.values('SELECT activity_id FROM lesson_activity WHERE lesson_id = ?', lessonId)
}

/** Whether a lesson or a poll shows the activity. */
export function isOnCard(db: Store, id: string): boolean {
  if (db.one('SELECT 1 FROM poll_activity WHERE activity_id = ?', id)) return true
  const lessonIds = db.values<string>('SELECT lesson_id FROM lesson_activity WHERE activity_id = ?', id)
  return lessonIds.some((lessonId) => isOnCardOf(db, lessonId, id))
}

export function isOnCardOf(db: Store, lessonId: string, id: string): boolean {
  // To look through a lesson's ink takes long.
  const sql = `SELECT 1 FROM card JOIN component ON card_id = card.id
    WHERE lesson_id = ? AND component.type <> ? AND instr(component.content, ?)`
  return db.one(sql, lessonId, INK, `"learningActivityId":"${id}"`) !== undefined
}

/** Before an activity goes from its folder: while a lesson or a poll shows it, it lives on as a part of that. */
export function leaveToHolders(actor: Actor, activity: Entry): void {
  const { objectId, productId, revoked } = activity
  const isOffered = productId !== null && !revoked
  if (liesNowhere(activity) || isOffered || !isOnCard(actor.db, objectId)) return
  actor.db.run('UPDATE learning_activity SET is_lesson_part = 1 WHERE id = ?', objectId)
  leaveToOthers(actor, activity)
}

/**
 * Runs what removes a lesson or polls that have held these activities. Those that lie nowhere go along, unless another
 * lesson or poll holds them.
 */
export function releaseActivities(actor: Actor, held: string[], remove: () => void): void {
  remove()
  const unneeded = selectEntries(
    actor.db,
    // The plus keeps SQLite from looking through all that lies nowhere, as each student's folder of homework.
    `+entry.parent_id IS NULL AND entry.object_id IN (
       SELECT id FROM learning_activity WHERE is_lesson_part AND id IN (SELECT value FROM json_each(?))
         AND NOT EXISTS (SELECT 1 FROM lesson_activity WHERE activity_id = id)
         AND NOT EXISTS (SELECT 1 FROM poll_activity WHERE activity_id = id))`,
    JSON.stringify(held),
  )
  for (const activity of unneeded) removeEntry(actor, activity, { trusted: true })
}
