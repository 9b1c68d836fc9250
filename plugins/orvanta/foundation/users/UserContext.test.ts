// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { openTestPage } from '../rest/testPage.ts'
import { CurrentUser } from './UserContext.ts'
import { UserSessionService } from './UserSessionService.ts'

test('asks who is signed in, adds the profile, and forgets both on signing out', async () => {
  const { signIn } = await openTestPage()
  await signIn()
  const context = new CurrentUser()
  await expect(context.init()).resolves.toMatchObject({ fullName: 'Maya Lindqvist', hasPassword: true })
  expect(context.collaborationSessionId()).toMatch(/^[0-9a-f]{32}$/)

  // The copy is made through JSON, so it equals the held record, but changes to it don't reach
  // that record.
  const copy = context.user(true)
  expect(copy).toEqual(context.user())
  expect(copy).not.toBe(context.user())

  await context.logout()
  expect([context.isAuthenticated(), context.personId()]).toEqual([false, undefined])
  // With nothing held, `init` has to ask the back-end again. The rejection is the bare key and not
  // an `Error`, hence `toBe`.
  await expect(context.init()).rejects.toBe('NOT_LOGGED_IN')
})

test('whoever could not be signed out is still known, with all rights', async () => {
  const { signIn } = await openTestPage()
  await signIn()
  const context = new CurrentUser()
  await context.init(await UserSessionService.getLoggedInUser())
  // Requests fail only from here on, after the sign-in. `logout` forgets the user only once the
  // service has succeeded, so the failure leaves the user held.
  vi.spyOn(window, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'))
  await expect(context.logout()).rejects.toThrow('Failed to fetch')
  expect([context.isAuthenticated(), UserSessionService.hasPermission('CLASS_MANAGE')]).toEqual([true, true])
})

test('keeps a given user whose profile cannot be had', async () => {
  await openTestPage()
  const context = new CurrentUser()
  // Without a `globalId` the profile read throws before it sends a request, and `load` falls back
  // to the given record. The login id then serves as the full name, and 's1:s2:t' yields the
  // session 's1:s2'.
  const user = { id: '7', userLoginId: 'ben', userType: 'STUDENT', collaborationToken: 's1:s2:t' }
  await expect(context.init(user)).resolves.toMatchObject({ ...user, fullName: 'ben' })
  expect([context.isStudent(), context.collaborationSessionId()]).toEqual([true, 's1:s2'])
})

test('a token without a colon names no collaboration session', async () => {
  await openTestPage()
  const context = new CurrentUser()
  // A record with at least one member counts as a given user, so nobody is asked who is signed in.
  await context.init({ id: '7', collaborationToken: 'token' })
  expect(context.collaborationSessionId()).toBeUndefined()
})
