import { resource } from '../../http/resource.ts'
import { rootOf } from './core/rootOf.ts'

export const drive = resource({
  /** The drives that a user can open, in groups: the user's own one comes first. */
  'POST /drive/menu': {
    access: 'signed-in',
    answer: (call) => [{ orvantaDrives: [{ id: rootOf(call).id, sourceType: 'user_drive' }] }],
  },
})
