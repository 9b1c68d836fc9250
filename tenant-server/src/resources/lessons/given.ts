import { findUser } from '../../auth/users.ts'
import type { Store } from '../../store/Store.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { countBytes } from './records.ts'

/** Notes the length of what a student's copy has from its teacher, who may have filled many cards by hand. */
export function noteGiven({ db, user }: Actor, original: Entry, copy: Entry): void {
  const isOfStudent = findUser(db, original.authorId ?? '')?.type === 'STUDENT'
  const isGiven = user.type === 'STUDENT' && !isOfStudent
  const bytes = isGiven ? countBytes(db, JSON.stringify([copy.id])) : readGiven(db, original.objectId)
  db.run('UPDATE lesson SET given = ? WHERE id = ?', bytes, copy.objectId)
}

/** The bytes of a lesson that its students have to answer for. */
export function countAdded(db: Store, { id, objectId }: Entry): number {
  return Math.max(0, countBytes(db, JSON.stringify([id])) - readGiven(db, objectId))
}

function readGiven(db: Store, lessonId: string): number {
  return db.value<number>('SELECT given FROM lesson WHERE id = ?', lessonId) ?? 0
}
