/*
 * Serves the routes that list, search, save and delete roles. Reading is open to more permissions
 * than changing, which needs ROLE_CRUD. Both changes first load the stored role and check the
 * caller against the permissions it has now, and a save also checks those it would get. All
 * refusals of a save outside changeRights come before the first write, and the answer is read back
 * from the store.
 */
import { z } from 'zod'
import { PERMISSION_CODES } from '#foundation/constants/PERMISSION_CODES.ts'
import { type RoleRecord, SETUP_REFUSALS } from '../../../contract/setup.ts'
import { ROLE_IDS } from '../../auth/roles.ts'
import type { UserType } from '../../auth/users.ts'
import { id, loadedOn } from '../../http/fields.ts'
import { slicePage } from '../../http/paging.ts'
import type { Read } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import { noteSave } from '../saves/lastSaves.ts'
import { matching, searchQuery } from '../users/entityLists.ts'
import { type Administering, changeRights, checkKindOfRights, checkMayChange, checkMayGive } from '../users/rights.ts'
import { PERMISSION_GROUPS } from './permissionGroups.ts'
import { codesOf, listRoles, requireRole } from './records.ts'

/**
 * Whoever manages users needs to see roles too, without being able to change them.
 */
const READ = ['ROLE_READ', 'ROLE_CRUD', 'USER_MANAGE'] as const

/**
 * An absent list becomes an empty one. For a save that means a role without permissions, not one
 * left as it was.
 */
export const permissionCodes = z
  .array(z.object({ id: z.enum(PERMISSION_CODES) }))
  .max(200)
  .default([])

/**
 * A name of spaces is trimmed to nothing and still passes here; saveRole refuses it and points to
 * the field.
 */
const ROLE_FIELDS = {
  id: id.optional(),
  lastUpdatedOn: loadedOn,
  name: z.string().trim().max(100),
  permissions: permissionCodes,
}

/** Named sets of permissions. */
export const roles = resource({
  'POST /role/findAll': { access: READ, body: searchQuery, answer: ({ db, body }) => search(db, body) },
  'POST /role/search': { access: READ, body: searchQuery, answer: ({ db, body }) => search(db, body) },
  'POST /role/count': { access: READ, answer: ({ db }) => listRoles(db).length },
  'POST /role/details/find': { access: READ, body: { id }, answer: ({ db, body }) => requireRole(db, body.id) },
  'POST /role/roles/permissions/find': { access: READ, answer: ({ db }) => listRoles(db) },
  'POST /permission/details/find': { access: READ, answer: () => PERMISSION_GROUPS },
  'POST /role/save': { access: 'ROLE_CRUD', body: ROLE_FIELDS, answer: (call) => saveRole(call, call.body) },
  'POST /role/delete': {
    access: 'ROLE_CRUD',
    body: { id },
    answer: ({ db, user, body }) => {
      const role = requireRole(db, body.id)
      if (role.isFixed) throw refusal(409, SETUP_REFUSALS.fixedRole)
      // The caller's right to change this role is checked before its use is, so a refusal about
      // holders reaches only those who may change it.
      checkMayChange(user, codesOf(role))
      // A role must be taken from all its holders before it can be deleted.
      if (role.userCount > 0) throw refusal(409, SETUP_REFUSALS.roleInUse)
      return db.run('DELETE FROM role WHERE id = ?', role.id) > 0
    },
  },
})

/**
 * The search text is matched against the name alone, and the page is cut after matching.
 */
function search(db: Store, asked: Read<typeof searchQuery>) {
  const name = (role: RoleRecord) => role.name
  return slicePage(matching(listRoles(db), asked.searchString, name), asked, {
    sorts: { name, lastUpdatedOn: (role) => role.lastUpdatedOn },
  })
}

/**
 * Creates a role when no id is sent and otherwise replaces the stored one. An id that is sent must
 * exist, so callers can't choose the id of a new role.
 */
function saveRole(call: Administering, sent: Read<typeof ROLE_FIELDS>): RoleRecord {
  const { id: storedId, name, permissions } = sent
  const { db, user, now } = call
  const stored = storedId ? requireRole(db, storedId) : undefined
  const roleId = stored?.id ?? call.newId()
  const codes = permissions.map((permission) => permission.id)
  if (!name) throw refusal(400, 'config.permissions.validation.roleName').at('name')
  // Both the old and the new permissions are checked. With the new ones alone, a caller could
  // strip a role of rights beyond their own.
  if (stored) checkMayChange(user, codesOf(stored))
  checkMayGive(user, codes)
  // A fixed role keeps its name, but its permissions may still change.
  if (stored?.isFixed && name !== stored.name) throw refusal(409, SETUP_REFUSALS.fixedRole).at('name')
  // The role's own row is left out, so saving under an unchanged name is no conflict.
  if (db.one('SELECT 1 FROM role WHERE name = ? AND id <> ?', name, roleId))
    throw refusal(409, SETUP_REFUSALS.roleNameExists).at('name')
  // People who already have the role would get the new codes at once, so these must suit each type
  // of user among them.
  for (const type of typesOfHolders(db, roleId)) checkKindOfRights(type, codes)
  changeRights(call, () => {
    // Gets the time the page loaded the role and the time now stored, so it must run before the
    // row is overwritten.
    noteSave(call, roleId, sent.lastUpdatedOn, stored?.lastUpdatedOn)
    db.run(
      `INSERT INTO role (id, name, updated_at) VALUES (?, ?, ?)
       ON CONFLICT (id) DO UPDATE SET name = excluded.name, updated_at = excluded.updated_at`,
      ...[roleId, name, now],
    )
    // The permissions are replaced as a whole: a code that wasn't sent is gone afterwards.
    db.run('DELETE FROM role_permission WHERE role_id = ?', roleId)
    // The set keeps a code that was sent twice from being inserted twice.
    for (const code of new Set(codes)) db.run('INSERT INTO role_permission (role_id, code) VALUES (?, ?)', roleId, code)
  })
  return requireRole(db, roleId)
}

/** The roles of every school are for their kind of user, also while nobody has them. */
function typesOfHolders(db: Store, roleId: string): UserType[] {
  if (roleId === ROLE_IDS.STUDENT) return ['STUDENT']
  if (roleId === ROLE_IDS.STAFF || roleId === ROLE_IDS.ADMINISTRATOR) return ['STAFF']
  // For other roles the types come from the present holders. Without holders the list is empty and
  // no check of kind applies.
  return db.values<UserType>(
    'SELECT DISTINCT type FROM account JOIN account_role ON account_id = id AND role_id = ?',
    roleId,
  )
}
