import { nameKey } from '#foundation/locale/nameKey.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import { addEntry } from './core/addEntry.ts'
import { findParent } from './core/destination.ts'
import type { Actor, Entry } from './core/Entry.ts'
import * as members from './core/members.ts'

const IS_THEIRS = "object_type = 'MICRO_COMMUNITY' AND id IN (SELECT entry_id FROM drive_member WHERE account_id = ?)"

/** Makes a folder that a user has named. */
export function addFolder(actor: Actor, name: string, folderId?: string): Entry {
  requireFreeName(actor.db, name, 'parent_id = ?', findParent(actor, { folderId })!.id)
  return addEntry(actor, { objectType: 'CATEGORY', name, folderId })
}

export function addSharedFolder(actor: Actor, name: string): Entry {
  requireFreeName(actor.db, name, IS_THEIRS, actor.user.id)
  return members.addSharedFolder(actor, name)
}

/** Before a folder gets another name. */
export function checkNewName({ db, user }: Actor, folder: Entry, name: string): void {
  if (name === folder.name) return
  if (folder.parentId) requireFreeName(db, name, 'parent_id = ?', folder.parentId)
  else requireFreeName(db, name, IS_THEIRS, user.id)
}

/** The page may not know yet of a folder of that name: it was made in another window, or by an earlier press. */
function requireFreeName(db: Store, name: string, place: string, id: string): void {
  const sql = `SELECT 1 FROM drive_entry WHERE ${place} AND deleted = 0 AND is_folder = 1 AND sort_name = ? AND name = ?`
  if (db.one(sql, id, nameKey(name), name)) throw refusal(409, MESSAGE_KEYS.folderExists)
}
