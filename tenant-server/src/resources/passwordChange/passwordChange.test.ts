/*
 * Changes passwords on a test server and looks at what follows for other sessions, for a lesson in
 * progress and for later sign-ins. Each test starts a server of its own, so a changed password or
 * a used-up try doesn't reach the next one. Several visitors signed in to one account stand for
 * several devices.
 */
import { expect, test } from 'vitest'
import type { JoinResult } from '../../../contract/sessions.ts'
import { PASSWORD, startTestServer } from '../../testServer.ts'

/**
 * The repetition follows the new password unless a test gives a third argument, as the one about a
 * mismatch does.
 */
const change = (currentPassword: string, newPassword: string, repeatNewPassword = newPassword) => ({
  currentPassword,
  newPassword,
  repeatNewPassword,
})

test('a new password signs out every other device, and the old one is dead', async () => {
  const { visitor } = await startTestServer()
  const [here, there] = [visitor(), visitor()]
  const credentials = { userId: 'teacher', password: PASSWORD, deviceId: 'board' }
  // What this sign-in returns is kept, because it is tried further down in place of a password.
  const { data: device } = await there('POST /login/submit', credentials)
  await here('POST /login/submit', credentials)

  expect((await here('POST /changeprofile/password', change(PASSWORD, 'granite77'))).status).toBe(200)
  // The change ends the old session here as well, but its answer sets the cookie of a new one, so
  // this visitor goes on without signing in.
  expect((await here('POST /login/user')).status).toBe(200)
  expect((await there('POST /login/user')).status).toBe(401)
  const withToken = { ...(device as object), userId: 'teacher' }
  expect((await visitor()('POST /login/submit', withToken)).status).toBe(401)
  expect((await visitor()('POST /login/submit', credentials)).status).toBe(401)
  expect((await visitor()('POST /login/submit', { ...credentials, password: 'granite77' })).status).toBe(200)
})

test('a student who sets a new password in mid-lesson goes on there, and nobody else in the same place', async () => {
  const { signIn } = await startTestServer()
  await (await signIn('teacher'))('POST /session/start', { sessionCode: 'MATH5' })
  const [student, other] = [await signIn('student1'), await signIn('student1')]
  const join = async (ask: typeof student) =>
    (await ask('POST /classroom/session/join', { userName: '', sessionCode: 'MATH5' })).data as JoinResult
  const { userToken } = await join(student)
  // Both sign-ins of the student get the same token, so they share one place in the lesson.
  expect((await join(other)).userToken).toBe(userToken)
  await student('POST /changeprofile/password', change(PASSWORD, 'granite77'))
  const rejoin = async (ask: typeof student) => (await ask('POST /session/rejoin', { userToken })).status
  // The token is the same for both, so the difference comes from the session: the one that made
  // the change has a fresh one, the other's has ended.
  expect([await rejoin(student), await rejoin(other)]).toEqual([200, 401])
})

// Each row breaks one rule and keeps those that are checked before it. The order is present
// password, form of the new one, repetition, reuse.
test.each([
  ['a wrong present password', change('marble43', 'granite77'), 'error.wrong.password'],
  ['one without a digit', change(PASSWORD, 'granitegranite'), 'error.password.rules.not.met'],
  ['one that is not repeated', change(PASSWORD, 'granite77', 'granite78'), 'core.errors.fieldDoNotMatchError'],
  ['the present one', change(PASSWORD, PASSWORD), 'error.change.password.password.reused'],
])('refuses %s', async (_, body, key) => {
  const { signIn } = await startTestServer()
  const ask = await signIn('teacher')
  expect(await ask('POST /changeprofile/password', body)).toMatchObject({ status: 400, errorMsgKeys: [key] })
})

test('the last five passwords stay used; earlier ones are free again', async () => {
  const { signIn } = await startTestServer()
  const ask = await signIn('teacher')
  const passwords = [PASSWORD, 'granite1', 'granite2', 'granite3', 'granite4', 'granite5']
  for (const [index, next] of passwords.slice(1).entries()) {
    // The list is shifted by one, so index points at the present password: at index 0 the change
    // goes from PASSWORD to granite1.
    expect((await ask('POST /changeprofile/password', change(passwords[index]!, next))).status).toBe(200)
  }
  // After five changes the last five are granite1 to granite5, and PASSWORD is the sixth back. The
  // refused change has to come first, since a successful one would push granite1 out of the five.
  expect((await ask('POST /changeprofile/password', change('granite5', 'granite1'))).status).toBe(400)
  expect((await ask('POST /changeprofile/password', change('granite5', PASSWORD))).status).toBe(200)
})

test('a password that is replaced while it is being checked changes nothing any more', async () => {
  const { signIn, visitor } = await startTestServer()
  const devices = [await signIn('teacher'), await signIn('teacher')]
  const wishes = ['granite1', 'granite2']
  // Both requests may check PASSWORD against the same stored value. Whichever saves second finds
  // that value replaced and is refused. Which one that is isn't fixed, so the winner is read from
  // the answers.
  const answers = await Promise.all(
    devices.map((ask, index) => ask('POST /changeprofile/password', change(PASSWORD, wishes[index]!))),
  )
  const taken = wishes.filter((_, index) => answers[index]!.status === 200)
  expect(taken).toHaveLength(1)
  expect((await visitor()('POST /login/submit', { userId: 'teacher', password: taken[0] })).status).toBe(200)
})
