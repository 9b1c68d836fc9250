import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import type { User } from '../../auth/users.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { STOCK_AVATARS } from './STOCK_AVATARS.ts'

/** Enough for a picture of a face. Other pages load it with every list of people. */
const LARGEST_AVATAR = 400_000

export const profile = resource({
  /** The caller's own profile; without an id it is meant too. */
  'GET /profile/:globalId': {
    access: 'signed-in',
    answer: ({ db, user, params }) => {
      checkOwn(user, params.globalId)
      const { id, firstName, middleName, lastName } = user
      const displayName = `${firstName} ${lastName}`.trim()
      const { avatar, emailOptIn } = db.one<{ avatar: string | null; emailOptIn: number }>(
        'SELECT avatar, email_opt_in AS emailOptIn FROM account WHERE id = ?',
        id,
      )!
      return {
        globalId: id,
        firstName,
        middleName,
        lastName,
        displayName,
        publicName: displayName,
        avatarPath: avatar ?? '',
        emailOptIn: String(emailOptIn === 1),
        editable: true,
      }
    },
  },
  'GET /profile/avatar/stock': {
    access: 'signed-in',
    answer: () => STOCK_AVATARS,
  },
  /** The body is the picture itself as a data address. */
  'PUT /profile/avatar/custom/:globalId': {
    access: 'signed-in',
    answer: ({ db, user, params, text }) => {
      checkOwn(user, params.globalId)
      const isPicture = /^data:image\/(jpeg|png|webp);base64,[A-Za-z0-9+/]+=*$/.test(text)
      if (!isPicture || text.length > LARGEST_AVATAR) throw refusal(400, 'error.invalid.request')
      db.run('UPDATE account SET avatar = ? WHERE id = ?', text, user.id)
    },
  },
  'DELETE /profile/avatar/:globalId': {
    access: 'signed-in',
    answer: ({ db, user, params }) => {
      checkOwn(user, params.globalId)
      db.run('UPDATE account SET avatar = NULL WHERE id = ?', user.id)
    },
  },
})

function checkOwn(user: User, globalId: string): void {
  if (globalId && globalId !== user.id) throw refusal(403, MESSAGE_KEYS.accessDenied)
}
