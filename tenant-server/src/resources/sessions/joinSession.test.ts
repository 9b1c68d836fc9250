/*
 * Drives the joining of sessions over HTTP against a server that each test starts for itself: who
 * is let in, under which name, and which device holds a place. A test signs people in or takes a
 * `visitor`, starts a session of a class or one without, and compares the answers to join, rejoin,
 * leave and disconnect. The thread through most of them is the `userToken`: the same token means
 * the same place with its work, another token means a new participant. `join` merely takes a
 * place, while `attend` also opens a bus that listens, and several expectations rest on that
 * difference. `server.wait` passes time between steps, so the order of the steps matters as much
 * as the requests.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import { POLL_KINDS } from '#presenter/polls/service/pollKinds.ts'
import { MESSAGE_KEYS, REQUEST_HEADERS } from '../../../contract/paths.ts'
import type { ConnectedUser, JoinResult, SessionRoster } from '../../../contract/sessions.ts'
import { attend, join, openBus, startClass } from '../../bus/testBus.ts'
import { type Ask, startTestServer, type TestServer } from '../../testServer.ts'
import { dataOf } from '../assessments/testAssessments.ts'
import { addTeacher } from '../classes/teachers.ts'

const JOIN = 'POST /classroom/session/join'
/**
 * The `!` holds for logins that exist on the server; a mistyped login gives undefined here and
 * fails later, at the query or comparison that uses it.
 */
const idOf = ({ db }: TestServer, login: string) => db.value<string>('SELECT id FROM account WHERE login = ?', login)!

/**
 * Reads the names as the teacher's page gets them, without the presenters. Somebody who has joined
 * but has never listened is missing, so tests that count on a name here use `attend`, not `join`.
 */
async function listLearners(teacher: Ask, sessionToken: string): Promise<string[]> {
  const { users } = (await teacher('POST /session/getusers', { sessionToken })).data as { users: ConnectedUser[] }
  return users.filter(({ mode }) => mode === 'learner').map(({ userName }) => userName)
}

/**
 * A session without a class: `create` gives the code, and `start` turns that code into the token
 * of the running session. Guests type their names here, as there is no list to choose from.
 */
async function startAdHoc(server: TestServer) {
  const teacher = await server.signIn('teacher')
  const { sessionCode } = (await teacher('POST /session/create')).data as JoinResult
  const { sessionToken } = (await teacher('POST /session/start', { sessionCode })).data as JoinResult
  return { teacher, sessionCode, sessionToken }
}

test('a code tells guests only the classmates who can’t sign in', async () => {
  const server = await startTestServer()
  // The code has a leading space, a full-width "m" and an Arabic-Indic five, and must still lead
  // to MATH5. The function is called again after each change, as the roster depends on the state
  // of the server.
  const fetchRoster = () => server.visitor()('POST /classroom/session/fetchRoster', { sessionCode: ' ｍath\u0665' })
  expect(await fetchRoster()).toMatchObject({ status: 403, errorMsgKeys: ['error.sessionCode.notActive'] })
  await (await server.signIn('teacher'))('POST /session/start', { sessionCode: 'MATH5' })
  // With an identity at a provider, student5 has a way to sign in and so drops off the guests'
  // list, which leaves student4 alone.
  server.db.run("INSERT INTO provider_identity VALUES ('outside', 'elias', ?)", idOf(server, 'student5'))
  expect((await fetchRoster()).data as SessionRoster).toEqual({
    sessionCode: 'MATH5',
    className: 'Maths 5B',
    students: [{ id: idOf(server, 'student4'), name: 'Dana Haddad' }],
  })
  // The namesake isn't offered to guests, yet still counts when names are told apart: Dana on the
  // list gets her login added, though she is the one name shown.
  server.db.run("UPDATE account SET first_name = 'Dana', last_name = 'Haddad' WHERE login = 'student5'")
  expect(((await fetchRoster()).data as SessionRoster).students).toMatchObject([{ name: 'Dana Haddad (student4)' }])
})

test('a browser in which a student has signed in stays known after a class, as guesses at passwords slow down others', async () => {
  const server = await startTestServer()
  await (await server.signIn('teacher'))('POST /session/start', { sessionCode: 'MATH5' })
  // A plain `fetch` instead of the usual `ask`, because the answer's Set-Cookie headers are what
  // counts here.
  const { headers } = await fetch(`${server.url}/fundara/classroom/session/join`, {
    method: 'POST',
    headers: { Cookie: (await server.signIn('student1')).readCookies() },
    body: JSON.stringify({ userName: '', sessionCode: 'MATH5' }),
  })
  const name = headers.getSetCookie().find((cookie) => cookie.startsWith('orvanta-device='))
  // Max-Age is in seconds, so the cookie has to outlast 30 × 86,400 = 2,592,000 of them. Without
  // the cookie or its Max-Age, the number is NaN and the comparison fails too.
  expect(Number(/Max-Age=(\d+)/.exec(name ?? '')?.[1])).toBeGreaterThan(30 * 86_400)
})

test('in a session that lasts all day, each class may have an Anna, unless she may be the one who has answered the poll', async () => {
  const server = await startTestServer()
  const { sessionCode, sessionToken } = await startAdHoc(server)
  const joining = { sessionCode, userName: 'Anna' }
  const [first, second, third, fourth] = [server.visitor(), server.visitor(), server.visitor(), server.visitor()]
  const places: string[] = []
  // Each phone takes the name and then stays silent for 45 minutes, so the next Anna finds a
  // holder who has long been quiet, and gets a place of her own.
  for (const phone of [first, second]) {
    places.push((await join(phone, joining)).userToken)
    server.wait(45 * 60_000)
  }
  const pollQuestion = { sessionToken, activityType: { id: POLL_KINDS.text.typeId } }
  await dataOf(await server.signIn('teacher'), 'POST /poll/startPollQuestion', { pollQuestion })
  const { userToken } = await join(third, joining)
  // Two places from the loop and the third phone's make three different tokens. The first phone
  // then still gets its own Anna back, not the latest one, since a device's own place goes before
  // a namesake's.
  expect(new Set([...places, userToken]).size).toBe(3)
  expect(await join(first, joining)).toMatchObject({ userToken: places[0] })

  const activityId = server.db.value<string>("SELECT id FROM poll WHERE status <> 'STOPPED'")
  const pollQuestionResponse = { id: 'answer', activityId, from: userToken, answer: 'a whale' }
  await dataOf(third, 'POST /poll/sendPollResponse', { pollQuestionResponse })
  server.wait(45 * 60_000)
  // The same 45 minutes that freed the name before don't free it now: the third Anna has answered
  // a poll that is still open. Stopping the poll is the one change before the same request
  // succeeds.
  expect((await fourth(JOIN, joining)).status).toBe(409)
  server.db.run("UPDATE poll SET status = 'STOPPED'")
  expect((await fourth(JOIN, joining)).status).toBe(200)
})

test('the code that students know leads them to the colleague who teaches the class today', async () => {
  const server = await startTestServer()
  const classId = server.db.value<string>("SELECT id FROM class WHERE code = 'MATH5'")!
  addTeacher(server.db, classId, idOf(server, 'teacher2'))
  // The colleague's session runs under this code, not under MATH5. A learner's "math5" thus finds
  // no running session of its own, and `findByCode` goes on through the class to the session that
  // is taught.
  const code = server.db.value<string>('SELECT code FROM co_teacher_code WHERE class_id = ?', classId)!
  await (await server.signIn('teacher2'))('POST /session/start', { sessionCode: code })
  const student = await server.signIn('student1')
  const joining = { sessionCode: 'math5', userName: '' }
  expect((await student('POST /classroom/session/fetchRoster', joining)).data).toMatchObject({ sessionCode: code })
  expect((await student(JOIN, joining)).data).toMatchObject({ sessionCode: code })
  // The detour through the class is for learners. A presenter with the code of a session that
  // isn't running is refused, even the class's own teacher, instead of landing in the colleague's
  // session.
  const asPresenter = { ...joining, mode: 'presenter' }
  expect(await (await server.signIn('teacher'))(JOIN, asPresenter)).toMatchObject({ status: 403 })
})

test('the page of a teacher whose sign-in has ended is told so, and not that her class is over or not hers', async () => {
  const server = await startTestServer()
  const { presenter } = await startClass(server)
  // The header says whom the page believes to be signed in. Neither the visitor nor teacher2 is
  // that user, so both requests must answer that the sign-in is gone. `readPresenter` checks this
  // before the right to present; the other way round, the join would answer with a denied access.
  const onHerPage = { [REQUEST_HEADERS.user]: idOf(server, 'teacher') }
  const asPresenter = { sessionCode: 'MATH5', userName: 'SessionJoin', mode: 'presenter' }
  for (const ask of [server.visitor(), await server.signIn('teacher2')]) {
    const answers = [
      await ask('POST /session/rejoin', { userToken: presenter.userToken }, onHerPage),
      await ask(JOIN, asPresenter, onHerPage),
    ]
    expect(answers.map(({ errorMsgKeys }) => errorMsgKeys)).toEqual([
      [MESSAGE_KEYS.sessionInvalid],
      [MESSAGE_KEYS.sessionInvalid],
    ])
  }
})

test('of two colleagues who teach the class, the code of an absent teacher leads to the one who taught it last', async () => {
  const server = await startTestServer()
  const classId = server.db.value<string>("SELECT id FROM class WHERE code = 'MATH5'")!
  const student = await server.signIn('student1')
  // The colleague has to teach the class before asking for a code for it. The minute after each
  // start keeps the two sessions' times apart, so that "last" has one clear meaning.
  const start = async (login: 'teacher2' | 'admin') => {
    addTeacher(server.db, classId, idOf(server, login))
    const ask = await server.signIn(login)
    const { sessionCode } = await dataOf<JoinResult>(ask, 'POST /session/getcode', { sectionId: classId })
    const { sessionToken } = await dataOf<JoinResult>(ask, 'POST /session/start', { sessionCode })
    server.wait(60_000)
    return { ask, sessionCode, sessionToken }
  }
  const first = await start('teacher2')
  const second = await start('admin')
  const findCode = async () =>
    (await dataOf<JoinResult>(student, JOIN, { sessionCode: 'MATH5', userName: '' })).sessionCode
  expect(await findCode()).toBe(second.sessionCode)
  // The admin's session started a minute later and so wins at first. Starting a poll counts as
  // teaching, which makes teacher2's the latest, and the same code now leads there.
  const pollQuestion = { sessionToken: first.sessionToken, activityType: { id: POLL_KINDS.text.typeId } }
  await dataOf(first.ask, 'POST /poll/startPollQuestion', { pollQuestion })
  expect(await findCode()).toBe(first.sessionCode)
})

test('a class lets in its students under their own names, and nobody else', async () => {
  const server = await startTestServer()
  const { teacher, session } = await startClass(server)
  // The typed name is ignored for a signed-in student, whose name comes from the class's list or
  // the account. For the guest Dana, the name serves to find the classmate, and the full name of
  // the list is used.
  await attend(server, await server.signIn('student1'), { userName: 'The Headmaster' })
  const dana = await attend(server, server.visitor(), { userName: 'Dana' })
  expect(dana.userGroups).toHaveLength(1)
  expect(await listLearners(teacher, session)).toEqual(['Amara Novak', 'Dana Haddad'])
  // Now both are called Dana Haddad. Joining again works out the student's name anew, with the
  // login added, while the guest keeps the name saved with her place.
  server.db.run("UPDATE account SET first_name = 'Dana', last_name = 'Haddad' WHERE login = 'student1'")
  await attend(server, await server.signIn('student1'), { userName: 'The Headmaster' })
  expect(await listLearners(teacher, session)).toEqual(['Dana Haddad', 'Dana Haddad (student1)'])

  server.db.run('DELETE FROM class_student WHERE account_id = ?', idOf(server, 'student5'))
  // The first row is a classmate whose place another device holds, hence 409 and not 403. The next
  // three name nobody whom a guest may claim: no id at all, student2, and student5, who has just
  // left the class. The last asks to present without being signed in.
  const refusals = [
    [{ sourceSystemUserId: idOf(server, 'student4') }, 409, 'username.already.inuse'],
    [{}, 403, 'error.class.requires.authentication'],
    [{ sourceSystemUserId: idOf(server, 'student2') }, 403, 'error.class.requires.authentication'],
    [{ sourceSystemUserId: idOf(server, 'student5') }, 403, 'error.class.requires.authentication'],
    [{ mode: 'presenter' }, 403, 'error.access.denied'],
  ] as const
  for (const [joining, status, key] of refusals) {
    const answer = await server.visitor()(JOIN, { sessionCode: 'MATH5', userName: 'Al', ...joining })
    expect(answer).toMatchObject({ status, errorMsgKeys: [key] })
  }
})

// The last number is both the count of rows expected in the class's list after joining and, as 1
// or 0, whether the student is asked beforehand about being new.
test.each([
  ['STUDENT', 200, 1],
  ['TEACHER', 403, 0],
] as const)('a signed-in newcomer to a class whose list is made by the %s gets %i', async (type, status, rows) => {
  const server = await startTestServer()
  await startClass(server)
  const id = idOf(server, 'student2')
  server.db.run('DELETE FROM class_student WHERE account_id = ?', id)
  server.db.run('UPDATE class SET roster_type_id = ?', ROSTER_TYPES[type])
  const student = await server.signIn('student2')
  const joining = { sessionCode: 'MATH5', userName: '' }
  const isAsked = async () =>
    ((await student('POST /classroom/session/fetchRoster', joining)).data as SessionRoster).isNewcomer === true
  // Asked before joining, the question appears where students make the list. Afterwards it is gone
  // in both cases: one student is on the list by then, the other was never allowed onto it.
  expect(await isAsked()).toBe(rows === 1)
  expect((await student(JOIN, joining)).status).toBe(status)
  expect(await isAsked()).toBe(false)
  expect(
    server.db.all(
      "SELECT 1 FROM class_student JOIN class ON id = class_id WHERE code = 'MATH5' AND account_id = ?",
      id,
    ),
  ).toHaveLength(rows)
})

test('without a class anybody joins under a name that nobody else is using', async () => {
  const server = await startTestServer()
  const { teacher, sessionCode, sessionToken } = await startAdHoc(server)
  await attend(server, server.visitor(), { sessionCode, userName: '  <b>Al</b> ' })
  await join(await server.signIn('student1'), { sessionCode, userName: '' })
  const statusOf = async (userName: string) => (await server.visitor()(JOIN, { sessionCode, userName })).status
  // Blank, invisible and 41 characters long are bad names, and 40 is the longest that passes. The
  // two 409s differ from names in use by nothing but case; "amara novak" meets the signed-in
  // student, who has joined without listening.
  const names = ['   ', '\u3164\u200b', 'x'.repeat(41), '<B>AL</b>', 'amara novak', 'x'.repeat(40)]
  expect(await Promise.all(names.map(statusOf))).toEqual([400, 400, 400, 409, 409, 200])
  // Zero-width, direction and soft-hyphen characters or unusual spaces make these strings differ
  // from "Amara Novak" while they look the same on a screen, so they count as the same name.
  const lookalikes = ['Amara Novak\u200b', '\u2067Amara\u2800 \u00adNovak', 'Amara\u00a0No\ufeffvak']
  expect(await Promise.all(lookalikes.map(statusOf))).toEqual([409, 409, 409])
  // The others have joined, but never listened.
  expect(await listLearners(teacher, sessionToken)).toEqual(['<b>Al</b>'])
})

test('without a class, students with one name are told apart, on their next device too', async () => {
  const server = await startTestServer()
  const { teacher, sessionCode, sessionToken } = await startAdHoc(server)
  server.db.run("UPDATE account SET first_name = 'Emma', last_name = 'Fox' WHERE login IN ('student1', 'student2')")
  await attend(server, server.visitor(), { sessionCode, userName: 'emma fox' })
  // The guest's "emma fox" is there first, so even the first student gets a login added. On the
  // second sign-in, student1 goes back to the place they have, which is why three entries come out
  // and not four.
  for (const login of ['student1', 'student2', 'student1'] as const)
    await attend(server, await server.signIn(login), { sessionCode, userName: '' })
  expect(await listLearners(teacher, sessionToken)).toEqual(['emma fox', 'Emma Fox (student1)', 'Emma Fox (student2)'])
})

test('whoever signs out at a shared tablet leaves nobody their place', async () => {
  const server = await startTestServer()
  await startClass(server)
  const tablet = await server.signIn('student1')
  // The token stays known to the tablet's page after the sign-out, but alone it no longer opens
  // the place: the rejoin answers 401.
  const { userToken } = await join(tablet, { userName: '' })
  await tablet('POST /login/logout')
  expect((await tablet('POST /session/rejoin', { userToken })).status).toBe(401)
})

test('a typed name belongs to the device that took it, from the answer on and while its page is away', async () => {
  const server = await startTestServer({ leaveTime: 1 })
  const { teacher, sessionCode, sessionToken } = await startAdHoc(server)
  const ask = (phone: Ask, userName: string) => phone(JOIN, { sessionCode, userName })
  const [phone, other, third] = [server.visitor(), server.visitor(), server.visitor()]
  const { userToken } = await join(phone, { sessionCode, userName: 'Anna' })
  // Anna's page hasn't listened yet, and the name is already taken, in any case of letters.
  // Otherwise two phones could both get it in the moment between the answer and the opening of the
  // bus.
  expect(await ask(other, 'anna')).toMatchObject({ status: 409, errorMsgKeys: ['username.already.inuse'] })
  expect((await other('POST /session/rejoin', { userToken })).errorMsgKeys).toEqual(['error.session.removed'])
  const anna = await attend(server, phone, { sessionCode, userName: 'Anna' })
  expect(anna.userToken).toBe(userToken)
  // Leaving, closing the bus, ten minutes of absence and even a second name on the same phone
  // don't free a typed name. No list says who Anna is, so it waits for her device or for the
  // teacher.
  await phone('POST /classroom/session/leave', { userToken })
  anna.bus.close()
  server.wait(10 * 60_000)
  expect((await ask(phone, 'Ben')).status).toBe(200)
  expect((await ask(other, 'Anna')).status).toBe(409)

  // Her phone has failed: the teacher finds her name, as somebody asks for it, and gives it free.
  expect(await listLearners(teacher, sessionToken)).toEqual(['Anna'])
  const { users } = await dataOf<{ users: object[] }>(teacher, 'POST /session/getusers', { sessionToken })
  expect(users).toContainEqual(expect.objectContaining({ userName: 'Anna', isAway: true }))
  // Anna is away when she is removed, so her place passes on with its token and work:
  // `joinAsLearner` takes it from the old phone and gives it to the new one. The old phone can
  // then neither rejoin nor join as Anna.
  await teacher('POST /session/disconnect', { userToken })
  const moved = await attend(server, other, { sessionCode, userName: 'Anna' })
  expect(moved.userToken).toBe(userToken)
  expect((await phone('POST /session/rejoin', { userToken })).status).toBe(403)
  expect((await ask(phone, 'Anna')).status).toBe(409)

  // Whoever is removed while present leaves no work to the next one of that name.
  await teacher('POST /session/disconnect', { userToken })
  expect((await join(third, { sessionCode, userName: 'Anna' })).userToken).not.toBe(userToken)
  expect((await ask(other, 'Anna')).status).toBe(409)
})

test('the next child of the same name at a shared tablet has a place of their own, once the earlier one has gone', async () => {
  const server = await startTestServer()
  const { teacher, sessionCode, sessionToken } = await startAdHoc(server)
  const tablet = server.visitor()
  const joining = { sessionCode, userName: 'Max' }
  const first = await attend(server, tablet, joining)
  expect(first.isBack).toBeUndefined()
  // `isNewcomer` says that another child now holds the tablet. While the first Max still listens,
  // this is refused, as two present learners would share the name.
  expect((await tablet(JOIN, { ...joining, isNewcomer: true })).errorMsgKeys).toEqual(['username.already.inuse'])
  first.bus.close()
  // Closing the bus reaches the server with a delay. Without this wait, the joins below could
  // still find the first Max listening.
  await vi.waitFor(() => expect(server.bus.isHeard(`${sessionToken}.user.${first.userToken}`)).toBe(false))

  // Without `isNewcomer`, the tablet gets its old place, and `isBack` lets the page know that it
  // isn't a fresh one. With it, a new place is made; the first token stops working, and the
  // tablet's own Max is from then on the second.
  expect(await join(tablet, joining)).toMatchObject({ userToken: first.userToken, isBack: true })
  const second = await attend(server, tablet, { ...joining, isNewcomer: true })
  expect(second.userToken).not.toBe(first.userToken)
  expect(second.isBack).toBeUndefined()
  expect(await listLearners(teacher, sessionToken)).toEqual(['Max'])
  expect((await tablet('POST /session/rejoin', { userToken: first.userToken })).status).toBe(403)
  expect(await join(tablet, joining)).toMatchObject({ userToken: second.userToken, isBack: true })
})

test('a guest whose device has lost the network goes on at another one once the teacher has removed the name', async () => {
  const server = await startTestServer({ leaveTime: 1 })
  const { teacher, sessionCode, sessionToken } = await startAdHoc(server)
  const { userToken } = await attend(server, server.visitor(), { sessionCode, userName: 'Anna' })
  const now = Date.now()
  // The bus is never closed here, as a lost network sends no farewell. The clock jumps 20 seconds
  // ahead and stands still there, so the server has to notice the silence by itself. It is
  // restored at the end, or later tests would run on the frozen time.
  vi.spyOn(Date, 'now').mockReturnValue(now + 20_000)
  onTestFinished(() => void vi.restoreAllMocks())
  const tablet = server.visitor()
  expect((await tablet(JOIN, { sessionCode, userName: 'Anna' })).status).toBe(409)
  await vi.waitFor(() => expect(server.bus.isHeard(`${sessionToken}.user.${userToken}`)).toBe(false))
  await teacher('POST /session/disconnect', { userToken })
  expect(await join(tablet, { sessionCode, userName: 'Anna' })).toMatchObject({ userToken })
})

test('presenters hear of a student who was removed and is back before the connection counts as ended', async () => {
  // With so long a leave time, the removed student's connection doesn't count as ended during the
  // test, so no notice of leaving can stand in for the one that is expected.
  const server = await startTestServer({ leaveTime: 60_000 })
  const { teacher, page, session } = await startClass(server)
  const student = await server.signIn('student1')
  const { userToken } = await attend(server, student, { userName: '' })
  page.listen(`${session}.presenter`)
  // The subscription has to be confirmed before the removal, or its message could be sent before
  // anybody listens.
  await page.bus.confirm()
  await teacher('POST /session/disconnect', { userToken })
  await vi.waitFor(() => expect(page.heard).toMatchObject([{ body: { type: 'usersUpdated' } }]))
  expect(await attend(server, student, { userName: '' })).toMatchObject({ userToken })
  // Matching the whole array also fixes its length: one message for the removal and one for the
  // return. The second comes from the `wasRemoved` branch of `joinAsLearner`; without it,
  // presenters would go on seeing the student as removed.
  await vi.waitFor(() => expect(page.heard).toMatchObject([{}, { body: { type: 'usersUpdated' } }]))
  expect(await listLearners(teacher, session)).toEqual(['Amara Novak'])
})

test('a name from the class’s list is free again once its learner has left, as it may have been the wrong one', async () => {
  const server = await startTestServer({ leaveTime: 1 })
  const { teacher } = await startClass(server)
  const [phone, tablet] = [server.visitor(), server.visitor()]
  const takeMaya = () => join(tablet, { userName: 'Maya' })
  const taken = "Maya can't join: username.already.inuse"
  const { userToken } = await join(phone, { userName: 'Maya' })
  await expect(takeMaya()).rejects.toThrow(taken)
  // By choosing Noor, the phone gives up Maya, and the tablet gets the same token: a listed name
  // stands for one classmate, so the work stays with the name. Typed names behave otherwise and
  // stay with the phone.
  await join(phone, { userName: 'Noor' })
  expect(await takeMaya()).toMatchObject({ userToken })
  await expect(join(phone, { userName: 'Maya' })).rejects.toThrow(taken)

  await teacher('POST /session/disconnect', { userToken })
  expect((await tablet('POST /session/rejoin', { userToken })).errorMsgKeys).toEqual(['error.session.removed'])
  expect(await join(phone, { userName: 'Maya' })).toMatchObject({ userToken })
})

test('children whose tablets were swapped get in, as whoever opens the list of names has left the one before', async () => {
  const server = await startTestServer({ leaveTime: 0 })
  const { session } = await startClass(server)
  const [one, two, third] = [server.visitor(), server.visitor(), server.visitor()]
  const openList = (ask: Ask) =>
    dataOf<SessionRoster>(ask, 'POST /classroom/session/fetchRoster', { sessionCode: 'MATH5' })
  const { students } = await openList(third)
  // Gives the token on success and the error keys on refusal, so one comparison covers both. The
  // ids come from the list read once at the start, which works even for names that are taken.
  const choose = async (ask: Ask, userName: string) => {
    const sourceSystemUserId = students.find(({ name }) => name.startsWith(userName))?.id
    const { data, errorMsgKeys } = await ask(JOIN, { sessionCode: 'MATH5', userName, sourceSystemUserId })
    return (data as JoinResult | null)?.userToken ?? errorMsgKeys
  }
  const inUse = ['username.already.inuse']
  const expectBothTaken = async () => {
    expect([await choose(third, 'Maya'), await choose(third, 'Noor')]).toEqual([inUse, inUse])
  }
  const closePages = async (...pages: Awaited<ReturnType<typeof attend>>[]) => {
    for (const { bus, userToken } of pages) {
      bus.close()
      // Waits for each page until the server no longer counts it as attended; otherwise the next
      // choice could depend on how fast a closed connection is noticed.
      await vi.waitFor(() => expect(server.bus.isAttended(`${session}.user.${userToken}`)).toBe(false))
    }
  }
  const [maya, noor] = [
    await attend(server, one, { userName: 'Maya' }),
    await attend(server, two, { userName: 'Noor' }),
  ]
  // Opening the list gives up a name only if its page is gone. Maya's is still open here, so both
  // names stay taken, and three hours of absence alone don't free them either.
  await openList(one)
  await expectBothTaken()
  await closePages(maya, noor)
  server.wait(3 * 60 * 60_000)

  await openList(one)
  // A rejoin after opening the list takes the place back, as when somebody opens the list and then
  // returns to their page.
  await dataOf(one, 'POST /session/rejoin', { userToken: maya.userToken })
  await expectBothTaken()

  await openList(one)
  await openList(two)
  // Both devices have left their names by now, so each can take the other's. The tokens go with
  // the names, not with the tablets.
  expect([await choose(one, 'Noor'), await choose(two, 'Maya')]).toEqual([noor.userToken, maya.userToken])
  await expectBothTaken()

  // A page that has just gone may still be heard as the list is opened.
  const pages = [await attend(server, one, { userName: 'Noor' }), await attend(server, two, { userName: 'Maya' })]
  await openList(one)
  await openList(two)
  await closePages(...pages)
  // Maya is still held by the second tablet, so this is refused, but the request isn't without
  // effect: `joinAsLearner` calls `leaveClosedPlaces` first and returns the holder instead of
  // throwing inside the transaction. Noor is thereby free for the second tablet, whose own request
  // frees Maya in turn.
  expect(await choose(one, 'Maya')).toEqual(inUse)
  expect([await choose(two, 'Noor'), await choose(one, 'Maya')]).toEqual([noor.userToken, maya.userToken])
})

test('a device under many names keeps nobody waiting while the school looks who may still listen', async () => {
  const server = await startTestServer()
  const { sessionCode, sessionToken } = await startAdHoc(server)
  const device = server.visitor()
  const places: JoinResult[] = []
  for (let number = 0; number < 30; number++)
    places.push(await join(device, { userName: `Guest ${number}`, sessionCode }))
  const page = await openBus(server, ...places)
  const addresses = places.map(({ userToken }) => `${sessionToken}.user.${userToken}`)
  page.listen(...addresses)
  await page.bus.confirm()
  // The spy starts after all 30 places are taken and confirmed, so it counts the queries of the
  // review alone. Comparing each place with each other one would take 30 × 30 = 900; the bound of
  // 100 leaves about three for each.
  const look = vi.spyOn(server.db, 'one')
  server.bus.review(sessionToken)
  expect(look.mock.calls.length).toBeLessThan(100)
  expect(addresses.every((address) => server.bus.isHeard(address))).toBe(true)
})

test('a full session of guests still lets in whoever has a place there or is signed in', async () => {
  const server = await startTestServer()
  const { sessionCode, sessionToken } = await startAdHoc(server)
  const phone = server.visitor()
  const come = async (ask: Ask, userName: string) => (await ask(JOIN, { sessionCode, userName })).errorMsgKeys
  // Writes the guests straight into the table, as that many joins over HTTP would be slow. They
  // have no `student_id` and aren't removed, which is what `hasRoomForGuest` counts.
  const fill = (count: number) =>
    server.db.run(
      `WITH RECURSIVE counted (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM counted WHERE n < ?)
       INSERT INTO class_session_member (user_token, session_token, mode, user_name, device_name, device_type)
       SELECT 'guest ' || n, ?, 'learner', 'Guest ' || n, '', '' FROM counted`,
      ...[count, sessionToken],
    )
  fill(1498)
  // Zoe finds 1498 guests and Kim 1499, so both get in and make it 1500. Lou is then refused,
  // while Zoe has an earlier place and the student a `studentId`, either of which skips the count.
  expect([await come(phone, 'Zoe'), await come(server.visitor(), 'Kim')]).toEqual([[], []])
  const student = await server.signIn('student1')
  const [late, back, signedIn] = [
    await come(server.visitor(), 'Lou'),
    await come(phone, 'Zoe'),
    await come(student, ''),
  ]
  expect({ late, back, signedIn }).toEqual({ late: ['error.session.full'], back: [], signedIn: [] })
})

test('a student with two devices counts once', async () => {
  const server = await startTestServer()
  const { teacher, session } = await startClass(server)
  // Each sign-in stands for another browser, and both lead to the one place of the account.
  for (const _ of ['phone', 'tablet']) await attend(server, await server.signIn('student1'), { userName: '' })
  expect(await listLearners(teacher, session)).toEqual(['Amara Novak'])
})

test('a late notice that somebody has left removes nobody; the teacher’s removal holds even for one who is away', async () => {
  const server = await startTestServer({ leaveTime: 1 })
  const { teacher, session } = await startClass(server)
  const [maya, noor] = [
    await attend(server, server.visitor(), { userName: 'Maya' }),
    await attend(server, server.visitor(), { userName: 'Noor' }),
  ]
  const rejoin = ({ ask, userToken }: typeof maya) => ask('POST /session/rejoin', { userToken })
  // `hasLeft` marks a mere notice that the learner seems gone. Maya still listens, so the server
  // answers that she is connected, and her place stays usable.
  const notice = await teacher('POST /session/disconnect', { userToken: maya.userToken, hasLeft: true })
  expect(notice.data).toEqual({ isConnected: true })
  expect((await rejoin(maya)).data).toMatchObject({ userToken: maya.userToken, sessionCode: 'MATH5', mode: 'learner' })

  noor.bus.close()
  await expect.poll(() => listLearners(teacher, session)).toEqual(['Maya'])
  // Without `hasLeft` it is the teacher's decision, which holds for Maya, who is present, and for
  // Noor, who is away. Maya's open page is also told over the bus.
  for (const learner of [maya, noor]) {
    await teacher('POST /session/disconnect', { userToken: learner.userToken })
    expect(await rejoin(learner)).toMatchObject({ status: 403, errorMsgKeys: ['error.session.removed'] })
  }
  await vi.waitFor(() => expect(maya.heard).toMatchObject([{ body: { type: 'disconnect' } }]))
  expect(await listLearners(teacher, session)).toEqual([])
})

test('only presenters read the class with its groups', async () => {
  const server = await startTestServer()
  const { teacher, session: sessionToken } = await startClass(server)
  const { data } = await teacher('POST /classroom/session/getSection', { sessionToken })
  expect(data).toMatchObject({
    title: 'Maths 5B',
    roster: expect.arrayContaining([expect.objectContaining({ firstname: 'Dana', lastname: 'Haddad' })]),
    grouping: [{ name: 'Tables', groups: [{ name: 'Blue table', students: { length: 3 } }, { name: 'Green table' }] }],
  })
  // One is a teacher, but not of this class, and the other is a student of it: neither the role
  // nor the membership alone opens the list with its groups.
  for (const login of ['teacher2', 'student1'] as const) {
    const answer = await (await server.signIn(login))('POST /classroom/session/getSection', { sessionToken })
    expect(answer.status).toBe(403)
  }
})
