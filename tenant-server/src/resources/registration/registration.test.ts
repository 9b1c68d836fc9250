/*
 * Runs sign-up for teachers and students against a test server, from the form through the mail's
 * link to signing in. The helper open starts a server with both kinds switched on, collects its
 * mails in an array and returns shortcuts that share one visitor. Time is moved with wait instead
 * of being waited for. Each test opens its own server, so counts of tries and waiting sign-ups do
 * not carry over.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { text } from 'node:stream/consumers'
import { expect, onTestFinished, test } from 'vitest'
import { FEATURES } from '#foundation/constants/FEATURES.ts'
import { EMAIL_TIPS, REGISTRATION_REFUSALS as KEYS } from '../../../contract/registration.ts'
import { findUserByLogin } from '../../auth/users.ts'
import type { Mail } from '../../mail/outbox.ts'
import type { ServerOptions } from '../../server.ts'
import { type Ask, startTestServer } from '../../testServer.ts'
import { findClassByCode } from '../classes/records.ts'
import { attendsClass } from '../classes/rights.ts'

const password = 'pebble123'
const NEWCOMER = {
  username: 'ida',
  firstName: 'Ida',
  lastName: 'Berg',
  password,
  confirmpassword: password,
  legal: true,
}
const TEACHER = { ...NEWCOMER, email: 'ida@school.example' }
const STUDENT = { ...NEWCOMER, classCode: 'math5' }
const HOUR = 60 * 60_000

/**
 * The options are spread last, so a test can switch a default off by passing undefined, as the "by
 * default" row does with registration.
 */
async function open(options: ServerOptions = {}) {
  const mails: Mail[] = []
  const server = await startTestServer({
    registration: ['teacher', 'student'],
    sendMail: (mail) => mails.push(mail),
    ...options,
  })
  const readCaptcha = async (ask: Ask) => {
    // With the table emptied first, the one row left after the download is this visitor's, and the
    // answer can be read without its token. Lower case shows that typing need not match the
    // picture's capitals.
    server.db.run('DELETE FROM captcha')
    expect((await ask.download('/captcha?1')).headers.get('content-type')).toBe('image/png')
    return server.db.value<string>('SELECT answer FROM captcha')!.toLowerCase()
  }
  const ask = server.visitor()
  return {
    ...server,
    ask,
    mails,
    readCaptcha,
    // Fetches a fresh picture for each call, since an accepted one is used up. Fields in more come
    // last and so replace even the captcha code.
    signUp: async (more = {}) =>
      ask('POST /register/submit', { ...TEACHER, captchaCode: await readCaptcha(ask), ...more }),
    // Takes the id and key from the mail's text as a reader's click would. The database cannot
    // supply the key, for it keeps only a hash.
    openLink: (mail = mails.at(-1)!) => {
      const [, userId, activationkey] = /activate-account\/(\S+)\/(\S+)/.exec(mail.text)!
      return ask('POST /register/activate', { userId, activationkey })
    },
    // Gives the error keys of a sign-in, so an empty array means that it worked.
    enter: async (typed = password) =>
      (await ask('POST /login/submit', { userId: 'ida', password: typed })).errorMsgKeys,
  }
}

test.each<[string, ServerOptions, boolean, boolean]>([
  ['by default', { registration: undefined }, false, false],
  ['for students alone', { registration: ['student'] }, false, true],
  ['for teachers alone', { registration: ['teacher'] }, true, false],
  ['without mail', { sendMail: undefined }, false, true],
])('what is on %s', async (_, options, teachers, students) => {
  const { ask } = await open(options)
  // Any other refusal counts as "on": TEACHER has no captcha code here and is still turned away,
  // only not with the key for a closed sign-up.
  const isOn = async (path: `/${string}`, body: object) =>
    !(await ask(`POST ${path}`, body)).errorMsgKeys.includes(KEYS.off)
  const config = JSON.stringify((await ask('POST /config/findTenantFeatureDetails')).data)
  expect([config.includes(FEATURES.REGISTRATION.TEACHER), config.includes(FEATURES.REGISTRATION.STUDENT)]).toEqual([
    teachers,
    students,
  ])
  // The name check serves both forms, so either kind being on is enough.
  expect(await isOn('/user/username/exist', { userName: 'teacher' })).toBe(teachers || students)
  expect([await isOn('/register/submit', TEACHER), await isOn('/student/register', STUDENT)]).toEqual([
    teachers,
    students,
  ])
})

test('a refused student leaves no account; one who is taken is signed in and in the class, and nothing more', async () => {
  const { ask, db } = await open()
  db.run("UPDATE class SET roster_type_id = ? WHERE code = 'READ5'", FEATURES.ROSTER.TEACHER)
  for (const [change, fault] of [
    [{ classCode: 'ZZZZZ' }, { classCode: KEYS.unknownCode }],
    [{ classCode: 'READ5' }, { classCode: KEYS.closedClass }],
    [{ username: ' Teacher' }, { username: KEYS.nameTaken }],
    [{ email: 'ida@school' }, { email: KEYS.badEmail }],
    [{ email: 'TEACHER@demo-school.example' }, { email: KEYS.studentEmailTaken }],
    [{ password: 'nodigits', confirmpassword: 'nodigits' }, { password: 'error.password.rules.not.met' }],
    [{ legal: false }, { legal: 'error.invalid.request' }],
  ]) {
    // Each change breaks one field of a valid form, and the exact match shows that only that field
    // is blamed.
    expect((await ask('POST /student/register', { ...STUDENT, ...change })).fieldLevelErrorMsgKeys).toEqual([fault])
  }
  expect(findUserByLogin(db, 'ida')).toBeUndefined()

  // The extra fields ask for rights that the form does not offer. The answer below must show an
  // ordinary student's type and the same permissions as student1.
  await ask('POST /student/register', {
    ...STUDENT,
    // It would turn round what stands behind it in every list of the class.
    firstName: '\u202eIda',
    type: 'STAFF',
    userIsPublisher: true,
    permissions: ['USER_MANAGE'],
  })
  const { permissions } = findUserByLogin(db, 'student1')!
  expect((await ask('POST /login/user')).data).toMatchObject({
    userName: 'ida',
    firstName: 'Ida',
    userType: 'STUDENT',
    userIsPublisher: false,
    permissions,
  })
  expect(attendsClass(db, findUserByLogin(db, 'ida')!.id, findClassByCode(db, 'MATH5')!.id)).toBe(true)
})

test('classes of 35 get through at once from one address, a name only once, and a machine is stopped', async () => {
  const { visitor } = await open()
  const signUp = async (username: string, classCode = 'math5') =>
    (await visitor()('POST /student/register', { ...STUDENT, username, classCode })).status
  // Seats run from 0 to 35, and seat 35 comes out as pupil0 again. So 35 names succeed and one of
  // the two tries for pupil0 gets 409, even though all run at once.
  const statuses = await Promise.all(Array.from({ length: 36 }, (_, seat) => signUp(`pupil${seat % 35}`)))
  expect(statuses.sort()).toEqual([...Array(35).fill(200), 409])
  // The name is taken, so these make no accounts. With the 36 above they are 236 tries counted
  // under one address and class code, where the limit is 200.
  const flood = await Promise.all(Array.from({ length: 200 }, () => signUp('teacher')))
  expect(flood).toContain(403)
  // Another class code has a count of its own, so the flood does not shut out a second class.
  expect(await signUp('ida', 'scnc5')).toBe(200)
})

test("a teacher signs in only after the mail's link, which works once", async () => {
  const { ask, db, mails, signUp, openLink, enter } = await open()
  await signUp({ optIns: [{ optIn: true, optInType: { id: EMAIL_TIPS.id } }] })
  expect(mails).toMatchObject([{ to: TEACHER.email }])
  // Only somebody who knows the password learns that the account still waits for activation; a
  // wrong one gets the usual refusal.
  expect([await enter('wrong123'), await enter()]).toEqual([['error.login.bad.credentials'], [KEYS.notActivated]])
  expect((await signUp({ email: 'other@school.example' })).errorMsgKeys).toEqual([KEYS.nameTaken])
  const stranger = { username: 'other', password: 'granite77', confirmpassword: 'granite77' }
  expect((await signUp(stranger)).errorMsgKeys).toEqual([KEYS.emailTaken])

  // What the table stores is the hashed key, so reading the table is not enough to activate an
  // account.
  const { id, key } = db.one<{ id: string; key: string }>('SELECT id, key FROM sign_up')!
  expect((await ask('POST /register/activate', { userId: id, activationkey: key })).errorMsgKeys).toEqual([
    KEYS.badLink,
  ])
  expect((await openLink()).status).toBe(200)
  expect(await enter()).toEqual([])
  expect((await ask('GET /profile/')).data).toMatchObject({ email: TEACHER.email, emailOptIn: 'true' })

  db.run("UPDATE account SET is_active = 0 WHERE login = 'ida'")
  // The used link must not bring back an account that has since been made inactive.
  expect((await openLink()).errorMsgKeys).toEqual([KEYS.alreadyActive])
  expect(await enter()).toEqual(['error.login.account.inactive'])
})

test('all teachers of a large school sign up at one meeting, behind one address', async () => {
  const { signUp, openLink } = await open()
  // One after the other, because openLink takes the latest mail. The 120 sign-ups stay below the
  // 200 allowed from one address.
  for (let index = 0; index < 120; index++) {
    const { status } = await signUp({ username: `teacher-${index}`, email: `${index}@school.example` })
    expect([index, status, (await openLink()).status]).toEqual([index, 200, 200])
  }
})

test('a teacher whose mail was lost gets another by signing up again', async () => {
  const { ask, mails, signUp, openLink, enter } = await open()
  // All three use the same address and password, and each replaces the one before, even under a
  // changed name. The name check says false throughout, since it looks at accounts and not at
  // waiting sign-ups.
  for (const username of ['ida.berg', 'ida', 'ida']) {
    expect((await ask('POST /user/username/exist', { userName: username })).data).toBe(false)
    expect((await signUp({ username })).status).toBe(200)
  }
  // The first mail's sign-up was deleted when the second took its place.
  expect((await openLink(mails[0])).errorMsgKeys).toEqual([KEYS.badLink])
  await openLink()
  expect(await enter()).toEqual([])
})

test("signing up again guesses no waiting teacher's password, and floods nobody with mails", async () => {
  const { mails, signUp, wait } = await open()
  await signUp()
  const guess = { password: 'granite77', confirmpassword: 'granite77' }
  const refusals = [await signUp(guess), await signUp(guess), await signUp(guess), await signUp(guess)]
  expect(refusals.flatMap(({ errorMsgKeys }) => errorMsgKeys)).toEqual(Array(4).fill(KEYS.emailTaken))
  // After four wrong guesses one right sign-up still gets through, and the next is refused
  // although its password is right. The two mails are from the first sign-up and this one.
  expect([(await signUp()).status, (await signUp()).errorMsgKeys]).toEqual([200, ['error.too.many.tries']])
  expect(mails).toHaveLength(2)
  wait(HOUR)
  expect((await signUp()).status).toBe(200)
})

test('name and address are free again after 48 hours, and at once when the mail was not sent', async () => {
  const { wait, mails, signUp, openLink } = await open()
  await signUp()
  // A sign-up counts only while its time is later than now minus 48 hours, so at exactly 48 hours
  // it is over.
  wait(48 * HOUR)
  expect((await openLink()).errorMsgKeys).toEqual([KEYS.badLink])
  expect((await signUp()).status).toBe(200)
  expect(mails).toHaveLength(2)

  // Both tries use the name ida with different addresses. Had the first left its sign-up behind,
  // the second would be refused for the name instead of the mail.
  const broken = await open({ sendMail: () => Promise.reject(new Error('down')) })
  for (const email of [TEACHER.email, 'other@school.example'])
    expect((await broken.signUp({ email })).errorMsgKeys).toEqual(['error.mail.not.sent'])
})

test("a captcha is one browser's, for ten minutes, one try and one account", async () => {
  const { ask, visitor, wait, readCaptcha } = await open()
  const submit = async (caller: Ask, captchaCode: string, username = 'ida') =>
    (
      await caller('POST /register/submit', {
        ...TEACHER,
        username,
        email: `${username}@school.example`,
        captchaCode,
        isValid: true,
      })
    ).errorMsgKeys
  expect(await submit(ask, '')).toEqual([KEYS.captcha])

  const guessed = await readCaptcha(ask)
  // The code is right but the cookie is missing, so no row matches. This failure leaves the
  // owner's picture alone, because only the caller's own row is deleted.
  expect(await submit(visitor(), guessed)).toEqual([KEYS.captcha])
  // The owner's wrong try deletes the row, so the right code fails on the next line.
  expect((await ask('POST /captcha', { userInput: 'wrong' })).data).toBe(false)
  expect(await submit(ask, guessed)).toEqual([KEYS.captcha])

  const late = await readCaptcha(ask)
  // Ten minutes, exactly the picture's lifetime; the end time must be later than now, so it has
  // just run out.
  wait(HOUR / 6)
  expect(await submit(ask, late)).toEqual([KEYS.captcha])

  const solved = await readCaptcha(ask)
  expect((await ask('POST /captcha', { userInput: solved })).data).toBe(true)
  // Neither the successful check above nor a refusal for the name uses the picture up, so a person
  // can correct the form without solving another.
  expect(await submit(ask, solved, 'teacher')).toEqual([KEYS.nameTaken])
  // Two accounts are asked for at once with one picture. A success adds no keys to the flattened
  // list, so a single captcha error means that exactly one got through.
  expect((await Promise.all([submit(ask, solved), submit(ask, solved, 'ole')])).flat()).toEqual([KEYS.captcha])
})

test('with reCAPTCHA the service judges the token, and our own picture counts for nothing', async () => {
  // Stands in for the service and approves only the school's secret together with the token
  // "solved", so the test also proves that both are sent under the right field names.
  const service = createServer(async (request, response) => {
    const form = new URLSearchParams(await text(request))
    response.end(
      JSON.stringify({ success: form.get('secret') === 'school-secret' && form.get('response') === 'solved' }),
    )
  })
  // Port 0 lets the system choose a free one, which the address then tells.
  await new Promise<void>((resolve) => service.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => void service.close())
  const verifyUrl = `http://127.0.0.1:${(service.address() as AddressInfo).port}`
  const { ask, signUp } = await open({ recaptcha: { siteKey: 'site', secretKey: 'school-secret', verifyUrl } })
  const { data: config } = await ask('POST /config/findTenantFeatureDetails')
  expect(config).toMatchObject({ recaptchaClientKey: 'site' })
  expect(JSON.stringify(config)).not.toContain('school-secret')
  // signUp sends a correct picture code along, and the forged token is refused all the same.
  expect((await signUp({ recaptchaToken: 'forged' })).errorMsgKeys).toEqual([KEYS.recaptcha])
  expect((await signUp({ recaptchaToken: 'solved', captchaCode: '' })).status).toBe(200)
})
