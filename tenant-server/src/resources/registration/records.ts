import { foldLogin } from '../../auth/foldLogin.ts'
import { findUserByLogin } from '../../auth/users.ts'
import type { Call } from '../../http/resource.ts'

type Asking = Pick<Call, 'db' | 'now'>

const SIGN_UP_LASTS = 48 * 60 * 60_000

export interface SignUp {
  id: string
  login: string
  email: string
  firstName: string
  lastName: string
  /** None once it is activated. */
  password: string | null
  emailOptIn: number
  madeAt: number
}

const SELECT = `SELECT id, login, email, first_name AS firstName, last_name AS lastName, password,
  email_opt_in AS emailOptIn, made_at AS madeAt FROM sign_up WHERE made_at > ?`

/** The sign-up that holds a user name or an address while its link is still to be opened. */
export function findWaitingSignUp({ db, now }: Asking, field: 'login' | 'email', value: string): SignUp | undefined {
  const isMeant = field === 'login' ? 'fold_login(login) = ?' : 'email = ?'
  const sought = field === 'login' ? foldLogin(value) : value
  return db.one(`${SELECT} AND password IS NOT NULL AND ${isMeant}`, now - SIGN_UP_LASTS, sought)
}

export function findSignUpByKey({ db, now }: Asking, id: string, hashedKey: string): SignUp | undefined {
  return db.one(`${SELECT} AND id = ? AND key = ?`, now - SIGN_UP_LASTS, id, hashedKey)
}

/** It takes the place of an earlier one with the same address. */
export function addSignUp({ db, now }: Asking, signUp: Omit<SignUp, 'madeAt'>, hashedKey: string): void {
  const isOver = 'made_at <= ? OR (email = ? AND password IS NOT NULL)'
  db.run(`DELETE FROM sign_up WHERE ${isOver}`, now - SIGN_UP_LASTS, signUp.email)
  db.save(
    `INSERT INTO sign_up (id, key, login, email, first_name, last_name, password, email_opt_in, made_at)
     VALUES (@id, @hashedKey, @login, @email, @firstName, @lastName, @password, @emailOptIn, @now)`,
    { ...signUp, hashedKey, now },
  )
}

/** The sign-up that waits for `ownEmail` takes no name from whoever signs up again with that address. */
export function isNameTaken(asking: Asking, login: string, ownEmail = ''): boolean {
  if (findUserByLogin(asking.db, login)) return true
  const waiting = findWaitingSignUp(asking, 'login', login)
  return waiting !== undefined && waiting.id !== findWaitingSignUp(asking, 'email', ownEmail)?.id
}

/** Nobody has confirmed the address that a student gives, so it keeps no teacher out. */
export function isStaffAddress({ db }: Asking, email: string): boolean {
  return Boolean(db.one("SELECT 1 FROM account WHERE type = 'STAFF' AND email = ?", email))
}
