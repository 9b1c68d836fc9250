/*
 * Runs sign-in, sessions, devices, terms and user names against a test server, mostly through the
 * requests a browser would send. Each visitor() asks with cookies of its own, so that a test can
 * set one browser against another, and wait() brings on the moments at which locks and sessions
 * end. Where no request leads to a state, such as terms not accepted or two logins that fold
 * alike, the test writes it into the database.
 */
import { expect, test } from 'vitest'
import { foldLogin } from '../../auth/foldLogin.ts'
import { PASSWORD, startTestServer } from '../../testServer.ts'

const MINUTE = 60_000

test('a teacher signs in, is known, and signs out', async () => {
  const { visitor } = await startTestServer()
  const ask = visitor()
  const signIn = await ask('POST /login/submit', { userId: 'Teacher', password: PASSWORD, role: 'STAFF' })
  // Typed as "Teacher", the login comes back in the account's own spelling.
  expect(signIn).toMatchObject({ status: 200, data: { userLoginId: 'teacher' } })
  expect((await ask('POST /login/user')).data).toMatchObject({
    userType: 'STAFF',
    userLoginId: 'teacher',
    permissions: expect.arrayContaining(['CLASS_MANAGE']),
    collaborationToken: expect.stringMatching(/^[0-9a-f]{32}:.{40,}$/),
  })
  await ask('POST /login/logout')
  expect(await ask('POST /login/user')).toMatchObject({ status: 401, errorMsgKeys: ['NOT_LOGGED_IN'] })
})

// Without a deviceAccessToken the password path is taken, with an empty password where none is
// sent, so a device's id alone proves nothing. The role is judged after the password, hence 403
// instead of 401 for the student.
test.each([
  ['a wrong password', { userId: 'teacher', password: 'marble43' }, 401, 'error.login.bad.credentials'],
  ['an unknown name', { userId: 'nobody', password: PASSWORD }, 401, 'error.login.bad.credentials'],
  ['a student without a password', { userId: 'student4', password: '' }, 401, 'error.login.bad.credentials'],
  ['no password at all', { userId: 'teacher' }, 401, 'error.login.bad.credentials'],
  ['a device that only knows its id', { userId: 'teacher', deviceId: 'd' }, 401, 'error.login.bad.credentials'],
  [
    'a student at the entrance for staff',
    { userId: 'student1', password: PASSWORD, role: 'STAFF' },
    403,
    'error.login.wrong.role',
  ],
])('turns away %s', async (_, body, status, key) => {
  const { visitor } = await startTestServer()
  const ask = visitor()
  expect(await ask('POST /login/submit', body)).toMatchObject({ status, errorMsgKeys: [key] })
  expect(await ask('POST /login/user')).toMatchObject({ status: 401, errorMsgKeys: ['NOT_LOGGED_IN'] })
})

test('after too many wrong passwords even the right one has to wait', async () => {
  const { visitor, wait } = await startTestServer()
  const ask = visitor()
  const signIn = (password: string) => ask('POST /login/submit', { userId: 'teacher', password })
  // Signing in first makes this a browser that the account knows, so the lock below is shown to
  // hold for such a browser too.
  await signIn(PASSWORD)
  // Sent at once, so that the guesses overlap: each must still be judged by the failures of those
  // before it.
  await Promise.all(Array.from({ length: 25 }, () => signIn('wrong-one')))
  expect(await signIn(PASSWORD)).toMatchObject({ status: 403, errorMsgKeys: ['security.login.userLocked'] })
  // The lock belongs to the name that was guessed at: another account gets in from the same
  // browser.
  expect(await ask('POST /login/submit', { userId: 'admin', password: PASSWORD })).toMatchObject({ status: 200 })
  wait(6 * MINUTE)
  expect(await signIn(PASSWORD)).toMatchObject({ status: 200 })
})

test('a device signs in again with its token, and only for the user who was given it', async () => {
  const { visitor } = await startTestServer()
  const first = await visitor()('POST /login/submit', { userId: 'teacher', password: PASSWORD, deviceId: 'board' })
  const record = first.data as { userLoginId: string; deviceId: string; deviceAccessToken: string }
  const { userLoginId, deviceId, deviceAccessToken } = record

  const ask = visitor()
  const again = await ask('POST /login/submit', { userId: userLoginId, deviceId, deviceAccessToken })
  // The same record comes back, token included, so signing in with a token doesn't replace it.
  expect(again).toMatchObject({ status: 200, data: record })
  expect((await ask('POST /login/userDeviceToken', { deviceId })).data).toMatchObject({ userLoginId, deviceId })
  // Each round changes one of the three values and keeps the other two right: user, device and
  // token have to belong together.
  for (const other of [{ userId: 'admin' }, { deviceId: 'phone' }, { deviceAccessToken: 'guess' }]) {
    const stolen = await visitor()('POST /login/submit', { userId: userLoginId, deviceId, deviceAccessToken, ...other })
    expect(stolen.status).toBe(401)
  }
})

test('a session ends when nobody uses it, and lives on while somebody does', async () => {
  const { signIn, wait } = await startTestServer()
  const ask = await signIn('teacher')
  // Three waits of 25 minutes make 75, more than the 31 that end a session below, so each request
  // must have renewed it.
  for (let asked = 0; asked < 3; asked++) {
    wait(25 * MINUTE)
    expect((await ask('POST /login/keepSessionAlive')).status).toBe(200)
  }
  wait(31 * MINUTE)
  for (const question of ['POST /login/keepSessionAlive', 'POST /drive/menu', 'POST /login/user'] as const) {
    expect(await ask(question)).toMatchObject({ status: 401, errorMsgKeys: ['SESSION_INVALID'] })
  }
})

test.each<[string, 'teacher' | 'student1', number, number]>([
  ['their own goes on', 'teacher', 0, 200],
  ['their own had ended', 'teacher', 31 * MINUTE, 401],
  ['it was somebody else’s', 'student1', 0, 401],
])('a late answer to the session of before a sign-in signs nobody out: %s', async (_, before, absence, status) => {
  const { signIn, url, wait } = await startTestServer()
  const ask = await signIn(before)
  // Read before the second sign-in, after which ask would send the new session's cookies.
  const headers = { Cookie: ask.readCookies() }
  wait(absence)
  await ask('POST /login/submit', { userId: 'teacher', password: PASSWORD })
  const late = await fetch(`${url}/fundara/login/user`, { method: 'POST', headers })
  // A Set-Cookie in the late answer would overwrite the cookie of the newer session in the
  // browser, so there must be none, even beside a 401.
  expect([late.status, late.headers.getSetCookie()]).toEqual([status, []])
})

test('whoever has not accepted the terms can do nothing else first', async () => {
  const { visitor, db } = await startTestServer()
  // The password is still right, so a session begins, but it is good for little more than
  // accepting the terms.
  db.run("UPDATE account SET terms_accepted_at = NULL WHERE login = 'teacher'")
  const ask = visitor()
  const terms = { status: 403, errorMsgKeys: ['error.login.terms.conditions'] }
  expect(await ask('POST /login/submit', { userId: 'teacher', password: PASSWORD })).toMatchObject(terms)
  expect(await ask('POST /login/user')).toMatchObject(terms)
  expect((await ask('POST /user/acceptTermsAndConditions')).status).toBe(200)
  expect((await ask('POST /login/user')).status).toBe(200)
})

test('a user name is the same in any case and form, and one that older accounts share belongs to whoever writes it so', async () => {
  const { visitor, signIn, db } = await startTestServer()
  const admin = await signIn('admin')
  const make = (userName: string) =>
    admin('POST /student/save', { user: { userName, password: PASSWORD, confirmPassword: PASSWORD } })
  const signInAs = async (userId: string) =>
    (await visitor()('POST /login/submit', { userId, password: PASSWORD })).errorMsgKeys[0]
  // New accounts haven't accepted the terms, so being asked for them proves that the password was
  // right.
  const [wrong, right] = ['error.login.bad.credentials', 'error.login.terms.conditions']

  // Some files write ö as o with two dots after it.
  expect((await make('O\u0308mer.Ak')).status).toBe(200)
  for (const again of ['ömer.ak', 'ÖMER.AK']) {
    expect((await make(again)).errorMsgKeys).toEqual(['error.user.name.exists'])
    expect(await signInAs(again)).toBe(right)
  }
  // Folding keeps the dots: o and ö are different letters, so this name belongs to nobody.
  expect(await signInAs('omer.ak')).toBe(wrong)

  await make('Ünal')
  await make('other')
  // Puts a second account beside "Ünal" with the same folded login, which saving a student would
  // refuse. It has no password, so that the next line can tell which of the two was found: "Ünal"
  // gets as far as the terms, and "ünal" fails instead of falling back to its neighbour.
  db.run("UPDATE account SET login = 'ünal', folded_login = 'ünal', password = NULL WHERE login = 'other'")
  expect([await signInAs('Ünal'), await signInAs('ünal')]).toEqual([right, wrong])
  expect((await admin('POST /user/alike/find')).data).toEqual(['Ünal', 'ünal'])
})

test.each([
  ['İrem', 'irem', true],
  ['IŞIK', 'ışık', true],
  ['Strauß', 'STRAUSS', true],
  ['Ｍａｙａ', 'maya', true],
  ['ΝΊΚΟΣ', 'νίκος', true],
  ['Иван', 'ИВАН', true],
  ['ömer', 'omer', false],
])('%s and %s are one user name: %s', (one, other, isSame) => {
  expect(foldLogin(one) === foldLogin(other)).toBe(isSame)
})
