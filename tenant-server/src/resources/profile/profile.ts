import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'

export const profile = resource({
  /** The caller's own profile; without an id it is meant too. */
  'GET /profile/:globalId': {
    access: 'signed-in',
    answer: ({ user, params }) => {
      if (params.globalId && params.globalId !== user.id) throw refusal(403, MESSAGE_KEYS.accessDenied)
      const { id, firstName, middleName, lastName } = user
      const displayName = `${firstName} ${lastName}`.trim()
      return { globalId: id, firstName, middleName, lastName, displayName, publicName: displayName, editable: true }
    },
  },
})
