import { POSSIBLE_PERMISSIONS } from '#foundation/constants/PERMISSION_CODES.ts'
import type { Store } from '../store/Store.ts'
import { DEFAULT_PERMISSIONS } from './defaultPermissions.ts'

/** The roles that every school has. A new account gets the one of its type. */
export const ROLE_IDS = {
  STAFF: '7d1c0a52e6b34f0c8a41d5b9c2e7f301',
  STUDENT: '7d1c0a52e6b34f0c8a41d5b9c2e7f302',
  ADMINISTRATOR: '7d1c0a52e6b34f0c8a41d5b9c2e7f303',
} as const

const GRANTS = [
  [ROLE_IDS.STAFF, DEFAULT_PERMISSIONS.STAFF],
  [ROLE_IDS.STUDENT, DEFAULT_PERMISSIONS.STUDENT],
  [ROLE_IDS.ADMINISTRATOR, POSSIBLE_PERMISSIONS.STAFF],
] as const

/** Each is a basic of its own: a new default reaches older schools, and one that a school took away stays away. */
export const ROLE_BASICS = Object.fromEntries(
  GRANTS.flatMap(([roleId, codes]) =>
    codes.map((code) => [
      `role ${roleId} ${code}`,
      ({ db }: { db: Store }) =>
        void db.run('INSERT OR IGNORE INTO role_permission (role_id, code) VALUES (?, ?)', roleId, code),
    ]),
  ),
)
