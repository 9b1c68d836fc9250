import { setTimeout } from 'node:timers/promises'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { isDeviceToken } from '../../auth/deviceTokens.ts'
import { checkPassword } from '../../auth/passwords.ts'
import { findUserByLogin, type User } from '../../auth/users.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'

/** Failed tries within some minutes: a class shares no address with its teacher, a whole school may share one. */
const TRIES = { perAccount: 20, perAddress: 200 }
/** Whoever has failed this often waits before each further try. */
const SLOW_DOWN = { after: 5, wait: 1000 }

export interface Credentials {
  userId: string
  password?: string
  deviceId?: string
  deviceAccessToken?: string
}

/** The user whom a password or a device's token proves. Unknown users take as long as wrong passwords. */
export async function checkCredentials(call: Call, credentials: Credentials): Promise<User> {
  const { db, tries, address, now } = call
  const from = `sign-in from ${address}`
  const account = `${from} as ${credentials.userId.toLowerCase()}`
  if (!tries.begin(from, TRIES.perAddress, now)) throw refusal(403, 'security.login.userLocked')
  if (!tries.begin(account, TRIES.perAccount, now)) {
    // One program with an old password must not lock out everybody at its address.
    tries.takeBack(from)
    throw refusal(403, 'security.login.userLocked')
  }
  // Tries that are still under way don't count here: the programs of a computer may all sign in at once.
  const failures = `failed ${account}`
  if (tries.countOf(failures) >= SLOW_DOWN.after) await setTimeout(SLOW_DOWN.wait)

  const user = findUserByLogin(db, credentials.userId)
  const { password, deviceId, deviceAccessToken } = credentials
  const proven = deviceAccessToken
    ? user !== undefined && isDeviceToken(db, user.id, deviceId ?? '', deviceAccessToken)
    : await isPassword(call, user, password ?? '')
  if (!user || !proven) {
    tries.begin(failures, TRIES.perAccount, now)
    throw refusal(401, MESSAGE_KEYS.badCredentials)
  }
  tries.forget(account)
  tries.forget(failures)
  tries.takeBack(from)
  return user
}

/** One that is replaced while it is being checked proves nothing any more. */
async function isPassword(call: Call, user: User | undefined, password: string): Promise<boolean> {
  const stored = storedPassword(call, user)
  const isRight = await checkPassword(password, stored, call.settings.passwordCost)
  return isRight && storedPassword(call, user) === stored
}

function storedPassword({ db }: Call, user: User | undefined): string | null {
  if (!user) return null
  return db.one<{ password: string | null }>('SELECT password FROM account WHERE id = ?', user.id)?.password ?? null
}
