import type { PermissionCode } from '#foundation/constants/PERMISSION_CODES.ts'
import { POSSIBLE_PERMISSIONS } from '#foundation/constants/PERMISSION_CODES.ts'
import { cleanName } from '../http/cleanName.ts'
import type { Store } from '../store/Store.ts'
import { withFlags } from '../store/withFlags.ts'
import { foldLogin } from './foldLogin.ts'
import { ROLE_IDS } from './roles.ts'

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
  /** An inactive account keeps its work, but has no way in. */
  isActive: boolean
  userIsPublisher: boolean
  /** Signs in at an outside provider, or with the password of the school's directory. */
  externallyAuthorized: boolean
  /** Those of the roles and the account's own, without those that are withheld. */
  permissions: readonly PermissionCode[]
}

const FLAGS = ['isActive', 'userIsPublisher', 'externallyAuthorized'] as const

interface UserRow {
  type: UserType
  termsAcceptedAt: number | null
  /** Codes with commas between them. */
  permissions: string
}

/** The permissions of the row `account`, as a column `code`. */
export const HELD_PERMISSIONS = `
  SELECT code FROM account_role JOIN role_permission USING (role_id) WHERE account_id = account.id
  UNION SELECT code FROM account_permission WHERE account_id = account.id
  EXCEPT SELECT code FROM account_exclude WHERE account_id = account.id`

/** Holds for the accounts to which nobody can sign in, such as those of a class list that a teacher has typed. */
export const HAS_NO_SIGN_IN = `(password IS NULL AND NOT is_external
  AND NOT EXISTS (SELECT 1 FROM provider_identity WHERE account_id = account.id))`

const COLUMNS = `account.id, login, type, first_name AS firstName, middle_name AS middleName, last_name AS lastName,
  terms_accepted_at AS termsAcceptedAt, is_active AS isActive, is_publisher AS userIsPublisher,
  is_external AS externallyAuthorized, (SELECT coalesce(group_concat(code), '') FROM (${HELD_PERMISSIONS})) AS permissions`

export function findUser(db: Store, id: string): User | undefined {
  return toUser(db.one<UserRow>(`SELECT ${COLUMNS} FROM account WHERE id = ?`, id))
}

export function findEmail(db: Store, id: string): string | undefined {
  return db.value<string | null>('SELECT email FROM account WHERE id = ?', id) || undefined
}

/** Of accounts from before that differ only in case or form, the one that is written like this. */
export function findUserByLogin(db: Store, login: string): User | undefined {
  const sql = `SELECT ${COLUMNS} FROM account WHERE folded_login = ?
    ORDER BY login = ? COLLATE BINARY DESC, login = ? DESC, id LIMIT 1`
  return toUser(db.one<UserRow>(sql, foldLogin(login), login, login))
}

/** Whether anybody else has a user name that counts as the same. */
export function isLoginOfAnother(db: Store, login: string, userId = ''): boolean {
  return db.one('SELECT 1 FROM account WHERE folded_login = ? AND id <> ?', foldLogin(login), userId) !== undefined
}

export function setLogin(db: Store, userId: string, login: string): void {
  db.run('UPDATE account SET login = ?, folded_login = ? WHERE id = ?', login.normalize(), foldLogin(login), userId)
}

/** Where an account's permissions come from. */
export interface Grants {
  roleIds: readonly string[]
  includes: readonly PermissionCode[]
  excludes: readonly PermissionCode[]
}

/** Unless it says otherwise it is active, and has the role of its type. */
export interface NewUser
  extends Pick<User, 'id' | 'login' | 'type' | 'firstName' | 'lastName'>,
    Partial<Pick<User, (typeof FLAGS)[number]> & Grants> {
  /** As `hashPassword` gives it; whoever has none can't sign in with one. */
  password: string | null
  email?: string
  termsAcceptedAt: number | null
}

/** People call themselves what they like where they also sign in, such as at Google. */
export function addUser(db: Store, user: NewUser): void {
  const { roleIds = [ROLE_IDS[user.type]], includes = [], excludes = [] } = user
  const { isActive = true, userIsPublisher = false, externallyAuthorized = false } = user
  db.together(() => {
    db.run(
      `INSERT INTO account (id, login, folded_login, type, first_name, last_name, password, email, terms_accepted_at,
         updated_at, is_active, is_publisher, is_external)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
      ...[user.id, user.login.normalize(), foldLogin(user.login), user.type],
      ...[cleanName(user.firstName), cleanName(user.lastName), user.password, user.email ?? null],
      ...[user.termsAcceptedAt, user.termsAcceptedAt ?? Date.now()],
      ...[isActive, userIsPublisher, externallyAuthorized].map(Number),
    )
    setGrants(db, user.id, { roleIds, includes, excludes })
  })
}

export function setGrants(db: Store, userId: string, { roleIds, includes, excludes }: Grants): void {
  const lists = { account_role: roleIds, account_permission: includes, account_exclude: excludes }
  for (const [table, values] of Object.entries(lists)) {
    db.run(`DELETE FROM ${table} WHERE account_id = ?`, userId)
    for (const value of new Set(values)) db.run(`INSERT INTO ${table} VALUES (?, ?)`, userId, value)
  }
}

/** Notes whether somebody wants mails with tips, unless a later decision is known. */
export function setEmailOptIn(db: Store, userId: string, wanted: boolean, decidedAt: number): boolean {
  const sql = 'UPDATE account SET email_opt_in = ?, email_opt_in_at = ? WHERE id = ? AND email_opt_in_at <= ?'
  return db.run(sql, Number(wanted), decidedAt, userId, decidedAt) > 0
}

function toUser(row: UserRow | undefined): User | undefined {
  if (!row) return undefined
  const { termsAcceptedAt, ...user } = row
  const held = row.permissions.split(',')
  return {
    ...withFlags<User>(user, ...FLAGS),
    termsAccepted: termsAcceptedAt !== null,
    permissions: POSSIBLE_PERMISSIONS[row.type].filter((code) => held.includes(code)),
  }
}
