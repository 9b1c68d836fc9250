/*
 * Follows accounts through their life on a test server: they are made, searched, given
 * permissions, locked out and deleted, and their folders and classes pass to others. Each test
 * starts a server of its own and relies on the people, classes and drive entries that it comes
 * with. Requests do most of the work, and the outcome is read from later answers or straight from
 * the database. The order within a test matters, because each step builds on what the one before
 * has stored.
 */
import { expect, test, vi } from 'vitest'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import type { UsageDetails } from '../../../contract/reports.ts'
import { SETUP_REFUSALS, type UserRecord } from '../../../contract/setup.ts'
import { ROLE_IDS } from '../../auth/roles.ts'
import { findUser } from '../../auth/users.ts'
import type { Mail } from '../../mail/outbox.ts'
import { type Ask, PASSWORD, startTestServer } from '../../testServer.ts'
import { findClassByCode } from '../classes/records.ts'
import { addEntry } from '../drive/core/addEntry.ts'
import { actorFor } from '../drive/testDrive.ts'
import { findClaimable } from '../sessions/classLists.ts'
import { deleteUser } from './deleteUser.ts'
import { addRole, addStaff, asCodes, idOf, trySignIn } from './testUsers.ts'

const SECRET = { password: PASSWORD, confirmPassword: PASSWORD }

async function startSchool(options = {}) {
  const server = await startTestServer(options)
  return { server, admin: await server.signIn('admin') }
}

test('an account is made, found and changed, and no answer tells its password', async () => {
  const { server, admin } = await startSchool()
  // No user name is sent, so saveUser takes the address as the login.
  const user = { emailAddress: 'zoe@family.example', ...SECRET }
  const made = await admin('POST /student/save', { user, person: { firstName: 'Zoë', lastName: 'Adler' } })
  expect(made.data).toMatchObject({
    userName: 'zoe@family.example',
    hasPassword: true,
    userRoles: [{ name: 'Student' }],
  })
  const { id } = made.data as UserRecord

  // An empty password changes nothing: saveUser hashes and stores only one that isn't empty, and
  // the sign-in further down still works with the first.
  await admin('POST /student/save', { id, user: { userName: 'zoe', password: '' } })
  const found = await admin('POST /student/search', { searchString: 'adler ZOE' })
  expect(found.data).toMatchObject([{ id, userName: 'zoe', firstName: 'Zoë' }])
  // The quotes keep the harmless field hasPassword from matching, while a field called exactly
  // password would.
  expect(JSON.stringify([made, found])).not.toMatch(/marble|"password"|\$/)
  // Being asked for the terms shows that the new login and the old password were accepted.
  expect((await trySignIn(server, 'zoe')).errorMsgKeys).toEqual(['error.login.terms.conditions'])

  // The address is the same as before and only the login differs. For staff, checkUnique would
  // refuse this.
  const sister = await admin('POST /student/save', { user: { ...user, userName: 'ada' } })
  expect(sister.status).toBe(200)
  // The id exists but belongs to a student, and requireUserRecord treats an account of another
  // type as gone.
  expect((await admin('POST /staff/details/find', { id })).errorMsgKeys).toEqual([SETUP_REFUSALS.gone])
})

test.each([
  [
    'a name and an address that are taken',
    { userName: 'TEACHER', emailAddress: 'teacher2@demo-school.example' },
    ['error.user.name.exists', 'error.email.exists'],
  ],
  ['a short password', { password: 'abc1', confirmPassword: 'abc1' }, ['error.password.rules.not.met']],
  ['no password', { password: '' }, ['config.permissions.validation.passwordRequired']],
])('refuses new staff with %s', async (_, fields, keys) => {
  const { admin } = await startSchool()
  // The fields of the row come last and replace parts of an otherwise acceptable account, so the
  // keys are due to them alone. "TEACHER" collides with the login "teacher" despite its case, and
  // both collisions are told in one answer.
  const user = { userName: 'noor', emailAddress: 'noor@school.example', ...SECRET, ...fields }
  expect((await admin('POST /staff/save', { user })).errorMsgKeys).toEqual(keys)
})

test('permissions are those of the roles and the includes without the excludes, from the next request on', async () => {
  const { server, admin } = await startSchool()
  const teacher = await server.signIn('teacher')
  // The empty user leaves the details as they are stored, so each call changes only the grants
  // that it names.
  const save = (grants: object) => admin('POST /staff/save', { id: idOf(server, 'teacher'), user: {}, ...grants })
  // The teacher keeps one sign-in through the whole test. Null stands for a refusal, so a change
  // shows up without signing in again.
  const mayLook = async () => (await teacher('POST /tenantSetup/findSection', { query: 'moreau' })).data
  const role = await addRole(admin, 'Year head', 'ROSTER_VIEW_READ')
  expect(await mayLook()).toBeNull()
  await save({ userRoles: [{ id: ROLE_IDS.STAFF }, role] })
  expect(await mayLook()).toMatchObject([{ code: 'SCNC5', staff: [{ userName: 'teacher' }, { userName: 'teacher2' }] }])
  // The role stays with the teacher; the exclude alone takes its permission away.
  await save({ excludes: asCodes('ROSTER_VIEW_READ') })
  expect(await mayLook()).toBeNull()

  // A role is in use as long as somebody has it, even if its only permission is withheld from
  // them.
  expect((await admin('POST /role/delete', role)).errorMsgKeys).toEqual([SETUP_REFUSALS.roleInUse])
  // Without any role the defaults of staff are gone too, and the include is all that remains. It
  // also frees the role for deletion.
  await save({ userRoles: [], excludes: [], includes: asCodes('USER_READ') })
  expect(findUser(server.db, idOf(server, 'teacher'))?.permissions).toEqual(['USER_READ'])
  expect((await admin('POST /role/delete', role)).status).toBe(200)
})

test('colleagues learn only the names of active staff', async () => {
  const { server, admin } = await startSchool()
  const teacher = await server.signIn('teacher')
  const search = async (searchString: string) => (await teacher('POST /staff/search', { searchString })).data
  const id = idOf(server, 'teacher2')
  // toEqual allows no further fields, so an address or a role in the answer would fail here.
  expect(await search('ravi')).toEqual([{ id, userId: id, firstName: 'Ravi', lastName: 'Moreau' }])
  // This word stands in the addresses of staff, such as teacher2@demo-school.example. A teacher
  // must not find anybody by it.
  expect(await search('demo-school')).toEqual([])
  const namesake = await addStaff(server, admin, 'rmoreau', 'USER_READ')
  // "ravi" differs from "Ravi" only in case and still counts as the same full name, so both people
  // are shown with their login from here on.
  await admin('POST /staff/save', { id: namesake.id, user: {}, person: { firstName: 'ravi', lastName: 'Moreau' } })
  for (const ask of [teacher, admin]) {
    const found = (await ask('POST /staff/search', { searchString: 'ravi' })).data as object[]
    // The plain sort goes by character codes, which puts the capital R before the small one.
    expect(found.map(formatUserFullname).sort()).toEqual(['Ravi Moreau (teacher2)', 'ravi Moreau (rmoreau)'])
  }
  const { data: folder } = await teacher('POST /sharedcategory/create', { name: 'Team', parentCategoryObjectId: '' })
  const saved = await teacher('POST /drive/saveMembers', { ...(folder as { id: string }), users: [{ id }] })
  // The empty object matches whatever the first member is; only the name of the added one is
  // checked.
  expect(saved.data).toMatchObject([{}, { name: 'Ravi Moreau (teacher2)' }])
  // Both namesakes become inactive, so an empty result can't be due to only one of them being
  // hidden.
  await admin('POST /staff/save', { id: namesake.id, user: { userStatus: false } })
  await admin('POST /staff/save', { id, user: { userStatus: false } })
  expect(await search('ravi')).toEqual([])
})

test('an inactive account has no way in, and keeps its work', async () => {
  const mails: Mail[] = []
  const { server, admin } = await startSchool({ sendMail: (mail: Mail) => mails.push(mail) })
  const teacher = await server.signIn('teacher')
  // The token is fetched while the account is active and tried again after it has been
  // reactivated. Being refused then shows that it was ended for good and not just suspended.
  const device = {
    userId: 'teacher',
    ...((await teacher('POST /login/userDeviceToken', { deviceId: 'board' })).data as object),
  }
  const cut = vi.spyOn(server.bus, 'cut')
  const id = idOf(server, 'teacher')
  // Stands in for an open connection, which knows its user as at the login. It has to be built
  // before the save, while the user still counts as active.
  const connection = { user: findUser(server.db, id), userTokens: new Set<string>(), names: new Map() }
  await admin('POST /staff/save', { id, user: { userStatus: false } })

  // The spy records the conditions handed to the bus. Applying them to the connection tells
  // whether one of them would have cut it.
  expect(cut.mock.calls.some(([isMeant]) => isMeant?.(connection))).toBe(true)
  expect((await teacher('POST /login/user')).errorMsgKeys).toEqual(['SESSION_INVALID'])
  expect((await trySignIn(server, 'teacher')).errorMsgKeys).toEqual(['error.login.account.inactive'])
  // The address belongs to the inactive teacher, and asking for a reset must not send a mail to
  // it.
  await server.visitor()('POST /password/reset/send', { email: 'teacher@demo-school.example' })
  expect(mails).toEqual([])

  await admin('POST /staff/save', { id, user: { userStatus: true } })
  expect((await server.visitor()('POST /login/submit', device)).status).toBe(401)
  // The classes were kept while the account was inactive, and all three are there again.
  expect((await (await server.signIn('teacher'))('POST /staff/getLoggedInUserSections')).data).toHaveLength(3)
})

test.each([{ userStatus: false }, { externallyAuthorized: true }])(
  'no guest claims a student with %o',
  async (user) => {
    const { server, admin } = await startSchool()
    // Reads the class afresh on every call, so it serves for before and after the change.
    const claimable = () => findClaimable(server.db, findClassByCode(server.db, 'MATH5')!.id).map(({ id }) => id)
    const id = idOf(server, 'student4')
    // Without this check the last one would also pass for a student who could never be claimed.
    expect(claimable()).toContain(id)
    expect((await admin('POST /student/save', { id, user })).status).toBe(200)
    expect(claimable()).not.toContain(id)
  },
)

test('a password that an administrator sets must be good and new, and signs its owner out', async () => {
  const { server, admin } = await startSchool()
  const student = await server.signIn('student1')
  // Gives the error keys of the answer; an empty list means that the password was set.
  const set = async (password: string) =>
    (await admin('POST /user/password/save', { userId: idOf(server, 'student1'), password, repeatPassword: password }))
      .errorMsgKeys
  expect(await set('short')).toEqual(['error.password.rules.not.met'])
  // It is the password that the student has just signed in with, so it meets the rules but isn't
  // new.
  expect(await set(PASSWORD)).toEqual(['error.change.password.password.reused'])
  expect(await set('pebble17')).toEqual([])
  // This sign-in was made with the old password and ends with it.
  expect((await student('POST /login/user')).status).toBe(401)
  expect((await trySignIn(server, 'student1', 'pebble17')).status).toBe(200)
})

test('the log tells who has tried or set a password, and neither the password nor what was typed for a name', async () => {
  const { server, admin } = await startSchool()
  const password = { password: 'pebble17', confirmPassword: 'pebble17' }
  const ada = { firstName: 'Ada', lastName: 'Ash' }
  await admin('POST /student/save', { person: ada, user: { userName: 'ada', ...password } })
  const reset = { userId: idOf(server, 'student1'), password: 'pebble17', repeatPassword: 'pebble17' }
  await admin('POST /user/password/save', reset)
  await trySignIn(server, 'student1', 'marble43')
  // Name and password are swapped, as when somebody types the password into the wrong field. No
  // account has that login, and the log must gain no line that repeats it.
  await trySignIn(server, 'pebble17', 'student1')
  // Cuts the first word of a line and a trailing "from" with its source, which leaves the text
  // that can be compared.
  expect(server.told.map((line) => line.replace(/^\S+ | from \S+$/g, ''))).toEqual([
    'account: "ada" has a new password by "admin"',
    'account: "student1" has a new password by "admin"',
    'account: wrong password of "student1"',
  ])
})

test.each([
  ['poll_response', 'poll', 'id = OLD.poll_id'],
  ['attempt', 'student_delivery', 'token = OLD.student_token'],
])('before a teacher’s account, each %s of sessions without a class goes by itself', async (answers, holder, own) => {
  const { server, admin } = await startSchool()
  const { db } = server
  // Without a class the sessions hang on the teacher alone and have to go with the account.
  db.run('UPDATE poll SET class_id = NULL')
  db.run('UPDATE delivery SET class_id = NULL')
  // There must be answers to delete, or the trigger would never fire and the test would prove
  // nothing.
  expect(db.one(`SELECT 1 FROM ${answers}`)).toBeDefined()
  // Makes the deletion of an answer fail when its poll or delivery is already gone, as it would be
  // if the answers went by a cascade from there. The request succeeds only if the answers are
  // deleted first.
  db.run(`CREATE TEMP TRIGGER stays BEFORE DELETE ON ${answers}
    WHEN NOT EXISTS (SELECT 1 FROM ${holder} WHERE ${own}) BEGIN SELECT RAISE(ABORT, 'too late'); END`)
  expect(await admin('POST /staff/delete', { id: idOf(server, 'teacher') })).toMatchObject({ status: 200 })
  expect(db.one(`SELECT 1 FROM ${answers}`)).toBeUndefined()
})

test('deleting takes a teacher’s drive along, and leaves what classes and colleagues have', async () => {
  const { server, admin } = await startSchool()
  const { db } = server
  const id = idOf(server, 'teacher')
  const remove = async (login: string) => (await admin('POST /staff/delete', { id: idOf(server, login) })).errorMsgKeys
  // A student's id on the staff route is answered as gone, and nothing is deleted.
  expect(await remove('student1')).toEqual([SETUP_REFUSALS.gone])

  // The heir joins every class beforehand, so no class loses its last active teacher in this test.
  const heir = await addStaff(server, admin, 'heir')
  const sectionList = db.all('SELECT id FROM class')
  await admin('POST /staff/addSections', { personId: heir.id, sectionList })
  const kept = [
    'class',
    'session_tracker',
    'poll',
    'poll_response',
    'student_delivery',
    'assignment_tracker',
    'product_order',
  ]
  // Each count is named after its table, so a failed comparison shows which one has changed.
  const counts = () => kept.map((table) => db.one(`SELECT count(*) AS ${table} FROM ${table}`))
  // Looks only at entries that aren't marked as deleted and still have a place.
  const entries = (name: string) =>
    db.all('SELECT owner_id FROM drive_entry WHERE name = ? AND NOT deleted AND place NOT NULL', name)
  const before = counts()
  expect(await remove('teacher')).toEqual([])

  expect(findUser(db, id)).toBeUndefined()
  expect(counts()).toEqual(before)
  expect(entries('Fractions')).toEqual([])
  // No heirs were named in the request, and the shared folder has passed to the colleague.
  expect(entries('Mathematics team')).toEqual([{ owner_id: idOf(server, 'teacher2') }])
  expect(entries('Angles around us')).not.toEqual([])
  const team = db.one<{ id: string }>("SELECT id FROM drive_entry WHERE name = 'Mathematics team'")
  // The new owner must be able to run the folder as well, here by adding a member.
  const named = await (await server.signIn('teacher2'))('POST /drive/saveMembers', {
    ...team,
    users: [{ id: heir.id }],
  })
  expect(named.data).toHaveLength(2)
  expect((await admin('POST /student/delete', { id: idOf(server, 'student1') })).status).toBe(200)
  // Even where the answers look right, a failure in the work around them would have left its trace
  // in the log.
  expect(server.told.join()).not.toMatch(/fault|refused/)
})

test('what fills a student’s drive goes piece by piece, before the account itself', async () => {
  const { server } = await startSchool()
  const { db, bus } = server
  const student = await server.signIn('student1')
  const { data: folder } = await student('POST /drive/createFolder', { name: 'Full' })
  const names = { sectionName: 'One', pageName: 'First' }
  const make = async (name: string, folderId?: string) =>
    (await student('POST /notebook/createNotebook', { name, folderId, ...names })).data as { id: string }
  // One notebook stays in its folder and the other is thrown away, so both of the tables counted
  // below have something to clear.
  await make('Kept', (folder as { id: string }).id)
  await student('POST /drive/delete', [{ id: (await make('Thrown away')).id }])
  const { id } = findUser(db, idOf(server, 'student1'))!
  const rest = () => [
    db.all('SELECT 1 FROM note JOIN drive_entry ON drive_entry.id = entry_id WHERE author_id = ?', id).length,
    db.all('SELECT 1 FROM deleted_entry WHERE account_id = ?', id).length,
  ]
  // Both counts must start above zero for the zeros later on to mean anything.
  expect(rest()).not.toContain(0)
  // Called directly, because a request would hide that deleting has two steps: the first empties
  // the drive, and the function that it gives back removes the account.
  const deleteClosed = await deleteUser({ ...actorFor(db, 'admin'), bus }, findUser(db, id)!)
  // The false matters: an account that was already gone would give undefined here.
  expect([...rest(), findUser(db, id)?.isActive]).toEqual([0, 0, false])
  deleteClosed()
  expect(findUser(db, id)).toBeUndefined()
})

test('the school keeps the widgets that a deleted colleague has uploaded', async () => {
  const { server, admin } = await startSchool()
  // The entry and its widget row are written straight into the database, so the test needs no
  // upload.
  const { id } = addEntry(actorFor(server.db, 'teacher'), { objectType: 'WIDGET', name: 'Dice' })
  server.db.run('INSERT INTO widget (entry_id) VALUES (?)', id)
  expect((await admin('POST /staff/delete', { id: idOf(server, 'teacher') })).errorMsgKeys).toEqual([])
  const colleague = await server.signIn('teacher2')
  const listed = await colleague('POST /drive/list', { sourceType: 'widgets', categoryObjectId: 'widgets' })
  expect(listed.data).toMatchObject([{ name: 'Dice' }])
})

test.each([
  ['deleted', 'delete', {}],
  ['made inactive', 'save', { user: { userStatus: false } }],
] as const)(
  'when a teacher is %s, the chosen colleague gets the shared folder with all that was protected in it',
  async (_, path, body) => {
    const { server, admin } = await startSchool()
    const [leaver, colleague] = [await server.signIn('teacher'), await server.signIn('teacher2')]
    const team = server.db.one<{ id: string }>("SELECT id FROM drive_entry WHERE name = 'Mathematics team'")!
    const link = { name: 'Exam', url: 'https://example.org/exam', parentId: team.id }
    const exam = (await leaver('POST /drive/addLink', link)).data as { id: string }
    // Protecting the link keeps the colleague from renaming it although they share the folder,
    // which is the state to compare with at the end.
    await leaver('POST /drive/protect', { idList: [exam.id], protectedState: true })
    const rename = async (ask: Ask) =>
      (await ask('POST /drive/updateMetaData', { idList: [exam.id], name: 'Exam 2027' })).status
    expect(await rename(colleague)).toBe(403)

    const { id, ask: heir } = await addStaff(server, admin, 'heir')
    const account = { id: idOf(server, 'teacher') }
    const { data: folders } = await admin('POST /staff/leftFolders/find', account)
    // The colleague is only proposed. The test names somebody else, to show that the choice
    // decides.
    expect(folders).toMatchObject([{ ...team, proposed: idOf(server, 'teacher2') }])
    const heirs = [{ folderId: team.id, userId: id }]
    // Both routes take the same heirs. Only the path and the changed status differ between the two
    // runs.
    expect((await admin(`POST /staff/${path}`, { ...account, ...body, heirs })).errorMsgKeys).toEqual([])
    // The link has gone over with its folder and is still protected: its new owner may rename it,
    // the colleague still may not.
    expect([await rename(heir), await rename(colleague)]).toEqual([200, 403])
  },
)

test('a class that no other active teacher has goes to the administrator who deletes its teacher, with its results', async () => {
  const { server, admin } = await startSchool()
  const { db } = server
  const leaver = { id: idOf(server, 'teacher') }
  const keeper = await addStaff(server, admin, 'keeper', 'USER_MANAGE')
  // The keeper may delete accounts but not manage classes, so a class without another teacher
  // couldn't go to them and the deletion is refused.
  await admin('POST /staff/save', { id: keeper.id, user: {}, excludes: asCodes('CLASS_MANAGE') })
  expect((await keeper.ask('POST /staff/delete', leaver)).errorMsgKeys).toEqual([SETUP_REFUSALS.onlyTeacher])

  // Science 5 has this colleague as its second teacher. Once they are inactive, nobody else active
  // is left there either.
  await admin('POST /staff/save', { id: idOf(server, 'teacher2'), user: { userStatus: false } })
  const teachers = () =>
    db.all(
      `SELECT title, login, code FROM class_teacher JOIN class ON class.id = class_id JOIN account ON account.id = account_id
       WHERE title IN ('Maths 5B', 'Science 5') AND is_active ORDER BY title`,
    )
  const results = () => db.one('SELECT count(*) AS count FROM student_delivery')
  const before = results()
  const usage = { filterType: 'TEACHER', startDate: 0, endDate: 2_000_000_000_000, pageNumber: 0, pageSize: 9 }
  const workOf = async () => {
    const types = ['SESSION', 'LESSON', 'ASSESSMENT', 'POLL', 'ASSIGNMENT'] as const
    const answers = await Promise.all(types.map((type) => admin(`POST /report/usage/detail/${type}`, usage)))
    return answers.map(({ data }) => (data as UsageDetails).teachers.map(({ name, count }) => [name, count]))
  }
  const formerWork = await workOf()
  // Makes sure that the reports show work of the teacher at all; otherwise empty lists would be
  // equal before and after.
  expect(formerWork).toContainEqual([['Maya Lindqvist', expect.any(Number)]])
  expect((await admin('POST /staff/delete', leaver)).status).toBe(200)
  expect(teachers()).toEqual([
    { title: 'Maths 5B', login: 'admin', code: 'MATH5' },
    { title: 'Science 5', login: 'admin', code: expect.any(String) },
  ])
  expect(results()).toEqual(before)
  // The reports still give the work under the name of the deleted teacher and not under the
  // administrator's.
  expect(await workOf()).toEqual(formerWork)
})

test('a teacher who comes back to a class finds it under their own code, and its heir has another', async () => {
  const { server, admin } = await startSchool()
  const id = idOf(server, 'teacher')
  const section = server.db.one<{ id: string }>("SELECT id FROM class WHERE title = 'Science 5'")!
  // With this teacher inactive, deleting the other one leaves the class without an active teacher,
  // so it goes to the administrator.
  await admin('POST /staff/save', { id, user: { userStatus: false } })
  expect((await admin('POST /staff/delete', { id: idOf(server, 'teacher2') })).status).toBe(200)
  await admin('POST /staff/save', { id, user: { userStatus: true } })

  const askCode = async (ask: Ask) => (await ask('POST /session/getcode', { sectionId: section.id })).data
  // The code stayed with the teacher while they were away. The administrator took over the class
  // in that time and therefore has one of their own.
  expect(await askCode(await server.signIn('teacher'))).toEqual({ sessionCode: 'SCNC5' })
  expect(await askCode(admin)).toEqual({ sessionCode: expect.not.stringMatching('SCNC5') })
})
