/*
 * Runs the renderer's sign-in, class, session and school services against a test school server,
 * with the main process's own request, preference and protection services in between. Before each
 * test the server, the storage, the key store and the registered services are set up anew on the
 * shared memory.shell. A test then changes one part: it provides a service again under the same
 * name, or registers the school requests over a net whose answer is fixed. What the services
 * announce to the main process gathers in told.
 */
import { once } from 'node:events'
import { createServer as createHttpServer } from 'node:http'
import { type AddressInfo, connect, createServer } from 'node:net'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { PageKind } from '#host/types.ts'
import { registerPreferences } from '#main-process/services/preferences.ts'
import { createProtection, type Protection } from '#main-process/services/protection.ts'
import { registerSchoolRequests, type SchoolRequests } from '#main-process/services/schoolRequests.ts'
import { readSettings } from '#main-process/settings.ts'
import { shareSettings } from '#main-process/shareSettings.ts'
import { PASSWORD, startTestServer, type TestServer } from '#tenant-server/src/testServer.ts'
import { OAUTH_PROVIDER_IDS } from '../constants/OAUTH_PROVIDERS.ts'
import { STORAGE } from '../constants/STORAGE.ts'
import { createNet, memory, told } from '../testing/host.ts'
import { LocalStore } from '../utils/LocalStore.ts'
import { authService } from './authService.ts'
import { classService } from './classService.ts'
import { classSessionService } from './classSession.ts'
import { connectionService } from './connectionService.ts'
import { rememberedLogin } from './rememberedLogin.ts'
import { ensureProtocol, tenantService } from './tenantService.ts'
import { userService } from './userService.ts'

// Vitest moves this call above the imports, so the services get the same test host whose memory
// and told are used here.
vi.mock('../host.ts', () => import('../testing/host.ts'))

let server: TestServer
let school: string

beforeEach(async () => {
  const stored = new Map<string, string>()
  vi.stubGlobal('localStorage', {
    // A browser gives null for a missing key, and the tests below check for just that.
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
    removeItem: (key: string) => stored.delete(key),
  })
  vi.stubGlobal('navigator', { language: 'en-US' })
  server = await startTestServer()
  school = server.url
  // The copy is shallow: it has a net of its own but shares services and windows with
  // memory.shell, so what is provided here is also found there.
  const shell = { ...memory.shell, net: createNet() }
  // The key store starts empty, and keeps the password it is given for the rest of the test.
  const keys = new Map<string, string>()
  const keyStore = {
    getPassword: async () => keys.get('key'),
    setPassword: async (password: string) => void keys.set('key', password),
  }
  const protection = createProtection(async () => keyStore)
  shell.services.provide<Protection>('protection', ['shell'], () => protection)
  // The school comes in as a setting, which getSuggestedTenant is expected to give back.
  shareSettings(shell, readSettings({ ORVANTA_TENANT: school }))
  registerSchoolRequests(shell)
  registerPreferences(shell)
  // By default no sign-in counts as left behind; the table of departures below provides its own
  // answer.
  shell.services.provide('desk', ['shell'], () => ({ isLeftBehind: () => false }))
  // Without this the user of the test before would still count as signed in.
  memory.shell.windows.shared.set('user', null)
  // The array is emptied in place, because the test host goes on writing to this same one.
  told.length = 0
})

test('a teacher signs in, finds the classes, runs a session and signs out', async () => {
  tenantService.tenant = school
  expect(userService.isLoggedIn).toBe(false)
  await authService.login('teacher', PASSWORD, school)
  const user = await userService.getUser()
  expect(user).toMatchObject({ userLoginId: 'teacher', tenant: school })
  expect(userService.isLoggedIn).toBe(true)
  await connectionService.ping(school)

  const [first] = await classService.getUserClasses()
  // The details may hold more than the list does, such as the students, so only the id and the
  // title are compared.
  const { id, title } = await classService.getClassDetails(first!.id)
  expect({ id, title }).toEqual({ id: first!.id, title: first!.title })

  await authService.logout()
  expect(userService.isLoggedIn).toBe(false)
  // The 401 reaches the caller, for after a sign-out there is nothing left to sign in with again.
  await expect(classService.getUserClasses()).rejects.toMatchObject({ status: 401 })
})

test('a teacher whose sign-in has ended over a long lesson finds her classes all the same', async () => {
  tenantService.tenant = school
  await authService.login('teacher', PASSWORD, school)
  const classes = await classService.getUserClasses()
  // That is 30 days, or 2,592,000,000 ms.
  server.wait(30 * 24 * 3_600_000)
  // The three calls start together, so all of them meet the ended sign-in, and each must still get
  // its answer.
  const asked = [1, 2, 3].map(() => classService.getUserClasses())
  expect(await Promise.all(asked)).toEqual([classes, classes, classes])
})

test('a sign-in that the network swallows ends by itself, and the next one gets its turn', async () => {
  // It accepts connections and has no handler, so a request to it gets no answer. Port 0 lets the
  // system pick a free one.
  const silent = createServer()
  silent.listen(0, '127.0.0.1')
  await once(silent, 'listening')
  onTestFinished(() => void silent.close())
  // The patience has ended at once.
  const patience = vi.spyOn(AbortSignal, 'timeout').mockReturnValueOnce(AbortSignal.abort())
  const swallowed = authService.login('teacher', PASSWORD, `http://127.0.0.1:${(silent.address() as AddressInfo).port}`)
  await expect(swallowed).rejects.toThrow()
  // The stub ignores the duration it is given, so its bound of 30 seconds is checked separately.
  expect(patience.mock.calls[0]![0]).toBeLessThan(30_000)
  // Were the first login still pending, this one would wait behind it and the test would time out.
  await authService.login('teacher', PASSWORD, school)
})

test('the device signs in again by its token, which nobody can read in the storage', async () => {
  tenantService.tenant = school
  rememberedLogin.isWanted = true
  const record = await authService.login('teacher', PASSWORD, school)
  expect(record).toMatchObject({ userLoginId: 'teacher', deviceId: 'machine' })
  // Login doesn't wait for the protected record to be written, so the test polls until the entry
  // is there.
  const kept = await vi.waitUntil(() => localStorage.getItem(STORAGE.USER_CREDENTIALS))
  // Eight characters of the token are enough to show whether it was stored in plain text.
  expect(kept).not.toContain(record.deviceAccessToken.slice(0, 8))

  // As after a start of the shell, which has only what the device keeps.
  authService.forgetDevice()
  // The protected text is put back after forgetDevice, so that the sign-in has to come from the
  // storage.
  localStorage.setItem(STORAGE.USER_CREDENTIALS, kept!)
  expect(await authService.signInAgain()).toBe(true)
  expect((await userService.getUser(true)).userLoginId).toBe('teacher')
  // A copy that somebody has made of the token ends with the sign-in.
  await authService.logout()
  // The record was taken before the sign-out, so the 401 shows that the server itself no longer
  // accepts the token.
  const tryCopy = () => authService.loginWithToken(record.userLoginId, record.deviceId, record.deviceAccessToken)
  await expect(tryCopy()).rejects.toMatchObject({ status: 401 })

  await expect(authService.login('teacher', 'wrong', school)).rejects.toMatchObject({
    responseJSON: { errorMsgKeys: ['error.login.bad.credentials'] },
  })
  // Neither the sign-out nor the failed login may leave an entry behind.
  expect(localStorage.getItem(STORAGE.USER_CREDENTIALS)).toBeNull()
})

test('a teacher who isn’t remembered stays signed in for today, and leaves nothing for the next person', async () => {
  tenantService.tenant = school
  await authService.login('teacher', PASSWORD, school)
  rememberedLogin.isWanted = false
  await authService.login('teacher', PASSWORD, school)
  expect(localStorage.getItem(STORAGE.USER_CREDENTIALS)).toBeNull()
  // The storage is empty here, so this sign-in rests on what authService holds in memory, which
  // the sign-out then ends.
  expect(await authService.signInAgain()).toBe(true)
  await authService.logout()
  expect(await authService.signInAgain()).toBe(false)

  // Neither does what an earlier version has kept all the same.
  const record = await authService.login('teacher', PASSWORD, school)
  authService.forgetDevice()
  await LocalStore.setProtectedValue(STORAGE.USER_CREDENTIALS, record)
  // isWanted is still false, so the record just stored must be passed over and also removed,
  // although its token is a fresh one.
  expect(await authService.signInAgain()).toBe(false)
  expect(localStorage.getItem(STORAGE.USER_CREDENTIALS)).toBeNull()
})

// After the title come isWanted, isLeftBehind and the expected outcome. Being left behind counts
// only for a teacher who isn't to be remembered: false and true give false, while true and true
// give true.
test.each([
  ['leads her in again', false, false, true],
  ['leads nobody in after a night', false, true, false],
  ['leads her in even then if she wants to be kept signed in', true, true, true],
])('the sign-in of a teacher who has left without a sign-out %s', async (_, isWanted, isLeftBehind, isLedIn) => {
  // This takes the place of the desk from beforeEach, and must stand before signInAgain asks it.
  memory.shell.services.provide('desk', ['shell'], () => ({ isLeftBehind: () => isLeftBehind }))
  tenantService.tenant = school
  rememberedLogin.isWanted = isWanted
  await authService.login('teacher', PASSWORD, school)
  expect(await authService.signInAgain()).toBe(isLedIn)
})

test('a teacher who wants to be remembered by a computer without a key store stays signed in for today', async () => {
  // Opening the key store fails, so nothing can be protected.
  const locked = createProtection(() => Promise.reject(new Error('There is no key store')))
  memory.shell.services.provide<Protection>('protection', ['shell'], () => locked)
  tenantService.tenant = school
  rememberedLogin.isWanted = true
  await authService.login('teacher', PASSWORD, school)
  // The record isn't written unprotected instead; the sign-in below works from memory.
  expect(localStorage.getItem(STORAGE.USER_CREDENTIALS)).toBeNull()
  expect(await authService.signInAgain()).toBe(true)
})

test('a system that asks for its password holds up no sign-in, and keeps nobody who has left meanwhile', async () => {
  let answer!: (text: string) => void
  // The promise stays open until the test calls answer, as a system dialog does until somebody
  // types.
  const protect = vi.fn(() => new Promise<string>((resolve) => (answer = resolve)))
  memory.shell.services.provide('protection', ['shell'], () => ({ protect }))
  tenantService.tenant = school
  rememberedLogin.isWanted = true
  await authService.login('teacher', PASSWORD, school)
  // Login has already returned at this point, while protect is still waiting.
  await vi.waitFor(() => expect(protect).toHaveBeenCalled())
  await authService.logout()
  answer('kept')
  // One turn of the event loop lets the code waiting for protect run on. Without it the check
  // could come before a late write.
  await new Promise(setImmediate)
  expect(localStorage.getItem(STORAGE.USER_CREDENTIALS)).toBeNull()
})

test('a colleague who signs in while the system asks for its password isn’t put out by whom the device has kept', async () => {
  let answer!: (text: string) => void
  const reveal = () => new Promise<string>((resolve) => (answer = resolve))
  // Protecting leaves the text as it is, so that only the reading of the stored record has to wait
  // for an answer.
  memory.shell.services.provide('protection', ['shell'], () => ({ reveal, protect: async (text: string) => text }))
  tenantService.tenant = school
  rememberedLogin.isWanted = true
  const record = await authService.login('teacher', PASSWORD, school)
  authService.forgetDevice()
  await LocalStore.setProtectedValue(STORAGE.USER_CREDENTIALS, record)
  // It isn't awaited, for it hangs in reveal until the test answers, and the colleague has to sign
  // in before that.
  const start = authService.signInAgain()
  await vi.waitFor(() => expect(answer).toBeDefined())
  await authService.login('teacher2', PASSWORD, school)
  // The stored record of the first teacher arrives only now, and must not replace the colleague.
  answer(JSON.stringify(record))
  await start
  expect((await userService.getUser(true)).userLoginId).toBe('teacher2')
})

test('a device stays signed in while its school can’t be reached, and forgets a token that the school refuses', async () => {
  tenantService.tenant = school
  rememberedLogin.isWanted = true
  await authService.login('teacher', PASSWORD, school)
  // Port 1 stands for a server that can't be reached: the connection fails, which says nothing
  // about the token.
  tenantService.tenant = 'http://localhost:1'
  expect(await authService.signInAgain()).toBe(false)
  await expect(authService.login('teacher', PASSWORD, tenantService.tenant)).rejects.toThrow()
  // Only the latest announcement counts, as each sign-in attempt may add another.
  const isKept = () => told.findLast(([name]) => name === 'sign-in-kept')?.[1]
  expect(isKept()).toBe(true)
  tenantService.tenant = school
  expect(await authService.signInAgain()).toBe(true)

  authService.forgetDevice()
  // Here the server does answer and refuses the made-up token. Unlike the failed connection above,
  // this must clear the storage and announce false.
  const refused = { userLoginId: 'teacher', deviceId: 'machine', deviceAccessToken: 'stolen' }
  await LocalStore.setProtectedValue(STORAGE.USER_CREDENTIALS, refused)
  expect(await authService.signInAgain()).toBe(false)
  expect(localStorage.getItem(STORAGE.USER_CREDENTIALS)).toBeNull()
  expect(isKept()).toBe(false)
})

test('what signs in at one school is kept from the next one', async () => {
  const other = await startTestServer()
  const asked = vi.spyOn(authService, 'loginWithToken')
  tenantService.tenant = school
  await authService.login('teacher', PASSWORD, school)
  // The same address with a slash at its end is still the same school, so the sign-in is kept.
  authService.chooseSchool(`${school}/`)
  expect(await authService.signInAgain()).toBe(true)
  // The sign-in above went through the spy too, and its call would spoil the last check.
  asked.mockClear()
  authService.chooseSchool(other.url)
  expect(await authService.signInAgain()).toBe(false)
  // A false result could also mean that the other school refused the token; this shows that the
  // token wasn't sent at all.
  expect(asked).not.toHaveBeenCalled()
})

test('an address counts as a school only when a back-end answers there', async () => {
  // These are endings that come along when an address is copied from a browser. Each must be cut
  // back to the bare address of the server.
  for (const copied of ['', '/', '/orvanta/', '/orvanta/#!/home', '/orvanta/signup?lang=de', '/student']) {
    expect(await tenantService.checkTenantAddress(school + copied)).toBe(school)
  }
  await expect(tenantService.checkTenantAddress(`${school}/elsewhere`)).rejects.toThrow()
  await connectionService.hasOrvantaConnection()
  await expect(connectionService.hasOrvantaConnection('http://localhost:1')).rejects.toThrow()
  expect(await tenantService.getSuggestedTenant()).toBe(school)
  expect(await tenantService.getOAuthProviders(school)).toEqual([])
  expect(await tenantService.getDotCmsUrl(school)).toBe(school)
  // For a school that can't be reached the call doesn't reject, but falls back to the school's
  // address.
  expect(await tenantService.getDotCmsUrl('http://localhost:1')).toBe(school)
})

test('a school is found although the first connection to it breaks', async () => {
  let connections = 0
  const line = createServer((socket) => {
    // The first connection is reset and the later ones are passed on to the school, so the check
    // succeeds only if it tries again.
    if (++connections === 1) return void socket.resetAndDestroy()
    const onward = connect(Number(new URL(school).port), 'localhost')
    socket.pipe(onward).pipe(socket)
    // In Node an error event without a listener is thrown, and a closing socket could then end the
    // whole run.
    for (const end of [socket, onward]) end.on('error', () => {})
  }).listen(0, 'localhost')
  onTestFinished(() => void line.close())
  await once(line, 'listening')
  const address = `http://localhost:${(line.address() as AddressInfo).port}`
  // On a busy machine the break itself may take as long as a school that doesn't answer.
  vi.spyOn(performance, 'now').mockReturnValue(0)
  expect(await tenantService.checkTenantAddress(address)).toBe(address)
})

test('the cloud is on from the second question, for the first one can’t wait', async () => {
  tenantService.tenant = school
  // The first call has to answer at once and gives false, while the question goes to the server in
  // the background. Repeated calls then see its answer.
  expect(tenantService.isCloudEnabled()).toBe(false)
  await vi.waitFor(() => expect(tenantService.isCloudEnabled()).toBe(true))
})

test('a school’s update service is announced once, with the teacher’s choice', async () => {
  const net = createNet()
  const answer = { status: 200, headers: {}, body: { data: { updateUrl: 'https://updates.example' } } }
  const request = vi.spyOn(net, 'request').mockResolvedValue(answer)
  registerSchoolRequests({ ...memory.shell, net })
  // Both spellings mean one school, so the second call must be served without another request and
  // without another announcement.
  await tenantService.getTenantFeatures('updates.example')
  await tenantService.getTenantFeatures('https://updates.example')
  await vi.waitFor(() => expect(told).toEqual([['update-address', 'https://updates.example', true]]))
  expect(request).toHaveBeenCalledOnce()
})

// The second row begins with the letters http but has no protocol, so a test for these letters
// alone would be wrong. A localhost address stays without one, and empty input gives the bare
// protocol.
test.each([
  ['school.example', 'https://school.example'],
  ['httpschool.example', 'https://httpschool.example'],
  ['http://school.example', 'http://school.example'],
  ['localhost:4100', 'localhost:4100'],
  ['', 'https://'],
])('the typed address %j means %j', (typed, address) => {
  expect(ensureProtocol(typed)).toBe(address)
})

test('the last three schools are remembered, each once', () => {
  // The repeated a keeps its old place: the list is a, b, c until d pushes out the a. Had the
  // repeat moved a to the end, the result would be a, c, d.
  for (const address of ['a', 'b', 'a', 'c', 'd']) tenantService.addLastTenant(address)
  expect(tenantService.getLastTenants()).toEqual(['b', 'c', 'd'])
})

// The two differ only in the slash at the end of the callback address. OAuth compares this address
// with the one used at the start, so each provider must get its own form.
test.each([
  ['google', OAUTH_PROVIDER_IDS.GOOGLE, 'https://school.example'],
  ['facebook', OAUTH_PROVIDER_IDS.FACEBOOK, 'https://school.example/'],
])('%s gets back its code with the callback address that it knows', async (name, id, callbackUrl) => {
  const net = createNet()
  const request = vi.spyOn(net, 'request').mockResolvedValue({ status: 200, headers: {}, body: { data: 'in' } })
  registerSchoolRequests({ ...memory.shell, net })
  // The slash at the end must not be doubled in the request's address, which is checked below.
  tenantService.tenant = 'https://school.example/'
  expect(await authService.oauthCallback('code', id)).toBe('in')
  expect(request.mock.calls[0]![0]).toMatchObject({
    url: `https://school.example/fundara/login/oauth/${name}/callback`,
    json: { code: 'code', callbackUrl, role: 'STAFF', deviceId: 'machine' },
  })
})

test('only learners count as connected students', async () => {
  const net = createNet()
  const users = [{ mode: 'learner', userName: 'Ada' }, { mode: 'presenter' }]
  const request = vi.spyOn(net, 'request').mockResolvedValue({ status: 200, headers: {}, body: { data: { users } } })
  registerSchoolRequests({ ...memory.shell, net })
  expect(await classSessionService.getConnectedStudents('token')).toEqual([users[0]])
  // An answer without users must reject, and not look like a class without learners.
  request.mockResolvedValue({ status: 200, headers: {}, body: { data: {} } })
  await expect(classSessionService.getConnectedStudents('token')).rejects.toThrow('Bad response')
})

test('pages of the web application reach only the REST calls of the chosen school', async () => {
  memory.addWindow('builder', { kind: 'offline' })
  // The main process compares each request with this shared value, not with what the page says its
  // school is.
  memory.shell.windows.shared.set('tenant', school)
  const requests = memory.service('builder', 'school-requests') as Record<string, (request: object) => Promise<object>>
  const url = `${school}/fundara/config/findTenantFeatureDetails`
  expect(await requests.request!({ method: 'POST', url })).toMatchObject({ status: 200 })
  // As text this begins with the permitted path, but the two dots lead out of it, so the address
  // has to be resolved before it is compared.
  await expect(requests.request!({ url: `${school}/fundara/../orvanta/` })).rejects.toThrow('may not ask')
  await expect(requests.request!({ url: 'https://other.example/fundara/' })).rejects.toThrow('may not ask')
})

test('a page of the school reads no other server’s answer, to which its school leads', async () => {
  const answers = createHttpServer(({ url }, answer) => {
    // The port is read when a request comes in, which is after it has been declared further down.
    // The name localhost and the numeric address lead to the same server, yet count as different
    // origins.
    const goal = { '/fundara/away': `http://localhost:${port}/secret`, '/fundara/moved': '/fundara/new' }[url!]
    // Paths without a goal, the two redirect targets among them, answer 200 with the same body.
    answer.writeHead(goal ? 302 : 200, goal ? { location: goal } : {}).end('found')
  }).listen(0, '127.0.0.1')
  onTestFinished(() => void answers.close())
  await once(answers, 'listening')
  const { port } = answers.address() as AddressInfo
  const tenant = `http://127.0.0.1:${port}`
  memory.shell.windows.shared.set('tenant', tenant)
  const ask = (kind: PageKind, path: string) => {
    memory.addWindow(kind, { kind })
    return (memory.service(kind, 'school-requests') as SchoolRequests).request({ url: `${tenant}/fundara/${path}` })
  }
  const found = { status: 200, body: 'found' }
  // The shell's own window may follow the redirect to the other origin.
  expect(await ask('shell', 'away')).toEqual(found)
  for (const kind of ['session', 'provider'] as const) {
    // A redirect within the school's origin is still followed for these pages; only the one that
    // leaves it is refused.
    expect(await ask(kind, 'moved')).toEqual(found)
    await expect(ask(kind, 'away')).rejects.toThrow('another server')
    // These pages also get a smaller service, without the picture method.
    expect(memory.service(kind, 'school-requests')).not.toHaveProperty('picture')
  }
})
