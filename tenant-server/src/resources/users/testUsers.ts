/*
 * Sets up people for the tests of accounts: staff and roles are made through the same routes that
 * an administrator uses, while ids are looked up directly in the database.
 */
import type { PermissionCode } from '#foundation/constants/PERMISSION_CODES.ts'
import type { RoleRecord, UserRecord } from '../../../contract/setup.ts'
import { type Ask, PASSWORD, type TestServer } from '../../testServer.ts'

export const asCodes = (...codes: PermissionCode[]) => codes.map((id) => ({ id }))

export const idOf = ({ db }: Pick<TestServer, 'db'>, login: string): string =>
  db.value<string>('SELECT id FROM account WHERE login = ?', login)!

/** A sign-in by password, which may fail. */
export async function trySignIn({ visitor }: Pick<TestServer, 'visitor'>, userId: string, password = PASSWORD) {
  // A fresh visitor for each try, so no earlier sign-in plays a part. The ask is returned even
  // after a refusal.
  const ask = visitor()
  return { ask, ...(await ask('POST /login/submit', { userId, password })) }
}

/** Has an administrator make a teacher with further permissions, and signs that teacher in. */
export async function addStaff(server: TestServer, admin: Ask, userName: string, ...codes: PermissionCode[]) {
  const user = { userName, emailAddress: `${userName}@school.example`, password: PASSWORD, confirmPassword: PASSWORD }
  // The codes come on top of the default role of new staff.
  const { id } = (await admin('POST /staff/save', { user, includes: asCodes(...codes) })).data as UserRecord
  const { ask } = await trySignIn(server, userName)
  // A new account hasn't accepted the terms yet, and its sign-in answers with an error until it
  // does.
  await ask('POST /user/acceptTermsAndConditions')
  return { id, ask }
}

export async function addRole(admin: Ask, name: string, ...codes: PermissionCode[]): Promise<RoleRecord> {
  return (await admin('POST /role/save', { name, permissions: asCodes(...codes) })).data as RoleRecord
}
