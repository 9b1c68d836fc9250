/*
 * Serves the account routes for staff and students: search, listing, details, save, delete and a
 * password set by a manager. Some routes are written out with their full paths, the others are
 * built once for STAFF and once for STUDENT, and one table joins them all. Schemas bound what a
 * request may hold before a handler passes it to the helpers that read or change accounts. A save
 * ends by reading the record back, so its answer shows what was stored.
 */
import { z } from 'zod'
import { isGoodPassword } from '#foundation/users/passwordRule.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { SETUP_REFUSALS } from '../../../contract/setup.ts'
import { setPassword, tellOfPassword, wasUsedBefore } from '../../auth/setPassword.ts'
import { findUser, type Grants, type UserType } from '../../auth/users.ts'
import { id, line } from '../../http/fields.ts'
import { pageQuery, slicePage } from '../../http/paging.ts'
import type { Read } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import { type Resource, resource } from '../../http/resource.ts'
import { isPasswordElsewhere } from '../authProviders/storedProviders.ts'
import { listLeftFolders } from '../drive/handOver.ts'
import { permissionCodes } from '../roles/roles.ts'
import { deleteUser } from './deleteUser.ts'
import { found, matching, searchQuery } from './entityLists.ts'
import {
  API_TYPES,
  findAlikeNames,
  listAccounts,
  listStaff,
  requireUserRecord,
  searchUsers,
  USER_SORTS,
} from './records.ts'
import { checkMayChange, READ_USERS } from './rights.ts'
import { requireManager, saveUser } from './saveUser.ts'
import { cutOff } from './shutOut.ts'

export const LONGEST_ENTRY = 254

/**
 * Trimming comes before the length check, so 254 letters with spaces around them still pass. An
 * entry of spaces alone becomes an empty string, which is not the same as one left out.
 */
const entry = z.string().trim().max(LONGEST_ENTRY).optional()
const flag = z.boolean().optional()
const codes = permissionCodes.unwrap().optional()

const heirs = z
  .array(z.object({ folderId: id, userId: id }))
  .max(10_000)
  .optional()

const GRANTS = {
  userRoles: z.array(z.object({ id })).max(100).optional(),
  includes: codes,
  excludes: codes,
}

const SAVE_RECORD = {
  id: id.optional(),
  heirs,
  ...GRANTS,
  /** The same lists as the form had got them. */
  loaded: z.object(GRANTS).optional(),
  person: z.object({ firstName: entry, lastName: entry }).optional(),
  user: z.object({
    userName: entry,
    userCode: entry,
    emailAddress: entry,
    password: line.optional(),
    confirmPassword: line.optional(),
    userStatus: flag,
    userIsPublisher: flag,
    externallyAuthorized: flag,
  }),
}

const ofBothTypes = resource({
  /** All staff find their colleagues by name, and learn nothing else of them. */
  'POST /staff/search': {
    access: 'staff',
    body: searchQuery,
    answer: (call) => {
      const { db, user, body } = call
      // One of these codes is enough for the full search; everybody else goes on to the active
      // staff below.
      if (READ_USERS.some((code) => user.permissions.includes(code))) return searchUsers(call, 'STAFF', body)
      const active = listStaff(db, { onlyActive: true })
      const colleagues = matching(active, body.searchString, ({ firstName, lastName }) => `${lastName} ${firstName}`)
      return slicePage(colleagues, body, {
        sorts: USER_SORTS,
        // Names each field instead of spreading the account, so a field added to accounts later
        // does not reach colleagues by itself.
        toWire: ({ id, firstName, lastName, namesakeLogin }) => ({
          id,
          userId: id,
          firstName,
          lastName,
          namesakeLogin: namesakeLogin ?? undefined,
        }),
      })
    },
  },
  /** What a question about closing or deleting an account has to ask. */
  'POST /staff/leftFolders/find': {
    access: 'USER_MANAGE',
    body: { id },
    answer: ({ db, body }) => listLeftFolders(db, body.id),
  },
  'POST /student/search': {
    access: READ_USERS,
    body: searchQuery,
    answer: (call) => searchUsers(call, 'STUDENT', call.body),
  },
  'POST /user/alike/find': { access: READ_USERS, answer: ({ db }) => findAlikeNames(db) },
  /** The holders of a role. */
  'POST /user/user/find': {
    access: READ_USERS,
    body: { id, ...pageQuery },
    answer: ({ db, body }) =>
      slicePage(listAccounts(db, 'id IN (SELECT account_id FROM account_role WHERE role_id = ?)', body.id), body, {
        sorts: USER_SORTS,
        toWire: (holder) => requireUserRecord(db, holder.id),
      }),
  },
  'POST /user/password/save': {
    access: 'USER_MANAGE',
    body: { userId: id, password: line, repeatPassword: line },
    answer: async (call) => {
      const { db, settings } = call
      const { userId, password, repeatPassword } = call.body
      // Looks the owner up anew on each call. That is why the function itself is also handed to
      // `setPassword`: rights may change during the awaited work in between.
      const checkRight = () => {
        const owner = found(findUser(db, userId))
        checkMayChange(requireManager(call), owner.permissions)
        if (isPasswordElsewhere(db, owner)) throw refusal(403, MESSAGE_KEYS.accessDenied)
      }
      // Comes before the password is looked at, so whoever lacks the right does not learn, say,
      // that it was used before.
      checkRight()
      if (!isGoodPassword(password)) throw refusal(400, SETUP_REFUSALS.badPassword).at('password')
      if (password !== repeatPassword) throw refusal(400, 'core.errors.fieldDoNotMatchError').at('repeatPassword')
      if (await wasUsedBefore(db, userId, password, settings.passwordCost))
        throw refusal(400, 'error.change.password.password.reused').at('password')
      await setPassword(call, userId, password, checkRight)
      // Reached only once the password is set: an error from `setPassword` leaves this undone.
      cutOff(call, userId)
      return true
    },
  },
})

/** The accounts of staff and students, as their administrators keep them. */
export const users: Resource = { ...ofBothTypes, ...routesOf('STAFF'), ...routesOf('STUDENT') }

function routesOf(type: UserType): Resource {
  const routes = resource({
    'POST /findAll': { access: READ_USERS, body: searchQuery, answer: (call) => searchUsers(call, type, call.body) },
    'POST /count': { access: READ_USERS, answer: ({ db }) => listAccounts(db, 'type = ?', type).length },
    'POST /details/find': {
      access: READ_USERS,
      body: { id },
      answer: ({ db, body }) => requireUserRecord(db, body.id, type),
    },
    'POST /save': {
      access: 'USER_MANAGE',
      body: SAVE_RECORD,
      answer: async (call) => {
        const { id, loaded = {}, person, user, heirs } = call.body
        // Flattens person, user and grants into one object. `loaded` stays nested, because its
        // lists have the same names as the new ones and would overwrite them.
        const change = { id, ...person, ...user, ...grantsIn(call.body), loaded: grantsIn(loaded), heirs }
        const savedId = await saveUser(call, type, change)
        if (user.password) tellOfPassword(call, savedId)
        return requireUserRecord(call.db, savedId)
      },
    },
    'POST /delete': {
      access: 'USER_MANAGE',
      body: { id, heirs },
      answer: async (call) => {
        const { id, heirs } = call.body
        const leaver = findUser(call.db, id)
        // An id of the other type counts as not found, so the staff route cannot delete a student.
        const deleteClosed = await deleteUser(call, found(leaver?.type === type ? leaver : undefined), heirs)
        // Gives back a function, so `deleteClosed` runs when the caller calls it, not while this
        // handler does.
        return () => {
          deleteClosed()
          return true
        }
      },
    },
  })
  // `replace` with a string changes the first slash only: with `staff` as the segment, `POST
  // /details/find` becomes `POST /staff/details/find`. Without the prefix both types would have
  // equal keys, and the later spread would replace the earlier.
  return Object.fromEntries(
    Object.entries(routes).map(([path, row]) => [path.replace('/', `/${API_TYPES[type]}/`), row]),
  )
}

/**
 * A list left out stays undefined and an empty one stays empty, so the two can be told apart. `[{
 * id: 'a' }, { id: 'b' }]` becomes `['a', 'b']`.
 */
function grantsIn({ userRoles, includes, excludes }: Read<typeof GRANTS>): Partial<Grants> {
  const ids = <Id>(list?: { id: Id }[]) => list?.map((one) => one.id)
  return { roleIds: ids(userRoles), includes: ids(includes), excludes: ids(excludes) }
}
