import type { Store } from '../store/Store.ts'
import { hashSecret, newSecret } from './secrets.ts'

/** The programs on one device sign in by themselves, so that each keeps a token of its own. */
const KEPT_PER_DEVICE = 5

/** Lets a program on a device sign in again without the password. */
export function grantDeviceToken(db: Store, userId: string, deviceId: string, now: number): string {
  const token = newSecret()
  db.together(() => {
    db.run(
      'INSERT INTO device_token (token, account_id, device_id, granted_at) VALUES (?, ?, ?, ?)',
      hashSecret(token),
      userId,
      deviceId,
      now,
    )
    db.run(
      `DELETE FROM device_token WHERE token IN (
         SELECT token FROM device_token WHERE account_id = ? AND device_id = ?
         ORDER BY granted_at DESC LIMIT -1 OFFSET ?)`,
      userId,
      deviceId,
      KEPT_PER_DEVICE,
    )
  })
  return token
}

export function endDeviceToken(db: Store, token: string): void {
  db.run('DELETE FROM device_token WHERE token = ?', hashSecret(token))
}

/** Whether the token was granted to this user on this device. A device's id alone proves nothing. */
export function isDeviceToken(db: Store, userId: string, deviceId: string, token: string): boolean {
  const found = db.one(
    'SELECT 1 FROM device_token WHERE token = ? AND account_id = ? AND device_id = ?',
    hashSecret(token),
    userId,
    deviceId,
  )
  return found !== undefined
}
