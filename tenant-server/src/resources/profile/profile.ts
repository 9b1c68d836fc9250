import { z } from 'zod'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { findUser, setEmailOptIn, type User } from '../../auth/users.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import { scalePicture } from '../files/scalePicture.ts'
import { drawCode } from '../sessions/newCode.ts'
import { describePublicProfile } from './describePublicProfile.ts'
import { readProfileRow, setProfileColumn, toOwnProfile } from './records.ts'
import { STOCK_AVATARS } from './STOCK_AVATARS.ts'
import { PROFILE_FIELDS, saveProfile } from './saveProfile.ts'

/** Enough for a picture of a face. Other pages load it with every list of people. */
const LARGEST_PICTURE = 400_000
/** In pixels of the longer side. */
const [FACE, LOGO] = [512, 1024]
const CONNECT_CODE_LENGTH = 8

export const profile = resource({
  /** The caller's own profile; without an id it is meant too. */
  'GET /profile/:globalId': {
    access: 'signed-in',
    answer: ({ db, user, params }) => {
      checkOwn(user, params.globalId)
      return toOwnProfile(db, user)
    },
  },
  'GET /profile/public/:globalId': {
    access: 'public',
    answer: (call) => describePublicProfile(call, call.params.globalId),
  },
  'POST /profile/save': {
    access: 'staff',
    body: PROFILE_FIELDS,
    answer: (call) => {
      const { db, user } = call
      const { globalId, ...change } = call.body
      checkOwn(user, globalId)
      saveProfile(call, change)
      return toOwnProfile(db, findUser(db, user.id)!)
    },
  },
  'POST /profile/saveEmailOptIn': {
    access: 'staff',
    body: { optIn: z.boolean() },
    answer: ({ db, user, body, now }) => {
      // An imported decision may be dated after today, and still be older than this one.
      db.run('UPDATE account SET email_opt_in_at = min(email_opt_in_at, ?) WHERE id = ?', now, user.id)
      setEmailOptIn(db, user.id, body.optIn, now)
    },
  },

  'GET /profile/avatar/stock': {
    access: 'signed-in',
    answer: () => STOCK_AVATARS,
  },
  /** The body is the address of a stock picture. Any other would have those who see it fetch from there. */
  'PUT /profile/avatar/:globalId': {
    access: 'signed-in',
    answer: ({ db, user, params, text }) => {
      checkOwn(user, params.globalId)
      const isNone = text === '""'
      if (!isNone && !STOCK_AVATARS.includes(text)) throw refusal(400, 'error.invalid.request')
      setAvatar(db, user, isNone ? null : text)
    },
  },
  /** The body is the picture itself as a data address. */
  'PUT /profile/avatar/custom/:globalId': {
    access: 'signed-in',
    answer: async ({ db, user, params, text }) => {
      checkOwn(user, params.globalId)
      const picture = await readPicture(text, FACE)
      return () => setAvatar(db, user, picture)
    },
  },
  'DELETE /profile/avatar/:globalId': {
    access: 'signed-in',
    answer: ({ db, user, params }) => {
      checkOwn(user, params.globalId)
      setAvatar(db, user, null)
    },
  },
  'PUT /profile/logo': {
    access: 'staff',
    body: { logo: z.string() },
    answer: async ({ db, user, body }) => {
      if (!user.userIsPublisher) throw refusal(403, MESSAGE_KEYS.accessDenied)
      const picture = await readPicture(body.logo, LOGO)
      return () => setProfileColumn(db, user.id, 'logo', picture)
    },
  },
  'DELETE /profile/logo/:globalId': {
    access: 'staff',
    answer: ({ db, user, params }) => {
      checkOwn(user, params.globalId)
      setProfileColumn(db, user.id, 'logo', null)
    },
  },

  'GET /profile/connect/code': { access: 'staff', answer: ({ db, user }) => readProfileRow(db, user.id).connect_code },
  /** A code that there is already stays. */
  'POST /profile/connect/code': {
    access: 'staff',
    answer: ({ db, user }) => {
      const code = readProfileRow(db, user.id).connect_code ?? drawConnectCode(db)
      setProfileColumn(db, user.id, 'connect_code', code)
      return code
    },
  },
  'DELETE /profile/connect/code': {
    access: 'staff',
    answer: ({ db, user }) => {
      setProfileColumn(db, user.id, 'connect_code', null)
      return true
    },
  },
})

function checkOwn(user: User, globalId: string | undefined): void {
  if (globalId && globalId !== user.id) throw refusal(403, MESSAGE_KEYS.accessDenied)
}

function setAvatar(db: Store, user: User, picture: string | null): void {
  db.run('UPDATE account SET avatar = ? WHERE id = ?', picture, user.id)
}

/** The picture of a data address in pixels of our own: a small one may claim to be a huge one. */
async function readPicture(address: string, longerSide: number): Promise<string> {
  const isPicture =
    address.length <= LARGEST_PICTURE && /^data:image\/(jpeg|png|webp);base64,[A-Za-z0-9+/]+=*$/.test(address)
  const bytes = Buffer.from(isPicture ? address.slice(address.indexOf(',')) : '', 'base64')
  const scaled = isPicture && (await scalePicture(bytes, { longer: longerSide }))
  if (!scaled) throw refusal(400, 'error.invalid.request')
  return `data:${scaled.type};base64,${scaled.bytes.toString('base64')}`
}

function drawConnectCode(db: Store): string {
  const code = drawCode(CONNECT_CODE_LENGTH)
  return db.one('SELECT 1 FROM profile WHERE connect_code = ?', code) ? drawConnectCode(db) : code
}
