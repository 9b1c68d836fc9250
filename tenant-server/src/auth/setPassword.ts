import type { Store } from '../store/Store.ts'
import { hashPassword } from './passwords.ts'

/** What a new password must be, as the forms say it too. */
export function isGoodPassword(password: string): boolean {
  return /^.{8,16}$/.test(password) && /[0-9]/.test(password)
}

/** Replaces a user's password. Whatever was signed in with the old one is signed out, on every device. */
export async function setPassword(db: Store, userId: string, password: string, cost: number): Promise<void> {
  const hash = await hashPassword(password, cost)
  db.together(() => {
    db.run('UPDATE account SET password = ? WHERE id = ?', hash, userId)
    db.run('DELETE FROM session WHERE account_id = ?', userId)
    db.run('DELETE FROM device_token WHERE account_id = ?', userId)
    db.run('DELETE FROM password_reset WHERE account_id = ?', userId)
  })
}
