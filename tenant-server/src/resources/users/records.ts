/*
 * Reads accounts in two shapes: light rows that lists search and sort by, and the full record that
 * administrators see. A search loads all accounts of one type, filters them in memory, and gives
 * slicePage the function that turns a light row into a full record by reading the account again by
 * its id.
 */
import type { Named, UserRecord } from '../../../contract/setup.ts'
import { NAMESAKE_LOGIN } from '../../auth/namesakes.ts'
import type { UserType } from '../../auth/users.ts'
import { slicePage } from '../../http/paging.ts'
import type { Read } from '../../http/readFields.ts'
import type { Store } from '../../store/Store.ts'
import { isPasswordElsewhere } from '../authProviders/storedProviders.ts'
import { toPermissions } from '../roles/permissionGroups.ts'
import { found, matching, type searchQuery } from './entityLists.ts'
import { type Administering, outranks } from './rights.ts'

export const API_TYPES = { STAFF: 'staff', STUDENT: 'student' } as const

/** What lists search and sort by. */
export interface Listed {
  id: string
  firstName: string
  lastName: string
  userName: string
  emailAddress: string
  lastUpdatedOn: number
  /** The user name, only of staff who share their full name with others of the list. */
  namesakeLogin?: string | null
}

/**
 * Both the light and the full query use this, so the aliases must match the fields of Listed. A
 * missing address reads as an empty string; as null it would enter the search text as a word.
 */
const LISTED = `id, first_name AS firstName, last_name AS lastName, login AS userName,
  coalesce(email, '') AS emailAddress, updated_at AS lastUpdatedOn`

/**
 * The last name leads, so it decides the order first and the user name settles ties. Without any
 * names, trim leaves just the user name.
 */
const byName = ({ lastName, firstName, userName }: Listed) => `${lastName} ${firstName} ${userName}`.trim()

export const USER_SORTS = {
  lastName: byName,
  name: byName,
  firstName: (one: Listed) => one.firstName,
  userName: (one: Listed) => one.userName,
  lastUpdatedOn: (one: Listed) => one.lastUpdatedOn,
}

/**
 * By default the bound value is 0, which inactive accounts reach too; with onlyActive it is 1.
 */
export function listStaff(db: Store, { onlyActive = false } = {}): Listed[] {
  const sql = `SELECT ${LISTED}, ${NAMESAKE_LOGIN} AS namesakeLogin FROM account WHERE type = 'STAFF' AND is_active >= ?`
  return db.all(sql, Number(onlyActive))
}

/**
 * The condition goes into the statement as it stands and needs exactly one placeholder; only the
 * value is bound.
 */
export function listAccounts(db: Store, where: string, value: string): Listed[] {
  return db.all(`SELECT ${LISTED} FROM account WHERE ${where}`, value)
}

export function searchUsers(
  reader: Pick<Administering, 'db' | 'user'>,
  type: UserType,
  asked: Read<typeof searchQuery>,
) {
  const { db } = reader
  const textOf = (one: Listed) => `${byName(one)} ${one.emailAddress}`
  const all = type === 'STAFF' ? listStaff(db) : listAccounts(db, 'type = ?', type)
  return slicePage(matching(all, asked.searchString, textOf), asked, {
    sorts: USER_SORTS,
    // The full record knows neither the namesakes of the list nor its reader, so both are added
    // here.
    toWire: ({ id, namesakeLogin }) => ({
      ...requireUserRecord(db, id),
      namesakeLogin,
      isOutranking: outranks(reader, id),
    }),
  })
}

/** The user names of accounts from before that count as one. */
export function findAlikeNames(db: Store): string[] {
  const sql = `SELECT login FROM account WHERE folded_login IN (
    SELECT folded_login FROM account GROUP BY folded_login HAVING count(*) > 1) ORDER BY folded_login, login`
  return db.values<string>(sql)
}

/**
 * The four flags arrive as 0 or 1 and are turned into booleans by requireUserRecord.
 */
type Row = Listed & { type: UserType; userCode: string } & Record<
    'active' | 'publisher' | 'external' | 'password',
    number
  >

/** An account as its administrators see it. One of another type than the one that is named isn't there. */
export function requireUserRecord(db: Store, id: string, wanted?: UserType): UserRecord {
  // Without a wanted type, coalesce compares the type with itself, which fits every account. The
  // query asks only whether there is a password, so the hash stays out of the record.
  const { type, active, publisher, external, password, ...fields } = found(
    db.one<Row>(
      `SELECT ${LISTED}, type, user_code AS userCode, is_active AS active, is_publisher AS publisher,
         is_external AS external, password IS NOT NULL AS password
       FROM account WHERE id = ? AND type = coalesce(?, type)`,
      id,
      wanted ?? null,
    ),
  )
  const permissionsIn = (table: string) =>
    toPermissions(db.values<string>(`SELECT code FROM ${table} WHERE account_id = ?`, id))
  return {
    ...fields,
    userId: id,
    objectType: 'USER',
    apiType: API_TYPES[type],
    userStatus: active === 1,
    userIsPublisher: publisher === 1,
    externallyAuthorized: external === 1,
    hasPassword: password === 1,
    isPasswordElsewhere: isPasswordElsewhere(db, { externallyAuthorized: external === 1 }),
    isGuest: type === 'STUDENT' && !password && !external,
    sisGenerated: false,
    lastModifiedDate: fields.lastUpdatedOn,
    userRoles: db.all<Named>(
      'SELECT id, name FROM role JOIN account_role ON role_id = id AND account_id = ? ORDER BY name_key(name)',
      id,
    ),
    includes: permissionsIn('account_permission'),
    excludes: permissionsIn('account_exclude'),
  }
}
