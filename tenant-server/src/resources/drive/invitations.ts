import type { Store } from '../../store/Store.ts'
import type { Entry, Reader } from './core/Entry.ts'

/** Staff read what a colleague has sent them by mail. */
export function invitedByMail({ db, user }: Reader, entry: Entry) {
  return user && db.one('SELECT 1 FROM drive_invitation WHERE entry_id = ? AND account_id = ?', entry.id, user.id)
    ? {}
    : undefined
}

export function hasInvitations(db: Store, entry: Entry): boolean {
  return !!db.one('SELECT 1 FROM drive_invitation WHERE entry_id = ?', entry.id)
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
