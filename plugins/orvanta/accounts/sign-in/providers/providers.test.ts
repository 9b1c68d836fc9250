// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig, type SignInProvider } from '#foundation/users/AppConfig.ts'
import { root } from '#strings/root.ts'
import { AccretionFactory } from '../AccretionFactory.ts'
import { BrokeredLogin } from '../BrokeredLogin.ts'
import { OAUTH_EXCHANGE_TABLE } from '../OAUTH_EXCHANGE_TABLE.ts'
import { RedirectLogin } from './RedirectLogin.ts'
import { Server } from './Server.ts'

const idOf = (name: keyof typeof OAUTH_EXCHANGE_TABLE.EXCHANGEDATA) => OAUTH_EXCHANGE_TABLE.EXCHANGEDATA[name].id
const ORIGIN = 'https://school.example'

/**
 * Only the Office365 record lacks a `clientKey`. An empty one, as Facebook has, still yields an
 * address.
 */
const PROVIDERS: SignInProvider[] = [
  { authProviderId: idOf('Google'), providerName: 'Google', clientKey: 'school' },
  { authProviderId: idOf('Facebook'), providerName: 'Facebook', clientKey: '' },
  { authProviderId: idOf('Clever'), providerName: 'Clever', clientKey: 'c', cleverDistrictId: '123' },
  { authProviderId: idOf('ADFS'), providerName: 'School', clientKey: '', providerURL: `${ORIGIN}/saml/login/alias/x` },
  { authProviderId: idOf('Office365'), providerName: 'Office 365' },
  { authProviderId: 'other', providerName: 'Other', clientKey: 'o' },
]

/** The window that a provider's pages are shown in. */
const popup = { closed: false, location: { href: 'about:blank' }, close: vi.fn() }

beforeEach(() => {
  Object.assign(lang, root)
  // The window is polled with `setInterval`, so the tests move the clock themselves instead of
  // waiting.
  vi.useFakeTimers()
  window.location.href = `${ORIGIN}/orvanta/`
  // Tests change this shared object, so its fields are put back before each of them.
  Object.assign(popup, { closed: false, location: { href: 'about:blank' }, close: vi.fn() })
  // Keeps the requested address in the fake window, where `opened` can read the `state` that was
  // sent.
  vi.spyOn(window, 'open').mockImplementation((url) => {
    popup.location.href = String(url)
    return popup as unknown as Window
  })
  Object.assign(AppConfig, { getProviders: async () => ({ securityDetails: PROVIDERS }) })
})

const opened = () => new URL(popup.location.href)

/** Comes back from the provider with these parameters, the question's own `state` among them unless given. */
async function comeBack(answer: Record<string, string>) {
  // Lets the pending promises run until the window has been opened; before that its address holds
  // no `state` to send back.
  await vi.advanceTimersByTimeAsync(0)
  const state = opened().searchParams.get('state') ?? ''
  // `answer` is spread last, so a `state` given by a test replaces the right one.
  popup.location.href = `${ORIGIN}/orvanta/?${new URLSearchParams({ state, ...answer })}`
  // 600 ms is the default delay of `RedirectLogin.poll`, so exactly one look at the new address
  // takes place.
  await vi.advanceTimersByTimeAsync(600)
}

test('a code is taken from the provider’s own window and given to the back-end', async () => {
  const ask = vi.spyOn(window, 'fetch').mockResolvedValue(Response.json({ data: { code: 'success.user.login' } }))
  const login = BrokeredLogin.login('Google', { role: 'STAFF' })
  await comeBack({ code: 'abc' })
  // The stubbed answer holds only `code`; `CodeExchangeServer.vowSession` adds the provider's code
  // and the role to it.
  expect(await login).toMatchObject({ data: { code: 'success.user.login', oAuthAuthCode: 'abc', role: 'STAFF' } })
  const [url, request] = ask.mock.calls[0]!
  expect(String(url)).toContain('/fundara/login/oauth/google/callback')
  // The whole body is compared, so an extra key such as `deviceId`, which is meant for the
  // PowerPoint plugin, would fail here.
  expect(JSON.parse(String(request!.body))).toEqual({
    sourceSystem: 'Orvanta',
    sourceVersion: '3.0.0',
    code: 'abc',
    callbackUrl: ORIGIN,
    role: 'STAFF',
  })
  expect(popup.close).toHaveBeenCalled()
})

// The first answer does have a code, but `stolen` isn't the state that was sent. The other two
// have none, so `poll` rejects with the parsed parameters and the provider's `mapErrors` turns
// that record into a code.
test.each([
  ['an answer to another question', 'Google', { code: 'abc', state: 'stolen' }, 'INTERNAL_ERROR'],
  ['a person who says no', 'Google', { error: 'access_denied' }, 'USER_CANCELLED'],
  ['an unknown application', 'Facebook', { error_code: '100' }, 'BAD_ACCRETION'],
])('%s is no sign-in', async (_, name, answer, code) => {
  const login = BrokeredLogin.login(name)
  // Attached before the answer arrives, because the promise rejects while the timers advance and
  // would otherwise count as unhandled.
  const failure = expect(login).rejects.toBe(code)
  await comeBack(answer)
  await failure
})

// The last key isn't in the `CODES` table of `CodeExchangeServer`, so it ends as the general
// error.
test.each([
  ['error.login.wrong.role', 'WRONG_ROLE'],
  ['error.login.terms.conditions', 'CONSENT_REQUIRED'],
  ['error.of.tomorrow', 'INTERNAL_ERROR'],
])('the back-end’s refusal %s becomes %s', async (key, code) => {
  vi.spyOn(window, 'fetch').mockResolvedValue(Response.json({ errorMsgKeys: [key] }, { status: 403 }))
  const failure = expect(BrokeredLogin.login('Google')).rejects.toBe(code)
  await comeBack({ code: 'abc' })
  await failure
})

test('the school’s own provider needs no exchange, and its start page on our origin is not the end', async () => {
  const ask = vi.spyOn(window, 'fetch')
  const login = BrokeredLogin.login('ADFS')
  // Two looks find an address that begins with our origin but contains `saml/login/alias`, so
  // polling goes on.
  await vi.advanceTimersByTimeAsync(1200)
  expect(popup.close).not.toHaveBeenCalled()
  // `AdfsServer` adds the state to the address by itself and expects it back, although the record
  // has no `urlParts`.
  const state = new URL(String(vi.mocked(window.open).mock.lastCall?.[0])).searchParams.get('state')
  popup.location.href = `${ORIGIN}/?code=success.user.login&state=${state}`
  await vi.advanceTimersByTimeAsync(600)
  expect(await login).toEqual({ data: { code: 'success.user.login' } })
  expect(ask).not.toHaveBeenCalled()
})

test.each([
  ['Office365', 'INCOMPLETE_ACCRETION'],
  ['Other', 'PROVIDER_UNAVAILABLE'],
  ['Nobody', 'PROVIDER_UNAVAILABLE'],
])('%s can’t be chosen: %s', async (name, code) => {
  await expect(BrokeredLogin.login(name)).rejects.toBe(code)
})

test('each provider gets the address that it knows', async () => {
  const factory = new AccretionFactory()
  const partsOf = async (name: string, options?: object) =>
    (await factory.make(name, options)).accretion.runtimeConfig!.urlParts!.query!
  expect(await partsOf('Facebook')).toMatchObject({ redirect_uri: `${ORIGIN}/`, client_id: '' })
  expect(await partsOf('GoogleDriveApp', { client_id: 'drive' })).toMatchObject({ client_id: 'drive' })
  expect(await partsOf('Google', { endpoint: '/elsewhere' })).toMatchObject({
    redirect_uri: ORIGIN,
    client_id: 'school',
  })
  // This sign-in is never answered, only its address matters; the empty `catch` swallows a late
  // refusal.
  void BrokeredLogin.login('Clever').catch(() => {})
  await vi.advanceTimersByTimeAsync(0)
  // The district must come last, since `CleverServer` appends it to the finished address, after
  // the state.
  expect(popup.location.href).toMatch(/&district_id=123$/)
})

// A closed window is noticed at the next look as `PING_FAILED`, which `mapAnswer` turns into
// `USER_CANCELLED`. A blocked one fails at opening, and its code passes through unchanged.
test('a blocked or closed window is told apart', async () => {
  const closed = expect(BrokeredLogin.login('Google')).rejects.toBe('USER_CANCELLED')
  await vi.advanceTimersByTimeAsync(0)
  popup.closed = true
  await vi.advanceTimersByTimeAsync(600)
  await closed
  vi.mocked(window.open).mockReturnValue(null)
  await expect(BrokeredLogin.login('Google')).rejects.toBe('POPUP_BLOCKED')
})

// Splitting `code=a=b` at each `=` leaves `a` as the value. A second `?`, a nameless pair or a
// broken escape such as `%zz` voids all the parameters, not just the bad one.
test.each([
  [`${ORIGIN}/?code=a%20b&state=x`, { code: 'a b', state: 'x' }],
  [`${ORIGIN}/?code=a=b`, { code: 'a' }],
  [`${ORIGIN}/?code=a?b`, {}],
  [`${ORIGIN}/?code=a&=b`, {}],
  [`${ORIGIN}/?code=%zz`, {}],
  [undefined, {}],
])('reads %s', (address, codes) => {
  expect(RedirectLogin.parseCodes(address)).toEqual(codes)
})

test.each([
  [undefined, 'http://localhost'],
  [
    { protocol: 'https', hostname: 'a.example', port: 80, pathname: '/b', query: { c: 'd e' } },
    'https://a.example/b?c=d+e',
  ],
  [{ hostname: 'a.example', port: 8080 }, 'http://a.example:8080'],
])('writes an address', (parts, address) => {
  expect(Server.buildUrl(parts)).toBe(address)
})
