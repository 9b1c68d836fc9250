/*
 * Takes users through signing in at an outside provider, over HTTP, from the provider's code to an
 * account or a refusal. Each test starts its own provider and a school that knows it, and a
 * visitor keeps its sign-in from one request to the next. A newcomer needs two steps in order: the
 * callback hands out a registration key, and submitting the registration spends it.
 */
import { expect, onTestFinished, test } from 'vitest'
import { startTestServer } from '../../testServer.ts'
import type { SignInProvider } from './SignInProvider.ts'
import { startStandInProvider } from './standInProvider.ts'

const CALLBACK = 'POST /login/oauth/google/callback'
const NOOR = { code: 'code-of-noor', callbackUrl: 'http://school.example', role: 'STAFF' }

/**
 * The settings override those of the test provider, so a test names only what differs. The
 * provider is closed when the test that started it ends.
 */
async function startSchool(settings?: Partial<SignInProvider>) {
  const provider = await startStandInProvider(settings)
  onTestFinished(provider.close)
  return startTestServer({ signInProviders: [provider.settings] })
}

test('a newcomer gets an account once the terms are accepted, and is known from then on', async () => {
  const { visitor } = await startSchool()
  const ask = visitor()
  const newcomer = await ask(CALLBACK, NOOR)
  expect(newcomer).toMatchObject({
    data: { oAuthProviderId: 'Google', firstName: 'Noor' },
    infoMsgKeys: ['success.oauth.new.user.proceed.to.registration'],
  })
  // The callback alone signs nobody in; it has only kept the newcomer's identity under the key.
  expect((await ask('POST /login/user')).status).toBe(401)

  // The changed subject must have no effect, since the identity kept with the key is what counts.
  // If it were taken from here, Noor's next sign-in would not lead to this account.
  const registration = { ...(newcomer.data as object), subject: 'somebody-else', emailOptIn: true }
  expect(await ask('POST /register/oauth/submit', registration)).toMatchObject({ data: { code: 'success.user.login' } })
  const { data: user } = await ask('POST /login/user')
  expect(user).toMatchObject({ firstName: 'Noor', userType: 'STAFF' })
  expect((await ask('GET /profile/')).data).toMatchObject({ emailOptIn: 'true' })
  // `takeNewcomer` deletes the row when it is used, so the same key is refused the second time.
  expect((await ask('POST /register/oauth/submit', registration)).status).toBe(400)

  const again = visitor()
  expect((await again(CALLBACK, NOOR)).data).toMatchObject({ code: 'success.user.login' })
  expect((await again('POST /login/user')).data).toMatchObject({ id: (user as { id: string }).id })
})

test('a newcomer whose account was made while they read the terms is let into that one', async () => {
  const { visitor, db } = await startSchool()
  const ask = visitor()
  const newcomer = (await ask(CALLBACK, NOOR)).data as { subject: string }
  // As the import of a class from Google does.
  const id = db.value<string>("SELECT id FROM account WHERE login = 'student1'")!
  // The link appears between the two steps, when the key has already been given out. Submitting
  // must then find this account instead of making another for the same subject.
  db.run("INSERT INTO provider_identity (provider, subject, account_id) VALUES ('Google', ?, ?)", newcomer.subject, id)
  db.run('UPDATE account SET terms_accepted_at = NULL WHERE id = ?', id)
  expect((await ask('POST /register/oauth/submit', newcomer)).status).toBe(200)
  expect((await ask('POST /login/user')).data).toMatchObject({ id })
})

// Each row gives the provider's settings, the route, what changes in the request, and the expected
// status and message. A wrong code gives 401, while a provider that can't be reached or isn't set
// up gives 409.
test.each([
  ['a code that the provider doesn’t know', {}, CALLBACK, { code: 'guess' }, 401, 'error.login.bad.credentials'],
  [
    'a newcomer where the school makes the accounts',
    { newAccounts: [] },
    CALLBACK,
    {},
    409,
    'oauth.registration.disabled',
  ],
  ['a student where only staff may sign up', {}, CALLBACK, { role: 'STUDENT' }, 409, 'oauth.registration.disabled'],
  [
    'a provider that the school hasn’t set up',
    {},
    'POST /login/oauth/clever/callback',
    {},
    409,
    'error.login.internal.error',
  ],
  [
    'a provider that doesn’t answer',
    { tokenUrl: 'http://127.0.0.1:9/' },
    CALLBACK,
    {},
    409,
    'error.login.internal.error',
  ],
] as const)('turns away %s', async (_, settings, route, body, status, key) => {
  const { visitor } = await startSchool(settings)
  expect(await visitor()(route, { ...NOOR, ...body })).toMatchObject({ status, errorMsgKeys: [key] })
})

// The message must be the same in both cases: where newcomers are welcome, the address of an
// account with a password still keeps a second account from being made.
test.each<[string, SignInProvider['newAccounts']]>([
  ['makes the accounts itself', []],
  ['takes newcomers', ['STAFF']],
])('who has an account with a password is told to use that where the school %s', async (_, newAccounts) => {
  const { visitor, db } = await startSchool({ newAccounts })
  db.run("UPDATE account SET email = 'noor@school.example' WHERE login = 'teacher'")
  expect((await visitor()(CALLBACK, NOOR)).errorMsgKeys).toEqual(['oauth.account.has.password'])
})

test('a whole school can sign in from one address, but guessing ends', async () => {
  const { visitor } = await startSchool()
  const ask = visitor()
  // Sends 225 requests, 45 at a time, and returns the different statuses in the order in which
  // they first came.
  const tryMany = async (code: string) => {
    const statuses = new Set<number>()
    for (let round = 0; round < 5; round++) {
      const answers = await Promise.all(Array.from({ length: 45 }, () => ask(CALLBACK, { ...NOOR, code })))
      for (const { status } of answers) statuses.add(status)
    }
    return [...statuses]
  }
  expect(await tryMany(NOOR.code)).toEqual([200])
  expect(await tryMany('outage')).toEqual([409])
  // Only refused codes count towards the limit: 450 requests have gone before without a 403. The
  // order shows that wrong codes first get their plain refusal and are blocked later.
  expect(await tryMany('guess')).toEqual([401, 403])
})

test('the sign-in window learns of the providers, but not their secrets', async () => {
  const { visitor } = await startSchool()
  const answer = await visitor()('GET /config/security')
  expect(answer.data).toMatchObject({ securityDetails: [{ providerName: 'Google', clientKey: 'school' }] })
  // The whole answer is searched, not just the provider's entry. `describeProviders` picks its
  // fields by name, so a field added to the settings stays out until it is listed there.
  expect(JSON.stringify(answer)).not.toContain('secret')
})
