import { setTimeout } from 'node:timers/promises'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { REGISTRATION_REFUSALS } from '../../../contract/registration.ts'
import { findKnownBrowser, findOwner, rememberBrowser } from '../../auth/browsers.ts'
import { isDeviceToken } from '../../auth/deviceTokens.ts'
import { Guesses } from '../../auth/Guesses.ts'
import { checkPassword } from '../../auth/passwords.ts'
import { storedPassword } from '../../auth/setPassword.ts'
import { findUser, findUserByLogin, type User } from '../../auth/users.ts'
import { networkOf } from '../../http/networkOf.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import { Turns } from '../../work/Turns.ts'
import { workAs } from '../../work/workingFor.ts'
import { askDirectory, WRONG_PASSWORD } from '../authProviders/askDirectory.ts'
import { findDirectory } from '../authProviders/storedProviders.ts'
import { findWaitingSignUp } from '../registration/records.ts'

/** Whoever has failed this often waits before each further try. */
const SLOW_DOWN = { after: 5, wait: 1000 }

/**
 * Each is judged by the failures of those before it, so that many guesses at once don't slip through. Who is known here
 * doesn't wait behind strangers, none of those behind a crowd in another network, and nobody behind a directory that
 * doesn't answer.
 */
const TURNS = {
  password: { known: new Turns(2), strange: new Turns(2) },
  directory: { known: new Turns(4), strange: new Turns(4) },
}

export interface Credentials {
  userId: string
  password?: string
  deviceId?: string
  deviceAccessToken?: string
}

/** The user whom a password or a device's token proves. Unknown users take as long as wrong passwords. */
export async function checkCredentials(call: Call, credentials: Credentials): Promise<User> {
  const { userId, password = '', deviceId = '', deviceAccessToken } = credentials
  const user = deviceAccessToken
    ? proveDevice(call, userId, deviceId, deviceAccessToken)
    : await provePassword(call, userId, password)
  if (!user) throw refusal(401, MESSAGE_KEYS.badCredentials)
  return user
}

/** Nobody guesses a token, so a stale one is held against no one. */
function proveDevice({ db }: Call, login: string, deviceId: string, token: string): User | undefined {
  const user = findUserByLogin(db, login)
  return user && isDeviceToken(db, user.id, deviceId, token) ? user : undefined
}

async function provePassword(call: Call, login: string, password: string): Promise<User | undefined> {
  const meant = findUserByLogin(call.db, login)
  const browser = meant && findKnownBrowser(call, meant.id)
  const guesses = Guesses.atPassword(call, login, meant ? storedPassword(call.db, meant.id) : null, browser)
  const directory = meant?.externallyAuthorized ? findDirectory(call) : undefined
  const turns = TURNS[directory ? 'directory' : 'password'][browser ? 'known' : 'strange']
  const person = findOwner(call) ?? networkOf(call.address)
  const judge = async () => {
    if (guesses.areUsedUp) throw refusal(403, 'security.login.userLocked')
    const user = findUserByLogin(call.db, login)
    const doubt = directory
      ? await askDirectory(call.log, directory, user?.login ?? login, password)
      : !(await isPassword(call, login, password)) && WRONG_PASSWORD
    const isProven = !doubt
    if (isProven) guesses.forgive()
    else guesses.countFailure()
    // Who isn't known may have typed the password in the place of the name.
    if (doubt && user) call.log.add({ kind: 'account', text: `${doubt} "${user.login}" from ${call.address}` })
    if (isProven && user) workAs(user, () => rememberBrowser(call, user.id))
    if (isProven && !user && !directory) throw refusal(401, REGISTRATION_REFUSALS.notActivated)
    // The account may have been closed meanwhile.
    return isProven && user ? findUser(call.db, user.id) : undefined
  }

  if (guesses.failures >= SLOW_DOWN.after) await setTimeout(SLOW_DOWN.wait)
  if (!guesses.areCrowded) {
    // It may have become crowded while this one has waited.
    const judged = await turns.take(async () => (guesses.areCrowded ? undefined : { user: await judge() }), person)
    if (judged) return judged.user
  }
  await guesses.waitForTurn()
  return turns.take(judge, person)
}

/** One that is replaced while it is being checked proves nothing any more. */
async function isPassword(call: Call, login: string, password: string): Promise<boolean> {
  const read = () => {
    const user = findUserByLogin(call.db, login)
    return user ? storedPassword(call.db, user.id) : (findWaitingSignUp(call, 'login', login)?.password ?? null)
  }
  const stored = read()
  const isRight = await checkPassword(password, stored, call.settings.passwordCost, 'sign-in')
  return isRight && read() === stored
}
