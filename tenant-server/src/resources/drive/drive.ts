import { resource } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'

export const drive = resource({
  /** The drives that a user can open, in groups: the user's own one comes first. */
  'POST /drive/menu': {
    access: 'signed-in',
    answer: ({ db, user, newId }) => {
      // Whoever looks for the first time gets a drive.
      db.run('INSERT OR IGNORE INTO drive (account_id, root_id) VALUES (?, ?)', user.id, newId())
      return [{ orvantaDrives: [{ id: findRoot(db, user.id), sourceType: 'USER_DRIVE' }] }]
    },
  },
})

function findRoot(db: Store, userId: string): string | undefined {
  return db.one<{ root_id: string }>('SELECT root_id FROM drive WHERE account_id = ?', userId)?.root_id
}
