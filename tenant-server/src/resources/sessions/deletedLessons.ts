import { generateHouseId } from '#foundation/users/houseIds.ts'
import { findUser } from '../../auth/users.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { removeEntry } from '../drive/core/removeEntry.ts'
import { insertEntry, selectEntries } from '../drive/core/rows.ts'
import { subtreeOf } from '../drive/core/tree.ts'
import { findAllRunning, isPresented, presentedIdOf, type SessionCall, type SessionRow } from './records.ts'
import { isTaught } from './whoTeaches.ts'

/**
 * Before a lesson is deleted: while a session presents it, its content stays under a second entry, outside every tree and
 * nobody's, so that only the presenter's grant opens it. To all others it is gone.
 */
export function leaveToSessions(actor: Actor, lesson: Entry): void {
  const { db } = actor
  if (!isPresented(actor, lesson.objectId)) return
  const id = actor.newId()
  const { objectType, objectId, authorId, name, properties, hasAssessment, fromProduct, createdAt } = lesson
  insertEntry(db, {
    ...{ id, parentId: null, rootId: id, place: null, ownerId: null },
    ...{ objectType, objectId, authorId, name, properties, hasAssessment, fromProduct, createdAt },
    protected: lesson.protected,
  })
  const sql = 'INSERT INTO drive_file SELECT ?, file_id, is_cover FROM drive_file WHERE entry_id = ?'
  db.run(sql, id, lesson.id)
}

/** The classes before which items of the drive, or what lies in these folders, are presented now; null without a class. */
export function findAudiences(actor: Actor & SessionCall, entries: readonly Entry[]): (string | null)[] {
  const items = entries.flatMap((entry) => subtreeOf(actor.db, entry))
  const objectIds = new Set(items.map(({ objectId }) => objectId))
  return findAllRunning(actor.db, actor.now)
    .filter((session) => objectIds.has(presentedIdOf(session) ?? '') && isTaught(actor, session))
    .map(({ className }) => className)
}

/** Whether only sessions still keep it. */
export function isLeftToSessions({ db }: Pick<Actor, 'db'>, { objectId, place, ownerId, deleted }: Entry): boolean {
  if (deleted || place !== null || ownerId !== null) return false
  return selectEntries(db, 'entry.object_id = ? AND entry.deleted = 1', objectId).length > 0
}

/** The session presents its lesson no more. A deleted one goes with the last that did. */
export function dropDeletedLesson({ db, now }: Pick<SessionCall, 'db' | 'now'>, session: SessionRow): void {
  const lesson = findEntry(db, presentedIdOf(session) ?? '')
  if (!lesson || isPresented({ db, now }, lesson.objectId) || !isLeftToSessions({ db }, lesson)) return
  db.together(() => {
    const actor = { db, now, newId: generateHouseId, user: findUser(db, session.teacherId)! }
    removeEntry(actor, lesson, { trusted: true })
    // Whoever asks for the lesson is to find the entry that was deleted.
    db.run('DELETE FROM drive_entry WHERE id = ?', lesson.id)
  })
}
