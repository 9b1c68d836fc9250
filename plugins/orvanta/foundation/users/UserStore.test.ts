// @vitest-environment happy-dom
import { autorun } from 'mobx'
import { expect, onTestFinished, test, vi } from 'vitest'
import { PASSWORD } from '#tenant-server/src/testServer.ts'
import { openTestPage } from '../rest/testPage.ts'
import { TenantStore } from './TenantStore.ts'
import { UserSessionService } from './UserSessionService.ts'
import { SignedInUser } from './UserStore.ts'

test.each([
  ['teacher', { staff: true, student: false, classes: true, users: false, name: 'Maya Lindqvist' }],
  ['student1', { staff: false, student: true, classes: false, users: false, name: 'Amara Novak' }],
  ['admin', { staff: true, student: false, classes: true, users: true, name: 'Tomas Okafor' }],
])('knows the %s who is signed in', async (login, expected) => {
  await openTestPage()
  await UserSessionService.login(login, PASSWORD, '')
  // A store of its own for each case: initialize returns a user it already holds, so the shared
  // UserStore could answer with the one of the case before.
  const store = new SignedInUser()
  const user = await store.initialize()

  expect(user?.userLoginId).toBe(login)
  expect({
    staff: store.isStaff(),
    student: store.isStudent(),
    classes: store.hasPermission('REPORT_MANAGE', 'CLASS_MANAGE'),
    users: store.hasPermission('USER_MANAGE'),
    name: store.userFullname(),
  }).toEqual(expected)
  // Asking for no right at all gives false, even for the admin, since some finds nothing in an
  // empty list.
  expect(store.hasPermission()).toBe(false)

  // initializeCollab takes its address from TenantStore when called without one, so the tenant has
  // to be loaded first.
  await TenantStore.initialize()
  await expect(store.initializeCollab()).resolves.toMatchObject({ data: true })
})

type Server = Awaited<ReturnType<typeof openTestPage>>['server']

// The boolean is the expected isUnknown. A refusal by the back-end is an answer and gives false;
// only a fault, here a dropped table, leaves open who is signed in. A case without a function
// never signs in.
test.each<[string, boolean, ((server: Server) => void)?]>([
  ['nobody has signed in', false],
  ['the session has expired', false, (server) => server.wait(31 * 60_000)],
  ['the terms are yet to be accepted', false, ({ db }) => void db.run('UPDATE account SET terms_accepted_at = NULL')],
  ['the school has a fault', true, ({ db }) => void db.run('DROP TABLE session')],
])('counts as signed out when %s, and the page stays', async (_, isUnknown, change) => {
  const { server, signIn, go } = await openTestPage()
  if (change) await signIn()
  // Comes after the sign-in, so that a session exists for the change to spoil.
  change?.(server)
  const store = new SignedInUser()
  await expect(store.initialize()).resolves.toBeNull()
  expect(store.isUnknown).toBe(isUnknown)
  // personId gives false here, not undefined, because it stops at isAuthenticated.
  expect([store.loading, store.isAuthenticated(), store.personId(), store.userFullname()]).toEqual([
    false,
    false,
    false,
    '',
  ])
  await expect(store.initializeCollab()).rejects.toBe('User is not authenticated')
  expect(go).not.toHaveBeenCalled()
})

test('a fault of the collaboration server leaves the page where it is', async () => {
  const { signIn, go } = await openTestPage()
  await signIn()
  const store = new SignedInUser()
  await store.initialize()
  // Replaced only now, or the 500 would also answer the question of who is signed in.
  vi.spyOn(window, 'fetch').mockResolvedValue(new Response('', { status: 500 }))
  await expect(store.initializeCollab('https://collaboration.example')).rejects.toBe('GATEWAY_TIMEOUT')
  expect(go).not.toHaveBeenCalled()
})

test('a known user is not asked for again', async () => {
  const { signIn } = await openTestPage()
  await signIn()
  const store = new SignedInUser()
  const user = await store.initialize()
  // Watched from here on, so that the count covers the second call alone. That call returns before
  // it sets loading.
  const ask = vi.spyOn(window, 'fetch')
  await expect(store.initialize()).resolves.toBe(user)
  expect([ask.mock.calls.length, store.loading]).toEqual([0, false])
})

test('a page whose user has signed in again stays theirs, though the network loses the answer to who that is', async () => {
  const { signIn } = await openTestPage()
  await signIn()
  const store = new SignedInUser()
  await store.initialize()
  // Only one request fails. Its reason isn't a string, so renew waits until the network answers
  // and asks again; a string would count as a refusal and give false.
  vi.spyOn(window, 'fetch').mockRejectedValueOnce(new TypeError('Failed to fetch'))
  await expect(store.renew()).resolves.toBe(true)
})

test('screens that ask who is signed in are drawn anew when that changes', async () => {
  const { signIn } = await openTestPage()
  await signIn()
  const store = new SignedInUser()
  const seen: string[] = []
  // autorun runs once immediately, which gives the first entry, and returns the function that ends
  // it.
  onTestFinished(autorun(() => void seen.push(`${store.loading} ${store.userFullname()}`)))
  await store.initialize()
  // The name and the end of loading come in one action, so no screen sees "true Maya Lindqvist" in
  // between.
  expect(seen).toEqual(['false ', 'true ', 'false Maya Lindqvist'])
})
