/*
 * Drives a test server through its routes to check how far administering reaches: which routes
 * each kind of caller gets into, that nobody gives or takes over rights beyond their own, that the
 * school keeps an administrator, and that overlapping edits of roles are merged. Several tests
 * send a table of requests to one server in turn and compare the error keys. A row that succeeded
 * against expectation would therefore change what the rows after it meet.
 */
import { expect, test } from 'vitest'
import { SETUP_REFUSALS, type UserRecord } from '../../../contract/setup.ts'
import { ROLE_IDS } from '../../auth/roles.ts'
import type { RoutePath } from '../../http/resource.ts'
import { formWith, PASSWORD, startTestServer } from '../../testServer.ts'
import { authProviders } from '../authProviders/authProviders.ts'
import { performanceBands } from '../performanceBands/performanceBands.ts'
import { roles } from '../roles/roles.ts'
import { standardsAdmin } from '../standards/standardsAdmin.ts'
import { userImports } from '../userImports/userImports.ts'
import { allRosters } from './allRosters.ts'
import { addRole, addStaff, asCodes, idOf } from './testUsers.ts'
import { users } from './users.ts'

const { beyondOwnRights, outranked, wrongKindOfRight, lastAdministrator, lastHolder, ownAccount, fixedRole } =
  SETUP_REFUSALS
const ADMINISTRATOR = { id: ROLE_IDS.ADMINISTRATOR, name: 'Administrator' }

test('the administration is closed to visitors, students and teachers, who only read bands and find colleagues', async () => {
  const server = await startTestServer()
  // The keys of a resource are its routes, such as "POST /staff/save", so a route added to one of
  // these resources is checked as well.
  const routes = [users, roles, allRosters, performanceBands, userImports, standardsAdmin, authProviders].flatMap(
    Object.keys,
  )
  // The order counts, because toEqual compares it with the order in which the routes were asked.
  const forStaff = [
    '/staff/search',
    '/tenantSetup/getBands',
    ...['findAll', 'search', 'count', 'details/find'].map((end) => `/performanceBand/${end}`),
  ]
  const callers = [
    [server.visitor(), 401, []],
    [await server.signIn('student1'), 403, []],
    [await server.signIn('teacher'), 403, forStaff],
  ] as const
  for (const [ask, refused, open] of callers) {
    // No body is sent. Whatever differs from the expected refusal counts as open, even an answer
    // that complains about the input.
    const answered = []
    for (const route of routes)
      if ((await ask(route as RoutePath)).status !== refused) answered.push(route.split(' ')[1])
    expect(answered).toEqual(open)
  }
})

test('nobody climbs: by role, include, exclude, import or a stronger account’s password', async () => {
  const server = await startTestServer()
  const admin = await server.signIn('admin')
  // The clerk manages accounts but not roles, the keeper roles but not accounts, so each lacks
  // something that the other holds.
  const { id, ask } = await addStaff(server, admin, 'clerk', 'USER_MANAGE')
  const keeper = await addStaff(server, admin, 'keeper', 'ROLE_CRUD')
  const strong = await addRole(admin, 'Year head', 'ROSTER_VIEW_READ')
  const [adminId, teacherId, studentId] = ['admin', 'teacher', 'student1'].map((login) => idOf(server, login))
  // The teacher has the role while its permission is withheld. Their effective rights stay within
  // the clerk's reach, which is why they are missing among those who outrank the clerk below, yet
  // lifting the exclude would give what the clerk lacks.
  await admin('POST /staff/save', {
    id: teacherId,
    user: {},
    userRoles: [strong],
    excludes: asCodes('ROSTER_VIEW_READ'),
  })
  const staff = (await ask('POST /staff/findAll')).data as UserRecord[]
  expect(
    staff
      .filter(({ isOutranking }) => isOutranking)
      .map(({ userName }) => userName)
      .toSorted(),
  ).toEqual(['admin', 'keeper'])
  // Several refused rows send this same account. None of them may store it, or the accepted row
  // near the end would meet a user name that is taken.
  const newcomer = {
    userName: 'noor',
    emailAddress: 'noor@school.example',
    password: PASSWORD,
    confirmPassword: PASSWORD,
  }
  const password = { password: 'pebble17', repeatPassword: 'pebble17' }
  // Each row has the caller, the route, the body and the expected key, undefined where the request
  // is accepted. In the fourth row the exclude cancels the role's only permission, but checkGrants
  // counts a newly given role whole and refuses it all the same.
  const tries = [
    [ask, 'POST /staff/save', { user: newcomer, userRoles: [ADMINISTRATOR] }, beyondOwnRights],
    [ask, 'POST /staff/save', { id, user: {}, includes: asCodes('USER_MANAGE', 'ROLE_CRUD') }, beyondOwnRights],
    [ask, 'POST /staff/save', { id: teacherId, user: {}, excludes: [] }, beyondOwnRights],
    [
      ask,
      'POST /staff/save',
      { user: newcomer, userRoles: [strong], excludes: asCodes('ROSTER_VIEW_READ') },
      beyondOwnRights,
    ],
    [ask, 'POST /staff/save', { id: adminId, user: { emailAddress: 'mine@school.example' } }, outranked],
    [ask, 'POST /student/save', { id: adminId, user: {} }, SETUP_REFUSALS.gone],
    [ask, 'POST /user/password/save', { userId: adminId, ...password }, outranked],
    [ask, 'POST /staff/delete', { id: keeper.id }, outranked],
    [
      keeper.ask,
      'POST /role/save',
      { id: ROLE_IDS.STAFF, name: 'Teacher', permissions: asCodes('USER_MANAGE') },
      beyondOwnRights,
    ],
    [keeper.ask, 'POST /role/save', { ...ADMINISTRATOR, permissions: [] }, outranked],
    [admin, 'POST /student/save', { id: studentId, user: {}, userRoles: [{ id: ROLE_IDS.STAFF }] }, wrongKindOfRight],
    [
      admin,
      'POST /role/save',
      { id: ROLE_IDS.STUDENT, name: 'Student', permissions: asCodes('USER_READ') },
      wrongKindOfRight,
    ],
    [ask, 'POST /staff/save', { user: newcomer }, undefined],
    [ask, 'POST /user/password/save', { userId: studentId, ...password }, undefined],
  ] as const
  for (const [caller, route, body, key] of tries)
    expect((await caller(route, body)).errorMsgKeys[0], JSON.stringify(body)).toBe(key)

  // The upload only starts a job and answers with its id. The refusal of the row for "admin" can
  // be read once the jobs are idle.
  const job = await ask('POST /tenantSetup/importStaff', formWith('User Name,Password\nadmin,pebble17', 'staff.csv'))
  await server.jobs.whenIdle()
  expect((await ask('POST /tenantSetup/getJobErrors', { id: job.data })).data).toMatchObject([{ reasons: [outranked] }])
})

test('the school keeps its last administrator on every road', async () => {
  const server = await startTestServer()
  const admin = await server.signIn('admin')
  const id = idOf(server, 'admin')
  // The school starts with a safety of 2 in findKeepers. Losing the role or ROLE_CRUD brings it to
  // 0, and depending on a provider to 1. Each is a drop, and it is judged before the question of
  // who still holds what.
  const tries = [
    ['POST /staff/save', { id, user: {}, userRoles: [] }, lastAdministrator],
    ['POST /staff/save', { id, user: {}, excludes: asCodes('ROLE_CRUD') }, lastAdministrator],
    ['POST /staff/save', { id, user: { externallyAuthorized: true } }, lastAdministrator],
    ['POST /role/save', { ...ADMINISTRATOR, permissions: asCodes('ROLE_CRUD') }, lastAdministrator],
    ['POST /role/save', { ...ADMINISTRATOR, name: 'Boss' }, fixedRole],
    ['POST /role/delete', ADMINISTRATOR, fixedRole],
    ['POST /staff/save', { id, user: { userStatus: false } }, ownAccount],
    ['POST /staff/delete', { id }, ownAccount],
  ] as const
  for (const [route, body, key] of tries)
    expect((await admin(route, body)).errorMsgKeys, JSON.stringify(body)).toEqual([key])

  // The deputy keeps the safety at 2 but has only part of what the administrator can give. The
  // planner has ROSTER_VIEW_READ without managing anything, so that permission still counts as
  // lost when the administrator gives it up.
  const deputy = await addStaff(server, admin, 'deputy', 'USER_MANAGE', 'ROLE_CRUD')
  await addStaff(server, admin, 'planner', 'ROSTER_VIEW_READ')
  const permissions = asCodes('USER_MANAGE', 'ROLE_CRUD')
  expect((await admin('POST /role/save', { ...ADMINISTRATOR, permissions })).errorMsgKeys).toEqual([lastHolder])
  const leave = () => admin('POST /staff/save', { id, user: {}, userRoles: [] })
  expect((await leave()).errorMsgKeys).toEqual([lastHolder])
  // With the whole role in the deputy's hands nothing is lost any more, and the same request goes
  // through.
  await admin('POST /staff/save', { id: deputy.id, user: {}, userRoles: [ADMINISTRATOR] })
  expect((await leave()).status).toBe(200)
})

test('two administrators who change an account’s roles at once undo nothing of each other', async () => {
  const server = await startTestServer()
  const admin = await server.signIn('admin')
  const { id } = await addStaff(server, admin, 'noor')
  const librarian = await addRole(admin, 'Librarian', 'ROSTER_VIEW_READ')
  // Both saves claim to come from a form that showed these two roles. The first drops the
  // administrator role. The second leaves it as loaded and adds a librarian, so only the librarian
  // counts as its choice and the administrator role doesn't come back.
  const loaded = { userRoles: [{ id: ROLE_IDS.STAFF }, ADMINISTRATOR] }
  await admin('POST /staff/save', { id, user: {}, userRoles: [{ id: ROLE_IDS.STAFF }], loaded })
  const saved = await admin('POST /staff/save', { id, user: {}, userRoles: [...loaded.userRoles, librarian], loaded })
  const { userRoles } = saved.data as UserRecord
  expect(userRoles.map(({ name }) => name)).toEqual(['Librarian', 'Teacher'])
})
