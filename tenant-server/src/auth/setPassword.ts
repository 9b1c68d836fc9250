import type { Call } from '../http/resource.ts'
import type { Store } from '../store/Store.ts'
import { checkPassword, hashPassword } from './passwords.ts'
import { findUser } from './users.ts'

/** Nobody goes back to one of their last passwords, the present one among them. */
const REMEMBERED = 5

type PasswordCall = Pick<Call, 'db' | 'log' | 'user' | 'address'>

/**
 * Replaces a user's password. Whatever was signed in with the old one is signed out, on every device. `checkStill` may
 * refuse at the last moment: hashing takes long enough for somebody else to set a password meanwhile.
 */
export async function setPassword(
  call: PasswordCall & Pick<Call, 'settings'>,
  userId: string,
  password: string,
  checkStill: () => void,
): Promise<void> {
  const hash = await hashPassword(password, call.settings.passwordCost)
  checkStill()
  storePassword(call.db, userId, hash)
  tellOfPassword(call, userId)
}

/** For whoever has to find out later how somebody else got into an account. */
export function tellOfPassword({ db, log, user, address }: PasswordCall, userId: string): void {
  const by = user ? `"${user.login}"` : 'a link'
  log.add({ kind: 'account', text: `"${findUser(db, userId)?.login}" has a new password by ${by} from ${address}` })
}

/** The same, for a password that is hashed already. */
export function storePassword(db: Store, userId: string, hash: string): void {
  db.together(() => {
    db.run(
      `INSERT INTO former_password (account_id, password)
       SELECT id, password FROM account WHERE id = ? AND password IS NOT NULL`,
      userId,
    )
    db.run(
      `DELETE FROM former_password WHERE account_id = ? AND number NOT IN (
         SELECT number FROM former_password WHERE account_id = ? ORDER BY number DESC LIMIT ?)`,
      userId,
      userId,
      REMEMBERED - 1,
    )
    db.run('UPDATE account SET password = ?, has_start_password = 0 WHERE id = ?', hash, userId)
    signOutEverywhere(db, userId)
  })
}

/** Ends all that would let a user in without the password. */
export function signOutEverywhere(db: Store, userId: string): void {
  for (const table of ['session', 'device_token', 'password_reset']) {
    db.run(`DELETE FROM ${table} WHERE account_id = ?`, userId)
  }
}

/** Notes that a user's password came with a list. A later list may replace it until somebody has chosen another. */
export function noteStartPassword(db: Store, userId: string): void {
  db.run('UPDATE account SET has_start_password = 1 WHERE id = ?', userId)
}

/** Whether nobody has chosen the user's password yet. */
export function takesStartPassword(db: Store, userId: string): boolean {
  return db.one('SELECT 1 FROM account WHERE id = ? AND (password IS NULL OR has_start_password)', userId) !== undefined
}

export function storedPassword(db: Store, userId: string): string | null {
  return db.value<string | null>('SELECT password FROM account WHERE id = ?', userId) ?? null
}

/** Whether a password is one of the user's last ones. */
export async function wasUsedBefore(db: Store, userId: string, password: string, cost: number): Promise<boolean> {
  const hashes = db.values<string>(
    `SELECT password FROM account WHERE id = ? AND password IS NOT NULL
     UNION ALL SELECT password FROM former_password WHERE account_id = ?`,
    userId,
    userId,
  )
  const matches = await Promise.all(hashes.map((stored) => checkPassword(password, stored, cost)))
  return matches.includes(true)
}
