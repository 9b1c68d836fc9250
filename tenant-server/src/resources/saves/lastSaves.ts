import { MESSAGE_KEYS, REQUEST_HEADERS } from '../../../contract/paths.ts'
import { COLLEAGUES } from '../../auth/namesakes.ts'
import { refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import type { Reader } from '../drive/core/Entry.ts'

/** 0 for a record that was never saved again. */
export function savedOn(db: Store, recordId: string): number {
  return db.value<number>('SELECT saved_at FROM last_save WHERE record_id = ?', recordId) ?? 0
}

/** The record with the date of its last save, for a page that edits it. */
export function withDate<Saved extends { id: string }>(db: Store, record: Saved): Saved & { lastUpdatedOn: number } {
  return { ...record, lastUpdatedOn: savedOn(db, record.id) }
}

/**
 * Notes a save of the whole record. One that would undo a save which its sender hasn't seen is refused, until the sender
 * has agreed to replace that one. `seen` is the `lastUpdatedOn` that the sender has loaded; a record with a date of its
 * own gives that as `last`.
 */
export function noteSave(saver: Reader, recordId: string, seen?: number, last = savedOn(saver.db, recordId)): void {
  const { db, now, user, headers } = saver
  const replaced = Number(headers?.[REQUEST_HEADERS.replaced.toLowerCase()] ?? 0)
  if (seen !== undefined && last > Math.max(seen, replaced)) {
    throw refusal(409, MESSAGE_KEYS.savedMeanwhile).with({ lastUpdatedOn: last, lastUpdatedBy: saverOf(db, recordId) })
  }
  db.run('INSERT OR REPLACE INTO last_save VALUES (?, ?, ?)', recordId, now, user?.id ?? null)
}

/** A record as a page has it. Without a date it counts as read. */
export interface Seen {
  id: string
  lastUpdatedOn?: number
}

/** Refuses a deletion where one of the records that it takes was written, or came there, since its sender has read them. */
export function refuseUnseen(stored: readonly Seen[], seen: readonly Seen[]): void {
  const dates = new Map(seen.map(({ id, lastUpdatedOn = Infinity }) => [id, lastUpdatedOn]))
  const isUnseen = ({ id, lastUpdatedOn = 0 }: Seen) => lastUpdatedOn > (dates.get(id) ?? -1)
  if (stored.some(isUnseen)) throw refusal(409, MESSAGE_KEYS.changedSince)
}

function saverOf(db: Store, recordId: string): string | undefined {
  const sql = `WITH ${COLLEAGUES} SELECT coalesce(name, trim(first_name || ' ' || last_name)) AS name FROM last_save
    JOIN account ON id = account_id LEFT JOIN colleague USING (id) WHERE record_id = ?`
  return db.value<string>(sql, recordId)
}
