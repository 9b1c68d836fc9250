// @vitest-environment happy-dom
import { act, type ReactElement } from 'react'
import { createRoot } from 'react-dom/client'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { SchoolRequests } from '#main-process/services/schoolRequests.ts'
import { readSettings } from '#main-process/settings.ts'
import { shareSettings } from '#main-process/shareSettings.ts'
import { typeText } from '#ui-kit/testing/typeText.ts'

// Vitest hoists this call above the imports, so the modules imported below already get the test
// host.
vi.mock('../../host.ts', () => import('../../testing/host.ts'))

import { OAUTH_PROVIDER_IDS } from '../../constants/OAUTH_PROVIDERS.ts'
import { authService } from '../../services/authService.ts'
import { rememberedLogin } from '../../services/rememberedLogin.ts'
import { tenantService } from '../../services/tenantService.ts'
import { memory } from '../../testing/host.ts'
import { LoginForm } from './LoginForm.tsx'
import { LoginPanel } from './LoginPanel.tsx'
import { providerAddress } from './providerAddress.ts'
import { ToSPanel } from './ToSPanel.tsx'

const { shared } = memory.shell.windows
/**
 * Not emptied between the tests, which is why a test reads the latest entry with at(-1).
 */
const opened: Array<{ orVantaURL: string }> = []
/**
 * Keeps the requests in their order, also those that nobody answers, as the push comes before the
 * throw.
 */
let asked: Array<{ url: string; json?: object }>
/** The data that back-ends answer, now or later, by the end of the address; nobody answers elsewhere. */
let answers: Record<string, unknown>
let root: ReturnType<typeof createRoot>

beforeEach(() => {
  // Tells React that updates run inside act; without it React warns that the environment isn't set
  // up for that.
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
  localStorage.clear()
  // A school left over from the test before would keep proposeTenant from asking for a suggestion.
  shared.set('tenant', undefined)
  // The default school counts in most of these tests, because answers holds nothing for the
  // request for a suggestion.
  shareSettings(
    memory.shell,
    readSettings({ ORVANTA_TENANT: 'https://default.example', ORVANTA_PUBLIC_SITE: 'orvanta.example' }),
  )
  asked = []
  // An empty answer at the first end is enough for an address to pass as a school's. Tests that
  // need providers replace the second.
  answers = { 'config/findTenantFeatureDetails': {}, 'config/security': {} }
  // An address is matched by its end; one that contains "nobody" or matches no key fails like a
  // silent server. Since the stored value is awaited, a promise put into answers keeps a request
  // open until the test resolves it.
  memory.shell.services.provide<Pick<SchoolRequests, 'request'>>('school-requests', ['shell'], () => ({
    request: async ({ url, json }) => {
      asked.push({ url, json: json as object })
      const path = Object.keys(answers).find((end) => url.endsWith(end))
      if (!path || url.includes('nobody')) throw new Error('Nobody answers')
      return { status: 200, body: { data: await answers[path] } }
    },
  }))
  // Opens no window but keeps the options, from which a test can read the provider's address and
  // the state in it.
  memory.shell.services.provide('web-app-windows', ['shell'], () => ({
    openOrvanta: (options: { orVantaURL: string }) => void opened.push(options),
  }))
  document.body.innerHTML = '<main></main>'
  root = createRoot(document.querySelector('main')!)
})
// Unmounts inside act, so that the clean-ups of the effects have run before the next test begins.
afterEach(() => act(() => root.unmount()))

/**
 * The async callback lets act also render what follows from promises that settle right away, such
 * as a proposal or an address check that isn't held.
 */
const show = (element: ReactElement) => act(async () => root.render(element))
/**
 * The assertion hides a missing element, so a test fails where it first uses it. Tests that expect
 * nothing to be there call document.querySelector themselves.
 */
const find = <Found extends HTMLElement>(selector: string) => document.querySelector<Found>(selector)!
const press = (selector: string) => act(async () => find(selector).click())
/**
 * The address field is recognised by its dir attribute, which the form sets because addresses run
 * from left to right in any language.
 */
const address = () => find<HTMLInputElement>('input[dir]')

/** The answer at this end of the address comes when the test says so. */
function holdAnswer(end: string) {
  // Replaced before the function returns, as the executor of a promise runs at once; the empty
  // function only gives the variable a value until then.
  let resolve: (data: unknown) => void = () => {}
  answers[end] = new Promise((fulfil) => {
    resolve = fulfil
  })
  // Resolves inside act, so that the updates that follow are rendered before the test goes on.
  return { arrive: (data: unknown) => act(async () => resolve(data)) }
}

const type = (field: HTMLInputElement, text: string) => act(async () => typeText(field, text))

// The columns are what is typed, kept and shown. localhost:4100 gets http, riverside.example loses
// its blanks and slash and gets https, and orvanta.example, the public site of the settings above,
// is kept with prod in front but shown without it.
test.each([
  ['localhost:4100', 'http://localhost:4100', 'http://localhost:4100'],
  [' riverside.example/ ', 'https://riverside.example', 'https://riverside.example'],
  ['orvanta.example', 'https://prod.orvanta.example', 'https://orvanta.example'],
])('whoever types %j works with %s and reads %s', async (typed, tenant, displayed) => {
  await show(<LoginPanel />)
  await type(address(), typed)
  await press('[type=submit]')
  expect([tenantService.tenant, shared.get('tenant')]).toEqual([tenant, tenant])
  expect(find('.mod-tenant').textContent).toBe(displayed)
})

test('without a suggestion the default school is proposed, and a wrong address doesn’t take its place', async () => {
  const close = vi.fn()
  await show(<LoginPanel onCloseRequest={close} />)
  expect(address().value).toBe('https://default.example')
  await type(address(), 'nobody.example')
  await press('[type=submit]')
  expect(find('.help-block.error').textContent).toContain('There is no Orvanta school at this address')
  expect(tenantService.tenant).toBe('https://default.example')
  // Cancel is the first button, as it stands before the submit button.
  await press('.login-buttons > button')
  expect(close).toHaveBeenCalledOnce()
})

test('an empty address is told as missing', async () => {
  await show(<LoginPanel />)
  // Emptying the field also drops the proposal; otherwise the submit would take the default school
  // instead of telling that the address is missing.
  await type(address(), '')
  await press('[type=submit]')
  expect(find('.help-block.error').textContent).toBe('Enter your school’s address.')
})

test('whoever wants to stay signed in learns where the system can’t keep that', async () => {
  // A result of undefined tells the form that the system can't protect the login, which brings up
  // the note.
  memory.shell.services.provide('protection', ['shell'], () => ({ protect: async () => undefined }))
  await show(<LoginForm selectedTenant="https://riverside.example" />)
  await press('[type=checkbox]')
  await vi.waitFor(() => expect(find('.login-note').textContent).toContain('after Orvanta is closed'))
  await press('[type=checkbox]')
  expect(document.querySelector('.login-note')).toBeNull()
})

// The browser remembers ravi, with the tick on. His own name leaves it on, while another name
// takes it away, so maya stays signed in only if she ticks the box herself.
test.each([
  ['who wanted it is signed in again', 'ravi', false, true],
  ['a colleague has to want it, too', 'maya', false, false],
  ['a colleague who wants it', 'maya', true, true],
])('staying signed in: %s', async (_, name, ticks, stays) => {
  Object.assign(rememberedLogin, { isWanted: true }).keep('ravi')
  answers['login/submit'] = {}
  await show(<LoginForm selectedTenant="https://riverside.example" />)
  await type(find('[name=username]'), name)
  // One click sets the box only because typing maya has cleared it already; before the name it
  // would take the tick away.
  if (ticks) await press('[type=checkbox]')
  await type(find('[name=password]'), 'secret')
  expect(find<HTMLInputElement>('[type=checkbox]').checked).toBe(stays)
  await press('[type=submit]')
  expect(rememberedLogin.isWanted).toBe(stays)
})

// Here the name comes from the answer about the device and not from a field. A tick kept for maya
// survives when she signs in, one kept for ravi doesn't.
test.each([
  ['who wanted it stays', 'maya', true],
  ['nobody because a colleague wanted to', 'ravi', false],
])('of those who come from a provider, %s signed in', async (_, tickedBy, stays) => {
  answers['login/userDeviceToken'] = { userLoginId: 'maya' }
  tenantService.tenant = 'https://riverside.example'
  Object.assign(rememberedLogin, { isWanted: true }).keep(tickedBy)
  await authService.keepDevice()
  expect(rememberedLogin.isWanted).toBe(stays)
  // Her own tick, in a form that has asked no name.
  rememberedLogin.isWanted = true
  // With the tick set anew both rows must end alike: still wanted, and under the name from the
  // answer.
  await authService.keepDevice()
  expect([rememberedLogin.isWanted, rememberedLogin.loginId]).toEqual([true, 'maya'])
})

test('a school that was only proposed gives way when the installation names another one', async () => {
  await show(<LoginPanel />)
  expect(tenantService.tenant).toBe('https://default.example')
  // Takes the panel away, so that the one shown below is mounted afresh and asks for a proposal
  // again.
  await show(<p />)
  // The next start.
  shared.set('tenant', undefined)
  shareSettings(memory.shell, readSettings({ ORVANTA_TENANT: 'https://corrected.example' }))
  await show(<LoginPanel />)
  expect(address().value).toBe('https://corrected.example')
})

test('whoever saves just as the suggestion comes has it, also before the field shows it', async () => {
  // The request for a suggestion is recognised by the locale at the end of its address.
  const suggestion = holdAnswer('applocale=en-US')
  await show(<LoginPanel />)
  // Everything happens within one act: React holds the render back until the outer callback ends,
  // so the field is still empty although the proposal is fulfilled. The click has to get the
  // school from the promise itself.
  await act(async () => {
    await suggestion.arrive('https://suggested.example')
    // A turn of the timer queue lets the chain of promises behind the request run to its end.
    await new Promise((resolve) => setTimeout(resolve))
    expect(address().value).toBe('')
    find('[type=submit]').click()
  })
  expect(find('.mod-tenant').textContent).toBe('https://suggested.example')
})

test('a suggestion that comes late doesn’t take the place of the school that the teacher has saved', async () => {
  const suggestion = holdAnswer('applocale=en-US')
  await show(<LoginPanel />)
  await type(address(), 'riverside.example')
  await press('[type=submit]')
  // By now a school is saved, so proposeTenant finds a tenant and doesn't store the suggestion,
  // and the form that could have shown it is gone.
  await suggestion.arrive('https://suggested.example')
  expect(tenantService.tenant).toBe('https://riverside.example')
})

test('whoever cancels while an address is looked up stays at the same school', async () => {
  tenantService.tenant = 'https://riverside.example'
  await show(<LoginPanel />)
  await press('.mod-tenant')
  // Held only from here on, so that the check of hill.example stays open until the form has been
  // cancelled.
  const lookUp = holdAnswer('config/findTenantFeatureDetails')
  await type(address(), 'hill.example')
  await press('[type=submit]')
  await press('.login-buttons > button')
  // The address does answer, but isGone is set by then, so the submit returns before it chooses
  // the school.
  await lookUp.arrive({})
  expect(tenantService.tenant).toBe('https://riverside.example')
  expect(find('.mod-tenant').textContent).toBe('https://riverside.example')
})

// The columns are the provider, the school's record, the place where the sign-in begins and its
// redirect_uri. Facebook's callback ends in a slash, Google's doesn't. Clever without a clientKey
// gives nothing, and ADFS begins at its own providerURL, without a redirect_uri, if that is an
// http or https address.
test.each([
  ['Google', { clientKey: 'school' }, 'https://accounts.google.com/o/oauth2/auth', 'https://riverside.example'],
  ['Facebook', { clientKey: 'school' }, 'https://www.facebook.com/dialog/oauth', 'https://riverside.example/'],
  ['Clever', {}, undefined, null],
  ['ADFS', { providerURL: 'https://riverside.example/saml' }, 'https://riverside.example/saml', null],
  ['ADFS', { providerURL: 'file:///etc/passwd' }, undefined, null],
] as const)('a sign-in at %s with %j begins at %s', (name, record, place, callback) => {
  const authProviderId = OAUTH_PROVIDER_IDS[name.toUpperCase() as keyof typeof OAUTH_PROVIDER_IDS]
  const begin = providerAddress({ authProviderId, ...record }, 'https://riverside.example', 'question')
  expect(begin?.split('?')[0]).toBe(place)
  if (begin) expect(new URL(begin).searchParams.get('redirect_uri')).toBe(callback)
})

test.each([
  ['the answer to the question', 1, (state: string) => state],
  ['somebody else’s code', 0, () => 'other'],
])('%s is taken to the school %i times', async (_, times, bringBack) => {
  const providerId = OAUTH_PROVIDER_IDS.GOOGLE
  answers['config/security'] = { securityDetails: [{ authProviderId: providerId, clientKey: 'school' }] }
  Object.assign(answers, { 'google/callback': {}, 'login/userDeviceToken': { userLoginId: 'maya' } })
  memory.shell.services.provide('protection', ['shell'], () => ({ protect: async () => undefined }))
  // A colleague may have stayed signed in there.
  const clearOtherSites = vi.fn(async () => {})
  memory.shell.services.provide('cookies', ['shell'], () => ({ clearOtherSites }))
  tenantService.tenant = 'https://riverside.example'
  const signedIn = vi.fn()
  await show(<LoginForm selectedTenant={tenantService.tenant} onLoginSuccess={signedIn} />)
  await press('.login-providers > button')
  expect(clearOtherSites).toHaveBeenCalledWith(tenantService.tenant)
  // The state is made when the sign-in begins, so the opened address is where the test can learn
  // it.
  const state = new URL(opened.at(-1)!.orVantaURL).searchParams.get('state')!
  // Plays the message that ends a sign-in at the provider; bringBack decides whether it carries
  // the state that was sent out or another one.
  await act(async () =>
    memory.deliver('wheel', 'provider-login-finish', [{ code: 'code', providerId, state: bringBack(state) }]),
  )
  expect(asked.filter(({ url }) => url.endsWith('google/callback'))).toHaveLength(times)
  await vi.waitFor(() => expect(signedIn).toHaveBeenCalledTimes(times))
  // A matching state gives 1 - 1 = 0 dialogs, a foreign one 1 - 0 = 1, so a refused code is also
  // told to the user.
  expect(document.querySelectorAll('[role=alertdialog]')).toHaveLength(1 - times)
})

test('the school’s providers are there once its network is', async () => {
  vi.useFakeTimers()
  // Runs even if an expectation fails, so that the tests after this one have real timers again.
  onTestFinished(() => void vi.useRealTimers())
  // Without this key the request throws, so the form comes up without providers and has to ask
  // once more.
  delete answers['config/security']
  await show(<LoginForm selectedTenant="https://riverside.example" />)
  const google = { authProviderId: OAUTH_PROVIDER_IDS.GOOGLE, clientKey: 'school' }
  answers['config/security'] = { securityDetails: [google] }
  expect(document.querySelector('.login-providers')).toBeNull()
  // A new attempt must have come within five seconds. The async variant also lets promises settle
  // between the timers.
  await act(async () => void (await vi.advanceTimersByTimeAsync(5000)))
  expect(document.querySelector('.login-providers')).not.toBeNull()
})

test('a sign-in that the school takes, but can’t finish, says so and can be tried again', async () => {
  answers['login/submit'] = {}
  tenantService.tenant = 'https://riverside.example'
  // The school accepts the name and password; the failure comes from the callback, whose promise
  // the form has to wait for to be able to show it.
  const finish = vi.fn().mockRejectedValue(new Error('Nobody answers'))
  await show(<LoginForm selectedTenant={tenantService.tenant} onLoginSuccess={finish} />)
  await type(find('[name=username]'), 'teacher')
  await type(find('[name=password]'), 'secret')
  await press('[type=submit]')
  await vi.waitFor(() => expect(find('.help-block.error').textContent).toContain('can’t be reached'))
  expect(find<HTMLButtonElement>('[type=submit]').disabled).toBe(false)
})

test('what the teacher has ticked about e-mails counts, not what the provider tells', async () => {
  answers['register/oauth/submit'] = {}
  tenantService.tenant = 'https://riverside.example'
  await show(<ToSPanel data={{ emailOptIn: true, registrationKey: 'key' }} />)
  expect(find<HTMLButtonElement>('[type=submit]').disabled).toBe(true)
  // The first label holds the e-mail box, which starts ticked, so this click unticks it. The
  // second accepts the terms and thereby enables the button.
  await press('label:nth-of-type(1)')
  await press('label:nth-of-type(2)')
  await press('[type=submit]')
  const registration = { emailOptIn: false, registrationKey: 'key', optIns: [{ optIn: false }], role: 'STAFF' }
  // The request may hold more than these fields. The panel passes neither optIns nor role, so this
  // also checks what registerOAuthUser adds.
  await vi.waitFor(() => expect(asked.at(-1)?.json).toMatchObject(registration))
})
