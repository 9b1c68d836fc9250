import type { Store } from '../../store/Store.ts'
import type { Entry, Reader } from './core/Entry.ts'

/** Staff read what a colleague has sent them by mail. */
export function isInvited({ db, user }: Reader, { id }: Entry): boolean {
  return !!user && !!db.one('SELECT 1 FROM drive_invitation WHERE entry_id = ? AND account_id = ?', id, user.id)
}

/** Whether somebody can follow a link that needs a sign-in of staff. */
export function isOfStaff(db: Store, address: string): boolean {
  const sql = "SELECT 1 FROM account WHERE type = 'STAFF' AND is_active AND email = ? COLLATE NOCASE"
  return db.one(sql, address) !== undefined
}

/** Opens the entry to the staff who have this address. */
export function invite(db: Store, entry: Entry, address: string): void {
  db.run(
    `INSERT OR IGNORE INTO drive_invitation (entry_id, account_id)
     SELECT ?, id FROM account WHERE type = 'STAFF' AND email = ? COLLATE NOCASE`,
    entry.id,
    address,
  )
}

/** Somebody who was let in by a mail is shut out again; without an account, everybody. */
export function uninvite(db: Store, entry: Pick<Entry, 'id'>, accountId?: string): void {
  db.run(
    'DELETE FROM drive_invitation WHERE entry_id = ? AND account_id = coalesce(?, account_id)',
    entry.id,
    accountId ?? null,
  )
}

/** Whoever is taken out of a shared folder keeps no part of it by an earlier mail. */
export function uninviteFromAll(db: Store, folder: Entry, accountId: string): void {
  const sql =
    'DELETE FROM drive_invitation WHERE account_id = ? AND entry_id IN (SELECT id FROM drive_entry WHERE root_id = ?)'
  db.run(sql, accountId, folder.id)
}
