import { SAML } from '@node-saml/node-saml'
import { expect, onTestFinished, test, vi } from 'vitest'
import { type AuthenticationProviderRecord, PROVIDER_TYPE_IDS, SETUP_REFUSALS } from '../../../contract/setup.ts'
import type { Mail } from '../../mail/outbox.ts'
import { newWayIn } from '../../seed/ownSchool.ts'
import type { ServerOptions } from '../../server.ts'
import { startTestServer } from '../../testServer.ts'
import { readIdentity } from '../signInProviders/askProvider.ts'
import { startStandInProvider } from '../signInProviders/standInProvider.ts'
import { addStaff, trySignIn } from '../users/testUsers.ts'
import { SAML_PATH } from './records.ts'
import { standInAdfs, startStandInDirectory } from './standIns.ts'

const SAVE = 'POST /authenticationProvider'
/**
 * The basis of most saves here. Having no `id`, it asks for a new provider each time.
 */
const GOOGLE = {
  authProviderId: PROVIDER_TYPE_IDS.GOOGLE,
  providerName: 'Google',
  key: 'school',
  secret: 'school-secret',
  uiLoginEnabled: true,
}
const NOOR = { userName: 'noor', emailAddress: 'noor@school.example', externallyAuthorized: true }
/**
 * Noor hasn't accepted the terms, so this key shows that the provider's word was taken and her
 * account was found.
 */
const NEEDS_TERMS = 'error.login.terms.conditions'

async function startSchool(options?: ServerOptions) {
  const provider = await startStandInProvider()
  onTestFinished(provider.close)
  const { tokenUrl, profileUrl } = provider.settings
  const server = await startTestServer({ providerAddresses: { tokenUrl, profileUrl }, ...options })
  const admin = await server.signIn('admin')
  const noor = (await admin('POST /staff/save', { user: NOOR })).data as { id: string }
  // Gives the first error key of a return from Google, or undefined if there is none.
  const comeBack = async (code = 'code-of-noor') =>
    (await server.visitor()('POST /login/oauth/google/callback', { code, role: 'STAFF' })).errorMsgKeys[0]
  return { server, admin, noor, comeBack, provider }
}

test('a stored provider works at once, keeps its secret, and follows its switches', async () => {
  const { server, admin, comeBack } = await startSchool()
  // Asked as a visitor, because the sign-in page is shown before anybody is known.
  const buttons = async () =>
    ((await server.visitor()('GET /config/security')).data as { securityDetails: object[] }).securityDetails
  const saved = await admin(SAVE, GOOGLE)
  expect(await buttons()).toMatchObject([{ providerName: 'Google', clientKey: 'school' }])
  // A second Google without an id is refused instead of replacing the first.
  expect((await admin(SAVE, GOOGLE)).errorMsgKeys).toEqual([SETUP_REFUSALS.providerExists])
  const record = saved.data as AuthenticationProviderRecord
  // The record came back without its secret and is saved like that. The sign-in below still works,
  // so a missing secret means that the stored one is kept.
  await admin(SAVE, { ...record, providerName: 'Our Google' })
  expect(await comeBack()).toBe(NEEDS_TERMS)
  // The whole table is searched as well, so the secret may not lie there in clear either.
  const told = [saved, await admin('GET /authenticationProvider/list'), server.db.all('SELECT * FROM auth_provider')]
  expect(JSON.stringify(told)).not.toContain('school-secret')

  const hasDrive = async () => JSON.stringify(await admin('POST /drive/menu')).includes('Google Drive')
  expect(await hasDrive()).toBe(false)
  // The two switches work apart: the sign-in button goes and a return from Google is refused,
  // while the drive appears in the menu.
  await admin(SAVE, { ...record, uiLoginEnabled: false, driveEnabled: true })
  expect([await buttons(), await comeBack(), await hasDrive()]).toEqual([[], 'error.login.internal.error', true])

  // A stored secret belongs to its kind of provider. Changing the kind without a new secret is
  // refused.
  const otherType = await admin(SAVE, { ...record, authProviderId: PROVIDER_TYPE_IDS.CLEVER })
  expect(otherType.errorMsgKeys).toEqual(['error.auth.provider.secret.required'])
  await admin('DELETE /authenticationProvider', record)
  expect(await hasDrive()).toBe(false)
})

test('a product’s page learns the key of the school’s own Facebook, for its button there', async () => {
  const { server, admin } = await startSchool()
  const askKey = async () =>
    (await server.visitor()('POST /login/oauth/key', { oauthProvider: 'facebook' })).data as object
  // With no Facebook set up the key is null, not an error.
  expect(await askKey()).toEqual({ providerKey: null })
  await admin(SAVE, { ...GOOGLE, authProviderId: PROVIDER_TYPE_IDS.FACEBOOK, providerName: 'Facebook', key: 'our-app' })
  expect(await askKey()).toEqual({ providerKey: 'our-app' })
})

const HAS_PASSWORD = 'oauth.account.has.password'

test('an external account is linked only by a verified address that no other account has', async () => {
  const { admin, noor, comeBack } = await startSchool()
  const UNKNOWN = 'oauth.registration.disabled'
  await admin(SAVE, GOOGLE)
  expect(await comeBack('code-of-an-impostor')).toBe(UNKNOWN)
  // A student with the same address makes it ambiguous, and noor is refused although nothing about
  // her own account has changed. Deleting the student settles it.
  const child = await admin('POST /student/save', { user: { ...NOOR, userName: 'child' } })
  expect(await comeBack()).toBe(UNKNOWN)
  await admin('POST /student/delete', child.data)
  const password = { password: 'pebble17', confirmPassword: 'pebble17' }
  // Once the account has a password of its own, the provider no longer opens it. Switching back to
  // external restores the way in without any new link.
  await admin('POST /staff/save', { id: noor.id, user: { externallyAuthorized: false, ...password } })
  expect(await comeBack()).toBe(HAS_PASSWORD)
  await admin('POST /staff/save', { id: noor.id, user: { externallyAuthorized: true } })
  expect(await comeBack()).toBe(NEEDS_TERMS)
  await admin('POST /staff/save', { id: noor.id, user: { userStatus: false } })
  expect(await comeBack()).toBe('error.login.account.inactive')

  // For Office 365 the principal name counts as the verified address, and `mail` is passed over
  // even though it names noor.
  const claimed = { id: '1', mail: NOOR.emailAddress, userPrincipalName: 'eve@elsewhere.example' }
  expect(readIdentity(claimed, 'Office365').verifiedEmail).toBe('eve@elsewhere.example')
})

// Each case is a change after which the earlier link may no longer hold: another address, or a
// password of the account's own.
test.each([
  [{ emailAddress: 'another.noor@school.example' }, 'oauth.registration.disabled'],
  [{ externallyAuthorized: false, password: 'pebble17', confirmPassword: 'pebble17' }, HAS_PASSWORD],
])('whoever was linked to an account is out once it gets %o', async (user, refusal) => {
  const { server, admin, noor, comeBack } = await startSchool()
  const sessions = () => server.db.all('SELECT 1 FROM session WHERE account_id = ?', noor.id).length
  await admin(SAVE, GOOGLE)
  // Brings about the link and the session that the changes below are measured against.
  await comeBack()
  // Only the case of a letter differs, so it is still the same address and the session stays.
  await admin('POST /staff/save', { id: noor.id, user: { emailAddress: 'Noor@school.example' } })
  expect(sessions()).toBe(1)
  await admin('POST /staff/save', { id: noor.id, user })
  // Both ways are closed: the open session has ended, and a new return from Google is refused.
  expect([await comeBack(), sessions()]).toEqual([refusal, 0])
})

test('the operator’s providers are listed, but not changed; those of the tenant need the higher right', async () => {
  const provider = await startStandInProvider()
  onTestFinished(provider.close)
  // Here the provider comes from the server's own options instead of the school's table.
  const { server, admin } = await startSchool({ signInProviders: [provider.settings] })
  const [listed] = (await admin('GET /authenticationProvider/list')).data as AuthenticationProviderRecord[]
  expect(listed).toMatchObject({ providerName: 'Google', readOnly: true })
  expect((await admin(SAVE, { ...listed, secret: 'other' })).status).toBe(400)
  // The school can't add a second Google beside the operator's, which is a conflict (409) and not
  // a bad request.
  expect((await admin(SAVE, GOOGLE)).status).toBe(409)
  expect((await admin('DELETE /authenticationProvider', listed)).status).toBe(400)

  const adfs = { authProviderId: PROVIDER_TYPE_IDS.ADFS, providerName: 'School', metadata: standInAdfs().metadata }
  const { data: stored } = await admin('POST /tenant/authentication', adfs)
  const { ask } = await addStaff(server, admin, 'helper', 'AUTHENTICATION_PROVIDER_MANAGE')
  // The right to manage providers isn't enough for ADFS: neither saving nor deleting works by the
  // ordinary routes, though the administrator could store it by the tenant's.
  expect([(await ask(SAVE, adfs)).status, (await ask('DELETE /authenticationProvider', stored)).status]).toEqual([
    400, 400,
  ])
  // An unclosed element stands for metadata that can't be parsed. It is refused on saving, before
  // anybody tries to sign in with it.
  const broken = await admin('POST /tenant/authentication', { ...(stored as object), metadata: '<a>' })
  expect(broken.errorMsgKeys).toEqual(['error.tenant.config.authentication.invalid.metadata.malformed.xml'])
})

test('with a directory the password of an external account is checked there', async () => {
  const { server, admin, noor } = await startSchool()
  const directory = {
    authProviderId: PROVIDER_TYPE_IDS.LDAP,
    providerName: 'Directory',
    ...(await startStandInDirectory()),
  }
  const record = (await admin(SAVE, directory)).data as object
  // A login with a star in it. If it reached the directory unescaped, it would match noor, and her
  // password would open this account.
  await admin('POST /student/save', { user: { userName: 'noo*', externallyAuthorized: true } })
  const outcome = async (login: string, password?: string) => (await trySignIn(server, login, password)).errorMsgKeys[0]
  expect(await outcome('noor', 'from-directory')).toBe(NEEDS_TERMS)
  // The empty password matters on its own, because a directory may accept a bind without one.
  for (const [login, password] of [
    ['noor', 'wrong'],
    ['noor', ''],
    ['noo*', 'from-directory'],
  ] as const)
    expect(await outcome(login, password)).toBe('error.login.bad.credentials')
  // The teacher's account isn't external, so its own password still works while a directory is set
  // up.
  expect(await outcome('teacher')).toBeUndefined()

  const helper = await addStaff(server, admin, 'helper', 'AUTHENTICATION_PROVIDER_MANAGE')
  expect((await helper.ask(SAVE, record)).status).toBe(200)
  // As soon as an external account holds a right that the helper lacks, the helper may no longer
  // change the directory that checks its password. The same save went through a moment before.
  await admin('POST /staff/save', { id: noor.id, user: {}, includes: [{ id: 'USER_MANAGE' }] })
  expect((await helper.ask(SAVE, record)).errorMsgKeys).toEqual([SETUP_REFUSALS.outranked])

  const elsewhere = { ...record, url: 'ldap://127.0.0.1:9' }
  // The stored password of the searching user isn't sent to a new address; it has to be entered
  // again.
  expect((await admin(SAVE, elsewhere)).errorMsgKeys).toEqual(['error.auth.provider.admin.pass.required'])
  // Two failures that aren't the person's fault. Nobody listens at the first address; in the
  // second case the searching user's password is wrong, which must not be reported as noor's.
  for (const [settings, refusal, reason] of [
    [elsewhere, 'error.login.directory', 'connect ECONNREFUSED'],
    [record, 'error.login.directory.settings', 'the user who searches was refused (Code: 0x31)'],
  ] as const) {
    await admin(SAVE, { ...settings, adminPassword: 'other' })
    expect(await outcome('noor', 'from-directory')).toBe(refusal)
    expect(server.told.at(-1)).toContain(`refused: sign-in at directory: ${reason}`)
  }
  // The page gave the same answer for both logins, while the log tells a wrong password from an
  // unknown name, with the star intact.
  expect(server.told.join()).toMatch(/wrong password of "noor".*the directory finds nobody for "noo\*"/)
})

test('a password that the directory checks can’t be chosen here, as it would let nobody in', async () => {
  const mails: Mail[] = []
  const { server, admin } = await startSchool({ sendMail: (mail) => mails.push(mail) })
  const teacher = await server.signIn('teacher')
  const { id } = (await teacher('POST /login/user')).data as { id: string }
  // External, but without a directory yet. The first check below shows that such an account can
  // still use a password of its own.
  await admin('POST /staff/save', { id, user: { externallyAuthorized: true } })
  // Asks for a reset and looks at each place that might offer a password: the mail, the operator's
  // way in, and the profile.
  const whatIsOffered = async () => {
    await server.visitor()('POST /password/reset/send', { email: 'teacher@demo-school.example' })
    const { hasPassword } = (await teacher(`GET /profile/${id}`)).data as { hasPassword: boolean }
    const told = [mails.at(-1)!.text, newWayIn(server.db, 'teacher', server.url, Date.now())]
    return { hasLink: /reset-password/.test(told.join()), hasPassword }
  }
  expect(await whatIsOffered()).toEqual({ hasLink: true, hasPassword: true })
  const directory = { authProviderId: PROVIDER_TYPE_IDS.LDAP, providerName: 'Directory' }
  await admin(SAVE, { ...directory, ...(await startStandInDirectory()) })
  // Saving the directory is the sole change since the last check, and it takes away both the link
  // and the password field.
  expect(await whatIsOffered()).toEqual({ hasLink: false, hasPassword: false })
  expect(mails.at(-1)?.text).toContain('Your school keeps the password of teacher.')
  const password = { password: 'pebble17', repeatPassword: 'pebble17' }
  // An administrator can't set one either.
  expect((await admin('POST /user/password/save', { userId: id, ...password })).status).toBe(403)
})

test('ADFS lets in the browser that has asked, by a signed answer to that question, once', async () => {
  const { server, admin } = await startSchool()
  const adfs = standInAdfs()
  const entries = { authProviderId: PROVIDER_TYPE_IDS.ADFS, providerName: 'School', uiLoginEnabled: true }
  await admin('POST /tenant/authentication', { ...entries, metadata: adfs.metadata })
  // With the terms accepted noor can get all the way in, which the other tests stop short of.
  server.db.run("UPDATE account SET terms_accepted_at = 1 WHERE login = 'noor'")
  const audience = server.url + SAML_PATH
  expect((await admin('GET /config/security')).data).toMatchObject({ securityDetails: [{ providerURL: audience }] })
  // Reduces each cookie to its name and value, the form in which a browser sends it back.
  const cookieOf = (response: Response) =>
    response.headers
      .getSetCookie()
      .map((cookie) => cookie.split(';')[0])
      .join('; ')
  // `fetch` doesn't pass for a page being opened by itself, and the routes that begin and end the
  // sign-in accept only navigation.
  const asWindow = { 'Sec-Fetch-Dest': 'document' }
  const placeOf = (response: Response) => response.headers.get('Location') ?? ''
  // Redirects aren't followed, so the request id can be read from the address of ADFS. The result
  // also holds what `adfs.answer` needs, which lets a forgery change one property of it.
  const begin = async () => {
    const response = await fetch(`${audience}?state=mine`, { redirect: 'manual', headers: asWindow })
    const requestId = new URL(placeOf(response)).searchParams.get('RelayState') ?? ''
    return { requestId, audience, email: NOOR.emailAddress, cookie: cookieOf(response) }
  }
  // Plays the browser by hand: the post comes from another site and brings no cookie, and the
  // cookie is added on the way to the second step. A refused post leads to the start page and is
  // returned as it is.
  const comeBack = async ({ requestId, cookie }: { requestId: string; cookie: string }, SAMLResponse: string) => {
    const body = new URLSearchParams({ RelayState: requestId, SAMLResponse })
    const posted = await fetch(audience, {
      method: 'POST',
      body,
      redirect: 'manual',
      headers: { Origin: 'https://adfs.school.example' },
    })
    const isSentOn = placeOf(posted).startsWith(SAML_PATH)
    return isSentOn
      ? fetch(server.url + placeOf(posted), { redirect: 'manual', headers: { ...asWindow, cookie } })
      : posted
  }

  // Both answers are genuine and signed, so what fails is the search for an account. The page
  // learns which of the two it was, and the state comes back with the error.
  for (const [email, error, reason] of [
    ['teacher@demo-school.example', 'ACCOUNT_HAS_PASSWORD', 'signs in by a password here'],
    ['eve@school.example', 'USER_NOT_FOUND', 'has no account that signs in there'],
  ]) {
    const request = await begin()
    const response = await comeBack(request, adfs.answer({ ...request, email: email! }))
    expect(placeOf(response)).toBe(`/?error=${error}&state=mine`)
    expect(server.told.at(-1)).toContain(`sign-in at ADFS: "${email}" ${reason}`)
  }

  // This request and its answer are kept, because the forgeries below use them again.
  const first = await begin()
  const answer = adfs.answer(first)
  const welcome = await comeBack(first, answer)
  expect(placeOf(welcome)).toBe('/?code=success.user.login&state=mine')
  // The cookie from the last redirect is a full session, and it is noor's.
  const { data: user } = await server.visitor()('POST /login/user', undefined, { Cookie: cookieOf(welcome) })
  expect(user).toMatchObject({ userName: 'noor' })

  type Request = typeof first
  // Each of these differs from the successful sign-in in one respect. They get a fresh request, so
  // a refusal can't be put down to an old one, except where reuse is the point.
  const forgeries: Record<string, (request: Request) => Promise<Response>> = {
    'a second time': () => comeBack(first, answer),
    'to another question': (request) => comeBack(request, answer),
    unsigned: (request) => comeBack(request, adfs.answer({ ...request, isSigned: false })),
    'of thousands of elements, at once': (request) =>
      comeBack(request, Buffer.from(`<a ID="b">${'<a/>'.repeat(40_000)}</a>`).toString('base64')),
    'by another key': (request) => comeBack(request, standInAdfs().answer(request)),
    'for another school': (request) =>
      comeBack(request, adfs.answer({ ...request, audience: 'https://other.example' })),
    'in another browser': (request) => comeBack({ ...request, cookie: first.cookie }, adfs.answer(request)),
    'for who isn’t external': (request) =>
      comeBack(request, adfs.answer({ ...request, email: 'admin@demo-school.example' })),
  }
  for (const [name, forge] of Object.entries(forgeries)) {
    const response = await forge(await begin())
    // The first eight characters are exactly `/?error=`, whichever error follows. No cookie may be
    // set, so no session has begun.
    expect([placeOf(response).slice(0, 8), cookieOf(response)], name).toEqual(['/?error=', ''])
  }
  // The page only says that it didn't work.
  expect(server.told.join()).toMatch(/refused: sign-in at ADFS: .*audience.*https:\/\/other\.example/i)

  // Each attribute costs time, and the parser takes them without quotes and values, too.
  const look = vi.spyOn(SAML.prototype, 'validatePostResponseAsync')
  // The three forms are `a0=""`, `a0=b` and a bare `a0`. The first brings 6000 quotes, over the
  // limit of 5000; the others bring none and are caught because their tag isn't well formed.
  for (const value of ['=""', '=b', '']) {
    const attributes = Array.from({ length: 3000 }, (_, index) => ` a${index}${value}`).join('')
    await comeBack(await begin(), Buffer.from(`<Response${attributes}/>`).toString('base64'))
  }
  // A refusal alone wouldn't prove much, as the library would refuse these answers too. What
  // counts is that it isn't called.
  expect(look).not.toHaveBeenCalled()
})
