/*
 * Reads roles from the store with their permissions and number of holders. Finding one role goes
 * through the full list, so both ways give records of the same shape.
 */
import type { RoleRecord } from '../../../contract/setup.ts'
import { ROLE_IDS } from '../../auth/roles.ts'
import type { Store } from '../../store/Store.ts'
import { found } from '../users/entityLists.ts'
import { toPermissions } from './permissionGroups.ts'

/**
 * The subqueries count and collect for each role by itself, so roles without holders or
 * permissions are still listed, with 0 and an empty array. Whether a role is fixed isn't stored
 * but follows from its id.
 */
export function listRoles(db: Store): RoleRecord[] {
  return db
    .all<{ id: string; name: string; lastUpdatedOn: number; userCount: number; codes: string }>(
      `SELECT id, name, updated_at AS lastUpdatedOn,
         (SELECT count(*) FROM account_role WHERE role_id = id) AS userCount,
         (SELECT json_group_array(code) FROM role_permission WHERE role_id = id) AS codes
       FROM role ORDER BY name_key(name)`,
    )
    .map(({ codes, ...role }) => ({
      ...role,
      objectType: 'ROLE',
      apiType: 'role',
      isFixed: Object.values<string>(ROLE_IDS).includes(role.id),
      permissions: toPermissions(JSON.parse(codes)),
    }))
}

export const requireRole = (db: Store, id: string): RoleRecord => found(listRoles(db).find((role) => role.id === id))

/**
 * Gives only codes that toPermissions recognised, which may be fewer than are stored.
 */
export const codesOf = ({ permissions }: RoleRecord) => permissions.map(({ id }) => id)
