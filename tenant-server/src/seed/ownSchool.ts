import { generateHouseId } from '#foundation/users/houseIds.ts'
import { ROLE_IDS } from '../auth/roles.ts'
import { addUser, findUserByLogin } from '../auth/users.ts'
import { isPasswordElsewhere } from '../resources/authProviders/storedProviders.ts'
import { renameSchool } from '../resources/configuration/school.ts'
import { newResetLink } from '../resources/passwordReset/passwordReset.ts'
import type { Store } from '../store/Store.ts'

export const FIRST_ADMINISTRATOR = 'admin'

/** What a store holds. */
export function findContents(db: Store): 'nothing' | 'own school' | 'demo' {
  if (db.one('SELECT 1 FROM founder')) return 'own school'
  return db.one('SELECT 1 FROM account') ? 'demo' : 'nothing'
}

/** Begins a school in an empty store, with one administrator who has no password yet. */
export function foundSchool(db: Store, name: string): void {
  const id = generateHouseId()
  db.together(() => {
    renameSchool(db, name)
    addUser(db, {
      id,
      login: FIRST_ADMINISTRATOR,
      type: 'STAFF',
      firstName: 'School',
      lastName: 'Administrator',
      roleIds: [ROLE_IDS.ADMINISTRATOR],
      password: null,
      termsAcceptedAt: null,
    })
    db.run('INSERT INTO founder (account_id) VALUES (?)', id)
  })
}

/** Where the first administrator chooses a password, for as long as there is none. Earlier links end with it. */
export function inviteFounder(db: Store, home: string, now: number): string | undefined {
  const founder = db.value<string>('SELECT id FROM account JOIN founder ON account_id = id WHERE password IS NULL')
  if (!founder) return undefined
  db.run('DELETE FROM password_reset WHERE account_id = ?', founder)
  return newResetLink(db, founder, now, home)
}

/**
 * Where a user chooses a new password: the operator's way to let an administrator in again. It leads in nobody whose
 * password the school's directory checks.
 */
export function newWayIn(db: Store, login: string, home: string, now: number): string | undefined {
  const user = findUserByLogin(db, login)
  return user?.isActive && !isPasswordElsewhere(db, user) ? newResetLink(db, user.id, now, home) : undefined
}

export function listAdministrators(db: Store): string[] {
  const sql =
    'SELECT login FROM account JOIN account_role ON account_id = id AND role_id = ? WHERE is_active ORDER BY 1'
  return db.values<string>(sql, ROLE_IDS.ADMINISTRATOR)
}
