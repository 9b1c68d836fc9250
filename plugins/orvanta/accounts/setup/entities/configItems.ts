/*
 * Holds what the lists, forms and detail views share about users, roles and band sets: their
 * kinds, the right needed to change them, and their display names. The objectType of an item
 * selects the right and the title.
 */
import type { PermissionCode } from '#foundation/constants/PERMISSION_CODES.ts'
import { builtInName } from '#foundation/locale/builtInName.ts'
import { lang } from '#foundation/locale/lang.ts'
import { listNames } from '#foundation/locale/listNames.ts'
import type { BandSet, Named, Permission, RoleRecord, UserRecord } from '#tenant-server/contract/setup.ts'
import { nameOf } from '../page/parts.tsx'
import type { NodeType } from '../SETUP_CONSTANTS.ts'

export type ConfigItem = UserRecord | RoleRecord | BandSet
export type ItemKind = Pick<ConfigItem, 'objectType' | 'apiType'>

/** What each list of the browser holds. */
export const ITEM_KINDS: Partial<Record<NodeType, ItemKind>> = {
  staff: { objectType: 'USER', apiType: 'staff' },
  student: { objectType: 'USER', apiType: 'student' },
  role: { objectType: 'ROLE', apiType: 'role' },
  performanceBands: { objectType: 'PERFORMANCE_BAND', apiType: 'performanceBand' },
}

/**
 * Typed over each objectType, so a new kind of item does not compile until its right is added
 * here.
 */
export const RIGHTS_TO_CHANGE: Record<ConfigItem['objectType'], PermissionCode> = {
  USER: 'USER_MANAGE',
  ROLE: 'ROLE_CRUD',
  PERFORMANCE_BAND: 'PERFORMANCE_BANDS_CRUD',
}

/**
 * A person's name is never translated, whereas the names of roles and band sets go through
 * builtInName.
 */
export function titleOf(item: ConfigItem): string {
  if (item.objectType === 'USER') return nameOf(item)
  return builtInName(item.objectType === 'ROLE' ? item.name : item.title)
}

export function joinNames(list?: Named[] | null): string {
  const names = (list ?? []).map(({ name }) => builtInName(name))
  return listNames(names, true)
}

/** With their names in the user's language. */
export function inPlainWords(permissions: Permission[] = []): Permission[] {
  // Returns new objects with id and name alone; a permission without a translation keeps its own
  // name.
  return permissions.map(({ id, name }) => ({ id, name: lang.config.permissions.names[id] ?? name }))
}
