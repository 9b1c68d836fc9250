import { refusal } from '../../../http/refusal.ts'
import type { Store } from '../../../store/Store.ts'
import { countActivityBytes } from '../../learningActivities/records.ts'
import { countNoteBytes } from '../../notebooks/records.ts'
import type { Actor, Entry } from './Entry.ts'
import { idsBelow } from './tree.ts'

/** Entries in a student's drive, and bytes of what describes them: to list or delete them keeps everybody else waiting. */
export const STUDENT_ROOM = { entries: 5000, descriptions: 2_000_000 }

/** Bytes of the notebooks and activities that a student deletes at once: as many as they may copy at once. */
const LONGEST_DELETED = 60_000_000

const full = () => refusal(409, 'error.drive.full')

export function checkRoomForEntry(db: Store, { rootId }: Pick<Entry, 'rootId'>): void {
  const sql = 'SELECT count(*) FROM drive_entry WHERE root_id = ? AND deleted = 0'
  if (db.value<number>(sql, rootId)! >= STUDENT_ROOM.entries) throw full()
}

/** What has become no longer may stay. */
export function checkRoomForDescription(db: Store, { rootId, properties }: Entry, before: Entry): void {
  const lengthOf = (described: object) => Buffer.byteLength(JSON.stringify(described))
  const added = lengthOf(properties) - lengthOf(before.properties)
  if (added <= 0) return
  const sql = 'SELECT total(octet_length(properties)) FROM drive_entry WHERE root_id = ? AND deleted = 0'
  if (db.value<number>(sql, rootId)! + added > STUDENT_ROOM.descriptions) throw full()
}

/**
 * What is deleted is first written anew, for the day in which it can come back, and everybody waits meanwhile. One by one all
 * of it can go.
 */
export function checkDeletion({ db, user }: Actor, entries: readonly Entry[]): void {
  if (user.type !== 'STUDENT') return
  const ids = entries.flatMap((entry) => idsBelow(db, entry))
  const kept = JSON.stringify(ids)
  const isLong = ids.length > 1 && countNoteBytes(db, kept) + countActivityBytes(db, kept) > LONGEST_DELETED
  if (isLong) throw refusal(409, 'error.request.too.large')
}
