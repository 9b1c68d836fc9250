import type { PermissionCode } from '#foundation/constants/PERMISSION_CODES.ts'
import type { Store } from '../store/Store.ts'

export type UserType = 'STAFF' | 'STUDENT'

/** Somebody with an account at this school. One id names the person, the account and the profile. */
export interface User {
  id: string
  /** The name that the user signs in with. */
  login: string
  type: UserType
  firstName: string
  middleName: string
  lastName: string
  termsAccepted: boolean
  permissions: readonly PermissionCode[]
}

interface UserRow extends Omit<User, 'termsAccepted' | 'permissions'> {
  termsAcceptedAt: number | null
  /** Codes with commas between them. */
  permissions: string
}

const COLUMNS = `account.id, login, type, first_name AS firstName, middle_name AS middleName, last_name AS lastName,
  terms_accepted_at AS termsAcceptedAt,
  (SELECT coalesce(group_concat(code), '') FROM account_permission WHERE account_id = account.id) AS permissions`

export function findUser(db: Store, id: string): User | undefined {
  return toUser(db.one<UserRow>(`SELECT ${COLUMNS} FROM account WHERE id = ?`, id))
}

export function findUserByLogin(db: Store, login: string): User | undefined {
  return toUser(db.one<UserRow>(`SELECT ${COLUMNS} FROM account WHERE login = ?`, login))
}

export interface NewUser extends Omit<User, 'termsAccepted' | 'middleName'> {
  /** As `hashPassword` gives it; whoever has none can't sign in with one. */
  password: string | null
  email?: string
  termsAcceptedAt: number | null
}

export function addUser(db: Store, user: NewUser): void {
  db.together(() => {
    db.run(
      `INSERT INTO account (id, login, type, first_name, last_name, password, email, terms_accepted_at)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?)`,
      user.id,
      user.login,
      user.type,
      user.firstName,
      user.lastName,
      user.password,
      user.email ?? null,
      user.termsAcceptedAt,
    )
    for (const code of user.permissions) {
      db.run('INSERT INTO account_permission (account_id, code) VALUES (?, ?)', user.id, code)
    }
  })
}

function toUser(row: UserRow | undefined): User | undefined {
  if (!row) return undefined
  const { termsAcceptedAt, permissions, ...user } = row
  // The codes were checked against the type when they were written.
  const codes = permissions.split(',').filter(Boolean) as PermissionCode[]
  return { ...user, termsAccepted: termsAcceptedAt !== null, permissions: codes }
}
