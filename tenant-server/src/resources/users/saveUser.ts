import { findUserFaults, type UserEntries, type UserRule } from '#accounts/setup/entities/userRules.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { type Heir, SETUP_REFUSALS, type UserRecord } from '../../../contract/setup.ts'
import { hashPassword } from '../../auth/passwords.ts'
import { ROLE_IDS } from '../../auth/roles.ts'
import { signOutEverywhere, storePassword } from '../../auth/setPassword.ts'
import {
  addUser,
  findUser,
  type Grants,
  isLoginOfAnother,
  setGrants,
  setLogin,
  type User,
  type UserType,
} from '../../auth/users.ts'
import { refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import { handOver } from '../drive/handOver.ts'
import { codesOf, requireRole } from '../roles/records.ts'
import { joinChoices } from '../saves/joinChanges.ts'
import { API_TYPES, requireUserRecord } from './records.ts'
import { type Administering, changeRights, checkKindOfRights, checkMayChange, checkMayGive } from './rights.ts'
import { cutOff, shutOut } from './shutOut.ts'

type Details = Pick<
  UserRecord,
  | 'firstName'
  | 'lastName'
  | 'userName'
  | 'emailAddress'
  | 'userCode'
  | 'userStatus'
  | 'userIsPublisher'
  | 'externallyAuthorized'
>

/** What it leaves out stays as it is stored, or gets the default of a new account. */
export interface UserChange extends Partial<Details & Grants>, Pick<UserEntries, 'password' | 'confirmPassword'> {
  id?: string
  /** What the form had of its lists, so that it changes only what was chosen there. */
  loaded?: Partial<Grants>
  /** Who takes over what it has in shared folders, when it becomes inactive. */
  heirs?: readonly Heir[]
}

const NEW_ACCOUNT: Details = {
  firstName: '',
  lastName: '',
  userName: '',
  emailAddress: '',
  userCode: '',
  userStatus: true,
  userIsPublisher: false,
  externallyAuthorized: false,
}

/** Makes or changes an account for an administrator, and gives its id. */
export async function saveUser(call: Administering, type: UserType, change: UserChange): Promise<string> {
  const { db, now, settings } = call
  // Judged before the slow hashing and again after it: accounts and rights may change meanwhile.
  judge(call, type, change)
  const hash = change.password ? await hashPassword(change.password, settings.passwordCost) : undefined
  const { stored, details, grants } = judge(call, type, change)
  const { firstName, lastName, userName: login, emailAddress, userCode, userStatus } = details
  const id = stored?.id ?? call.newId()
  const isPublisher = type === 'STAFF' && details.userIsPublisher
  const store = () => {
    if (!stored) addUser(db, { id, login, type, firstName, lastName, password: null, termsAcceptedAt: null })
    if (stored && login !== stored.userName) setLogin(db, id, login)
    db.run(
      `UPDATE account SET first_name = ?, last_name = ?, email = ?, user_code = ?, updated_at = ?,
         is_active = ?, is_publisher = ?, is_external = ?
       WHERE id = ?`,
      ...[firstName, lastName, emailAddress || null, userCode, now],
      ...[userStatus, isPublisher, details.externallyAuthorized].map(Number),
      id,
    )
    setGrants(db, id, grants)
    if (stored?.userStatus && !userStatus) handOver(db, id, change.heirs)
    if (hash) storePassword(db, id, hash)
    // A link that was mailed to the former address is no longer the user's.
    if (stored?.emailAddress !== emailAddress) db.run('DELETE FROM password_reset WHERE account_id = ?', id)
    const isUnlinked = stored !== undefined && unlinkProviders(db, stored, details)
    return isUnlinked || hash !== undefined
  }
  // A new account takes nothing from anybody.
  const isSignedOut = stored ? changeRights(call, store) : db.together(store)
  if (!userStatus) shutOut(call, id)
  if (isSignedOut) cutOff(call, id)
  return id
}

/**
 * An external account was linked by its address. When either changes, whoever was linked is out: a mistyped address may
 * have let a stranger in. Any other link came with a class by the provider's own id, and tells who the student is. True
 * when there was a link.
 */
function unlinkProviders(db: Store, stored: UserRecord, { emailAddress, externallyAuthorized }: Details): boolean {
  const hasMoved = emailAddress.toLowerCase() !== stored.emailAddress.toLowerCase()
  if (!stored.externallyAuthorized || (!hasMoved && externallyAuthorized)) return false
  const wasLinked = db.run('DELETE FROM provider_identity WHERE account_id = ?', stored.id) > 0
  if (wasLinked) signOutEverywhere(db, stored.id)
  return wasLinked
}

/** The caller as they are now, who may have lost the right since the request began. */
export function requireManager({ db, user }: Administering): User {
  const manager = findUser(db, user.id)
  if (!manager?.isActive || !manager.permissions.includes('USER_MANAGE')) throw refusal(403, MESSAGE_KEYS.accessDenied)
  return manager
}

function judge(call: Administering, type: UserType, change: UserChange) {
  const { db } = call
  const manager = requireManager(call)
  const stored = change.id ? requireUserRecord(db, change.id, type) : undefined
  if (stored) checkMayChange(manager, findUser(db, stored.id)?.permissions ?? [])
  const given: UserChange = Object.fromEntries(Object.entries(change).filter(([, value]) => value !== undefined))
  const entries = { ...NEW_ACCOUNT, ...stored, ...given, apiType: API_TYPES[type] }
  const faults = new Set(Object.values(findUserFaults(entries)))
  if (faults.size > 0) throw refusal(400, ...Array.from(faults, keyOf))
  if (stored?.id === manager.id && !entries.userStatus) throw refusal(409, SETUP_REFUSALS.ownAccount)

  const held: Grants = stored ? grantsOf(stored) : { roleIds: [], includes: [], excludes: [] }
  const roleIds = change.roleIds ?? (stored ? undefined : [ROLE_IDS[type]])
  const joined = <Id extends string>(held: readonly Id[], sent?: readonly Id[], loaded?: readonly Id[]) =>
    sent ? joinChoices({ loaded, sent, stored: held }) : held
  const grants: Grants = {
    roleIds: joined(held.roleIds, roleIds, change.loaded?.roleIds),
    includes: joined(held.includes, change.includes, change.loaded?.includes),
    excludes: joined(held.excludes, change.excludes, change.loaded?.excludes),
  }
  checkGrants(db, manager, type, held, grants)
  const details = { ...entries, userName: entries.userName || entries.emailAddress }
  checkUnique(db, type, details, stored)
  return { stored, details, grants }
}

const keyOf = (rule: UserRule) =>
  rule === 'passwordFormat' ? SETUP_REFUSALS.badPassword : `config.permissions.validation.${rule}`

function grantsOf({ userRoles, includes, excludes }: UserRecord): Grants {
  const ids = <Id>(list: { id: Id }[]) => list.map(({ id }) => id)
  return { roleIds: ids(userRoles), includes: ids(includes), excludes: ids(excludes) }
}

/** To stop withholding a permission gives it too; and a new role counts whole, whatever is withheld of it. */
function checkGrants(db: Store, manager: User, type: UserType, held: Grants, grants: Grants): void {
  const ofRoles = (roleIds: readonly string[]) => roleIds.flatMap((id) => codesOf(requireRole(db, id)))
  const granted = [...ofRoles(grants.roleIds), ...grants.includes]
  checkKindOfRights(type, granted)
  checkMayGive(manager, [
    ...granted.filter((code) => !grants.excludes.includes(code)),
    ...ofRoles(grants.roleIds.filter((id) => !held.roleIds.includes(id))),
    ...grants.includes.filter((code) => !held.includes.includes(code)),
  ])
}

/** Students may share an address, as those of a family do. */
function checkUnique(db: Store, type: UserType, { userName, emailAddress }: Details, stored?: UserRecord): void {
  const isNameTaken = userName !== stored?.userName && isLoginOfAnother(db, userName, stored?.id)
  const isAddressTaken =
    type === 'STAFF' &&
    emailAddress !== stored?.emailAddress &&
    db.one("SELECT 1 FROM account WHERE type = 'STAFF' AND email = ? AND id <> ?", emailAddress, stored?.id ?? '')
  const keys = [
    ...(isNameTaken ? [SETUP_REFUSALS.userNameExists] : []),
    ...(isAddressTaken ? [SETUP_REFUSALS.emailExists] : []),
  ]
  if (keys.length > 0) throw refusal(409, ...keys)
}
