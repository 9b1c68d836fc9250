/*
 * Gives tests an actor with which to call drive code directly, without a request. Type and
 * permissions matter only while the login has no account; an existing account is used as it is.
 */
import type { PermissionCode } from '#foundation/constants/PERMISSION_CODES.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { addUser, findUser, findUserByLogin, type UserType } from '../../auth/users.ts'
import type { Store } from '../../store/Store.ts'
import type { Actor } from './core/Entry.ts'

/** Somebody to call the core as: the account of that login, or a new one. */
export function actorFor(
  db: Store,
  login: string,
  type: UserType = 'STAFF',
  permissions: PermissionCode[] = ['LESSON_ACCESS'],
): Actor {
  let user = findUserByLogin(db, login)
  if (!user) {
    const id = generateHouseId()
    addUser(db, {
      id,
      login,
      type,
      roleIds: [],
      includes: permissions,
      firstName: login,
      lastName: 'Test',
      password: null,
      termsAcceptedAt: 1,
    })
    user = findUser(db, id)!
  }
  // The time is fixed at 08:00 UTC on 1 September 2026, as months count from 0.
  return { db, user, now: Date.UTC(2026, 8, 1, 8), newId: generateHouseId }
}
