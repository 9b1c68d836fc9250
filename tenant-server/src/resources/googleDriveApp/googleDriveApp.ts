/*
 * Serves teachers who arrive from Google Drive: it tells whether a school has the app, signs them
 * in or out, and lists and makes items for a Google folder. The school's drive settings come from
 * `findDrive`, and routes that can't work without them use `requireDrive`, which refuses. The
 * callback comes before the rest: it signs the teacher in and saves the tokens with which the
 * later routes ask Google.
 */
import { z } from 'zod'
import { GOOGLE_DRIVE_APP_CONSTANTS } from '#drive/google/GOOGLE_DRIVE_APP_CONSTANTS.ts'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { MESSAGE_KEYS, WEB_ROOT } from '../../../contract/paths.ts'
import { PROVIDER_TYPE_IDS } from '../../../contract/setup.ts'
import { leave } from '../../auth/enter.ts'
import { Guesses } from '../../auth/Guesses.ts'
import { redirectTo } from '../../http/FileAnswer.ts'
import { line } from '../../http/fields.ts'
import { Refusal, refusal } from '../../http/refusal.ts'
import { type Call, resource } from '../../http/resource.ts'
import { cloudDrivesOf, isSignInOff, signInProvidersOf } from '../authProviders/storedProviders.ts'
import { entryName } from '../drive/fields.ts'
import { toRow } from '../drive/listEntries.ts'
import { askerFor, identifyAt, LOST_TOKEN } from '../drive/outside/cloudAccess.ts'
import { CLOUD_APIS } from '../drive/outside/cloudApis.ts'
import { saveConnection } from '../drive/outside/connections.ts'
import { enterAs, findKnownUser } from '../signInProviders/enterAs.ts'
import { createInGoogleFolder, fileTypesFor } from './createInGoogleFolder.ts'

const { GOOGLE_FOLDER_ID } = GOOGLE_DRIVE_APP_CONSTANTS
const LANDING = `${WEB_ROOT}#!/${ROUTES.GOOGLE_LANDING}`

/** The way in for teachers who come from their Google Drive. */
export const googleDriveApp = resource({
  /** The landing page of any school asks this of the one that a teacher names. */
  'GET /config/gdriveapp/enabled': { access: 'public', anyOrigin: true, answer: (call) => Boolean(findDrive(call)) },
  'GET /drive/google/landing': {
    access: 'public',
    answer: ({ origin }) => origin + LANDING,
  },
  /** For somebody who finds another teacher signed in: back to the start, with the same folder. */
  'GET /drive/google/logout': {
    access: 'public',
    onlyNavigation: true,
    query: { [GOOGLE_FOLDER_ID]: line.optional() },
    // This GET changes something, which is why the route takes navigation only. The folder id
    // comes from the query and is encoded, so that 'a/b' becomes 'a%2Fb' and stays one part of the
    // address.
    answer: (call) => {
      leave(call)
      const folderId = call.query[GOOGLE_FOLDER_ID]
      return redirectTo(folderId ? `${LANDING}/${GOOGLE_FOLDER_ID}=${encodeURIComponent(folderId)}` : LANDING)
    },
  },
  /** The school's name at a provider, which is no secret. The Google Drive app takes its own bare. */
  'POST /login/oauth/key': {
    access: 'public',
    body: { oauthProvider: line.toLowerCase(), usageType: z.literal('GDRIVEAPP').optional() },
    answer: (call) => {
      const { oauthProvider, usageType } = call.body
      // Here the answer is a plain string and a missing drive is refused; below, the answer is an
      // object, with null for a provider that the school doesn't have.
      if (usageType && oauthProvider === SOURCE_TYPES.GOOGLE_DRIVE) return requireDrive(call).clientKey
      // The body field is lowered already, so the stored name has to be lowered as well.
      const named = signInProvidersOf(call).find(({ provider }) => provider.toLowerCase() === oauthProvider)
      return { providerKey: named?.clientKey ?? null }
    },
  },
  /** Signs in whoever Google has given the code to, and connects their drive with it. */
  'POST /resource/gdriveapp/callback': {
    access: 'public',
    body: { code: z.string().max(4000), callbackUrl: z.string().max(2000).default(''), deviceId: line.optional() },
    answer: async (call) => {
      const { code, callbackUrl, deviceId } = call.body
      const drive = requireDrive(call)
      // A school can have the drive and still have switched off signing in with Google.
      if (isSignInOff(call.db, PROVIDER_TYPE_IDS.GOOGLE)) throw refusal(409, 'error.login.internal.error')
      const guesses = Guesses.at(call, 'provider sign-in')
      // Checked before the code goes to Google, so an asker who is locked out causes no request
      // there.
      if (guesses.areUsedUp) throw refusal(403, 'security.login.userLocked')
      await guesses.waitForTurn()
      const { tokens, identity } = await identifyAt(call, drive, code, callbackUrl).catch((error: unknown) => {
        // Only this refusal counts as a wrong guess; other failures, say of the network, use up no
        // tries. The error goes on to the caller either way.
        if (error instanceof Refusal && error.keys.includes(LOST_TOKEN)) guesses.countFailure()
        throw error
      })
      const user = findKnownUser(call.db, 'Google', identity)
      // Nobody is signed in yet, so the user just found is put into the call to own the
      // connection. Unknown, inactive and non-staff accounts get none here.
      if (user?.type === 'STAFF' && user.isActive) saveConnection({ ...call, user }, SOURCE_TYPES.GOOGLE_DRIVE, tokens)
      // The settings may have no entry for Google; `newAccounts` is then undefined.
      const { newAccounts } = call.settings.signInProviders.find(({ provider }) => provider === 'Google') ?? {}
      return enterAs(call, { provider: 'Google', newAccounts }, identity, { role: 'STAFF', deviceId }, tokens)
    },
  },
  'GET /drive/gdriveapp/accesstoken/valid': {
    access: 'staff',
    // Looks up the root folder merely to see whether Google still takes the token.
    answer: (call) =>
      CLOUD_APIS.GOOGLE_DRIVE.find(askerFor(call, requireDrive(call)), 'root').then(
        () => true,
        (error: unknown) => {
          // Only a rejected token means false. Other errors are passed on, so that an outage isn't
          // taken for a lost connection.
          if (error instanceof Refusal && error.keys.includes('error.invalid.oauthAccessToken')) return false
          throw error
        },
      ),
  },
  'GET /drive/google/file/types': { access: 'staff', answer: ({ user }) => fileTypesFor(user) },
  'POST /drive/google/create': {
    access: 'staff',
    body: { objectType: line, name: entryName, googleFolderId: line.optional() },
    answer: async (call) => {
      // The client's list of types is no protection, since a request can name any type; the same
      // rule is applied again before Google is asked.
      if (!fileTypesFor(call.user).includes(call.body.objectType)) throw refusal(403, MESSAGE_KEYS.accessDenied)
      return toRow(call, await createInGoogleFolder(call, askerFor(call, requireDrive(call)), call.body))
    },
  },
})

/**
 * Gives undefined where no Google drive is set up, which the public question turns into false.
 */
const findDrive = (call: Call) => cloudDrivesOf(call).find(({ provider }) => provider === 'GOOGLE_DRIVE')

function requireDrive(call: Call) {
  const drive = findDrive(call)
  if (!drive) throw refusal(403, MESSAGE_KEYS.accessDenied)
  return drive
}
