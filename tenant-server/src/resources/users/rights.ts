import type { PermissionCode } from '#foundation/constants/PERMISSION_CODES.ts'
import { POSSIBLE_PERMISSIONS } from '#foundation/constants/PERMISSION_CODES.ts'
import { SETUP_REFUSALS } from '../../../contract/setup.ts'
import { DEFAULT_PERMISSIONS } from '../../auth/defaultPermissions.ts'
import { findUser, HELD_PERMISSIONS, type User, type UserType } from '../../auth/users.ts'
import { refusal } from '../../http/refusal.ts'
import type { Means } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'

/** A request or a job of somebody who administers. */
export interface Administering extends Pick<Means, 'db' | 'bus' | 'newId' | 'settings'> {
  user: User
  now: number
}

export const READ_USERS = ['USER_READ', 'USER_MANAGE'] as const

/** What whoever manages accounts can give without having it. */
const ORDINARY = [...DEFAULT_PERMISSIONS.STAFF, ...POSSIBLE_PERMISSIONS.STUDENT]

const reaches = (user: User, codes: readonly PermissionCode[]) =>
  codes.every((code) => ORDINARY.includes(code) || user.permissions.includes(code))

export function checkMayGive(user: User, codes: readonly PermissionCode[]): void {
  if (!reaches(user, codes)) throw refusal(403, SETUP_REFUSALS.beyondOwnRights)
}

/** Who could change an account or a role that may do more could make its rights their own. */
export function checkMayChange(user: User, held: readonly PermissionCode[]): void {
  if (!reaches(user, held)) throw refusal(403, SETUP_REFUSALS.outranked)
}

export function outranks({ db, user }: Pick<Administering, 'db' | 'user'>, id: string): boolean {
  return !reaches(user, findUser(db, id)?.permissions ?? [])
}

export function checkKindOfRights(type: UserType, codes: readonly PermissionCode[]): void {
  if (!codes.every((code) => POSSIBLE_PERMISSIONS[type].includes(code)))
    throw refusal(400, SETUP_REFUSALS.wrongKindOfRight)
}

/** Carries out a change of accounts or roles, unless it would lock the school out, or out of something, for good. */
export function changeRights<Result>({ db, bus }: Pick<Means, 'db' | 'bus'>, change: () => Result): Result {
  const result = db.together(() => {
    const before = findKeepers(db)
    const changed = change()
    const after = findKeepers(db)
    if (after.safety < before.safety) throw refusal(409, SETUP_REFUSALS.lastAdministrator)
    if (before.held.some((code) => !after.held.includes(code))) throw refusal(409, SETUP_REFUSALS.lastHolder)
    return changed
  })
  // A connection knows its user as at its login. Who may still work comes back by itself.
  bus.cut(({ user }) => {
    if (!user) return false
    const present = findUser(db, user.id)
    return !present?.isActive || user.permissions.some((code) => !present.permissions.includes(code))
  })
  return result
}

interface Keepers {
  /** 2 with one who depends on no provider, 1 with any other, 0 without. */
  safety: number
  /** What only they can give again, once somebody has lost it. */
  held: PermissionCode[]
}

/** Those who manage accounts and roles. */
function findKeepers(db: Store): Keepers {
  const keepers = db
    .all<{ isExternal: number; codes: string }>(
      `SELECT is_external AS isExternal, (SELECT group_concat(code) FROM (${HELD_PERMISSIONS})) AS codes
       FROM account WHERE type = 'STAFF' AND is_active
         AND 2 = (SELECT count(*) FROM (${HELD_PERMISSIONS}) WHERE code IN ('USER_MANAGE', 'ROLE_CRUD'))`,
    )
    .map(({ isExternal, codes }) => ({ safety: 2 - isExternal, codes: codes.split(',') }))
  return {
    safety: Math.max(0, ...keepers.map(({ safety }) => safety)),
    held: POSSIBLE_PERMISSIONS.STAFF.filter(
      (code) => !ORDINARY.includes(code) && keepers.some(({ codes }) => codes.includes(code)),
    ),
  }
}
