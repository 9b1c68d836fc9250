/*
 * Follows a forgotten password from the request for a mail to the new sign-in, on a test server
 * that collects its mails in an array. Most tests begin with askForReset, which has already sent
 * one mail and holds its key, so counts and indexes of mails start from one. Time is moved on with
 * wait. Where two requests have to overlap, a costly password hash keeps the first one busy.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { hashPassword } from '../../auth/passwords.ts'
import { addUser } from '../../auth/users.ts'
import { type Mail, outbox } from '../../mail/outbox.ts'
import type { ServerOptions } from '../../server.ts'
import { PASSWORD, startTestServer, temporaryFolder } from '../../testServer.ts'

const email = 'Teacher@demo-school.example'

/**
 * Starts a server, asks for one mail and takes the user id and the key out of its link. That mail
 * counts towards the three links that an account may have open. Options come last and can replace
 * the collecting sendMail.
 */
async function askForReset(options?: ServerOptions) {
  const mails: Mail[] = []
  const server = await startTestServer({ sendMail: (mail) => mails.push(mail), ...options })
  const ask = server.visitor()
  // The Host header names another place on purpose: the link has to begin with the server's own
  // address all the same, as the first test checks.
  await ask('POST /password/reset/send', { email }, { Host: 'elsewhere.example' })
  const [, userId = '', resetKey = ''] = /reset-password\/(\w+)\/(\S+)/.exec(mails[0]?.text ?? '') ?? []
  const renew = (newPassword: string, repeatNewPassword = newPassword) =>
    ask('POST /password/reset', { userId, resetKey, newPassword, repeatNewPassword })
  return { ...server, ask, mails, key: { userId, resetKey }, renew }
}

test('a mailed key sets a new password once, and ends what the old one opened', async () => {
  // A teacher who makes room on a full disk has to get in first.
  const { ask, key, mails, renew, signIn, url } = await askForReset({ freeSpace: () => 0 })
  expect(mails[0]?.text).toContain(`${url}/orvanta/#!/reset-password/`)
  expect(await ask('POST /password/reset/check', key)).toMatchObject({ status: 200 })
  const elsewhere = await signIn('teacher')

  // Both requests can pass the first check of the key while it is still valid. It is checked again
  // when the password is saved, and by then the first has used it up. Either may win, hence the
  // sorting.
  const answers = await Promise.all([renew('granite7'), renew('granite8')])
  expect(answers.map(({ status }) => status).sort()).toEqual([200, 400])
  // By this the page knows where they sign in.
  expect(answers.find(({ status }) => status === 200)?.data).toEqual({ userType: 'STAFF' })
  expect(await elsewhere('POST /login/user')).toMatchObject({ errorMsgKeys: ['SESSION_INVALID'] })
  expect(await ask('POST /login/submit', { userId: 'teacher', password: PASSWORD })).toMatchObject({ status: 401 })
})

test('whoever has set a new password gets in, however many guess at it from the same address', async () => {
  const { ask, renew, visitor } = await askForReset()
  const signIn = (who: typeof ask, password: string) => who('POST /login/submit', { userId: 'teacher', password })
  // Setting the password also remembers the browser that did it, here ask. The visitors below are
  // new ones and don't have that advantage.
  await renew('granite7')
  await Promise.all(Array.from({ length: 20 }, () => signIn(visitor(), 'wrong1')))
  await signIn(visitor(), 'wrong1')
  // Of those who wait the last goes first.
  const own = signIn(ask, 'granite7')
  // The wrong attempt starts after the own one, so it would be served first if both had to wait.
  // The race yields 200 only if the own sign-in doesn't stand in that line.
  expect(await Promise.race([own, signIn(visitor(), 'wrong1')])).toMatchObject({ status: 200 })
})

test('whose old password is still being checked when the new one is saved stays outside', async () => {
  const { db, renew, visitor } = await askForReset()
  // Checking it takes much longer than saving the new one.
  db.run("UPDATE account SET password = ? WHERE login = 'teacher'", await hashPassword(PASSWORD, 15))
  const signIn = visitor()('POST /login/submit', { userId: 'teacher', password: PASSWORD })
  // This round trip gives the sign-in time to arrive and start its slow check before the new
  // password is sent.
  await visitor()('GET /request/ping')
  expect(await renew('granite7')).toMatchObject({ status: 200 })
  expect(await signIn).toMatchObject({ status: 401 })
})

test('a link that an administrator ends while its new password is being hashed sets none', async () => {
  // The high cost makes hashing the new password slow enough for the administrator's change to
  // fall in between.
  const { key, renew, signIn } = await askForReset({ passwordCost: 15 })
  const admin = await signIn('admin')
  const renewing = renew('granite7')
  await admin('GET /request/ping')
  const change = { id: key.userId, user: { emailAddress: 'maya@new-school.example' } }
  // A new mail address ends the open link. The renewal passed its first check before that, so only
  // the second one, made when saving, can refuse it.
  expect(await admin('POST /staff/save', change)).toMatchObject({ status: 200 })
  expect(await renewing).toMatchObject({ status: 400 })
  await signIn('teacher')
})

// These faults are found after the key is checked but before anything is saved, so the same key
// has to work afterwards. As for length, granit7 with seven characters is refused and granite7
// with eight is accepted.
test.each([
  ['too short', 'granit7', 'granit7', 'error.password.rules.not.met'],
  ['without a digit', 'granites', 'granites', 'error.password.rules.not.met'],
  ['not repeated', 'granite7', 'granite8', 'core.errors.fieldDoNotMatchError'],
])('a password that is %s leaves the key valid', async (_, password, repeated, message) => {
  const { renew } = await askForReset()
  expect(await renew(password, repeated)).toMatchObject({ errorMsgKeys: [message] })
  expect(await renew('granite7')).toMatchObject({ status: 200 })
})

test('the mail and the page behind its link are in the language of the request', async () => {
  const { ask, mails, url } = await askForReset()
  await ask('POST /password/reset/send', { email }, { 'Accept-Language': 'de-CH,fr;q=0.8' })
  // The mail at index 0 is the one from askForReset, in the default language. The first language
  // of the header decides, and it also goes into the link, so that the page opens in it.
  expect(mails[1]).toMatchObject({
    subject: 'Neues Orvanta-Passwort wählen',
    text: expect.stringContaining(`${url}/orvanta/?lang=de-CH#!/reset-password/`),
  })
})

test('a key ends after an hour', async () => {
  const { ask, key, wait } = await askForReset()
  // Exactly an hour is enough: a key is deleted once its end is equal to the present time, not
  // only when it lies in the past.
  wait(60 * 60_000)
  expect(await ask('POST /password/reset/check', key)).toMatchObject({
    errorMsgKeys: ['security.resetPassword.userInvalidResetParametersError'],
  })
})

test('an unknown address gets the same answer and no mail, a known one not more than three that work', async () => {
  const { ask, mails, renew, wait } = await askForReset()
  const known = await ask('POST /password/reset/send', { email })
  expect(await ask('POST /password/reset/send', { email: 'nobody@demo-school.example' })).toEqual(known)
  const press = async (times: number) => {
    for (let time = 0; time < times; time++) await ask('POST /password/reset/send', { email })
    return mails.length
  }
  // Two mails are out already, from askForReset and from the request above. The first press sends
  // the third, the other three send none.
  expect(await press(4)).toBe(3)
  wait(50 * 60_000)
  // After 50 minutes all three links are still valid, so there is no room for another.
  expect(await press(1)).toBe(3)
  // Whoever forgets the new password, too, isn't kept waiting.
  await renew('granite7')
  // The new password has ended the open links, so three of the four presses send a mail: 3 + 3 =
  // 6. An hour later those have run out too, and one more makes 7.
  expect(await press(4)).toBe(6)
  wait(60 * 60_000)
  expect(await press(1)).toBe(7)
})

test('a script that only asks keeps nobody out, and one that also sets new passwords fills no mailbox', async () => {
  const { ask, db, mails, wait } = await askForReset()
  const press = () => ask('POST /password/reset/send', { email })
  for (let hour = 0; hour < 30; hour++) {
    for (let time = 0; time < 4; time++) await press()
    wait(60 * 60_000)
  }
  // Three mails an hour, the one from askForReset being among the first three. The fourth press
  // stops at the count of open links and isn't counted as asked. That makes 72 in a day, which
  // stays below the account's other limit.
  expect(mails).toHaveLength(3 * 30)
  wait(24 * 60 * 60_000)
  for (let time = 0; time < 100; time++) {
    await press()
    // As a new password does.
    db.run('DELETE FROM password_reset')
  }
  // With the links deleted after each press, only the limit on mails per account is left. After a
  // day's pause it lets 80 of the 100 through.
  expect(mails).toHaveLength(3 * 30 + 80)
})

test('after the holidays a third of a large school has forgotten its passwords, and gets its mails at one address', async () => {
  const { db, ask, mails, now } = await askForReset()
  // All 500 ask from one address, which has to stay within REQUESTS_PER_ADDRESS, 1500. Each
  // account asks once, so its own limits don't matter.
  const asked = Array.from({ length: 500 }, (_, index) => `${index}@students.example`)
  const names = { type: 'STUDENT', firstName: 'Ida', lastName: 'Lund', password: null, termsAcceptedAt: now() } as const
  for (const email of asked) addUser(db, { ...names, id: generateHouseId(), login: email, email })
  for (const email of asked) await ask('POST /password/reset/send', { email })
  // The first mail went to the teacher and is left out. The order has to match as well, so none is
  // missing or sent twice.
  expect(mails.slice(1).map(({ to }) => to)).toEqual(asked)
})

test('a mail lies in the outbox as a file that only the school can read', () => {
  const folder = temporaryFolder()
  outbox(folder)({ to: 'maya@school.example', subject: 'Hello', text: 'Welcome' })
  const [file = ''] = readdirSync(folder)
  // The folder is read without waiting, so the outbox has to have written the file by the time it
  // returns.
  expect(readFileSync(join(folder, file), 'utf8')).toBe('To: maya@school.example\nSubject: Hello\n\nWelcome\n')
})
