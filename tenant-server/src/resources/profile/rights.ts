import type { User } from '../../auth/users.ts'
import type { FileReader } from '../files/grounds.ts'

/** Students have no public page. */
export function hasPublicProfile(owner: User | undefined): owner is User {
  return owner?.type === 'STAFF' && owner.isActive
}

/** Address and user name are for their owner, and for those who keep the school's accounts. */
export function mayReadExtendedProfile(reader: User | null, owner: User): boolean {
  return reader !== null && (reader.id === owner.id || reader.permissions.includes('USER_MANAGE'))
}

/** The ground on which everybody reads the banner of a publisher's page. */
export function isShownBanner({ db }: FileReader, fileId: string): boolean {
  const sql = 'SELECT 1 FROM profile JOIN account ON id = account_id WHERE banner_id = ? AND is_active AND is_publisher'
  return Boolean(db.one(sql, fileId))
}
