// @vitest-environment jsdom
import { expect, onTestFinished, test, vi } from 'vitest'
import { PageUser } from '#foundation/rest/PageUser.ts'
import { guardLeaving } from '#foundation/routing/guardLeaving.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { TabDrafts } from '#foundation/utils/TabDrafts.ts'
import { askToDiscard } from '#ui-kit/modals/askToDiscard.ts'
import { signOut } from './signOut.ts'

// signOut imports this module only when it has to ask, and the mock covers that dynamic import
// too.
vi.mock('#ui-kit/modals/askToDiscard.ts', () => ({ askToDiscard: vi.fn() }))

/**
 * Leaves a draft in localStorage, as unfinished work from another page would.
 */
const begin = () => new TabDrafts<string>('post', { staysOnDevice: true }).set('maya maths', 'Amara was ill today')

test('who stays with unsaved work stays signed in, and once signed out nobody is asked any more', async () => {
  const logout = vi.spyOn(UserContext, 'logout').mockResolvedValue()
  let isAgreed = false
  // guardLeaving returns the function that ends the guard, so it doesn't outlive this test.
  onTestFinished(
    guardLeaving(
      () => true,
      async () => isAgreed,
    ),
  )
  // dispatchEvent gives false once a listener has prevented the event, so true means that nobody
  // would be asked.
  const closesUnasked = () => window.dispatchEvent(new Event('beforeunload', { cancelable: true }))
  const goOn = vi.fn(closesUnasked)
  await signOut(goOn)
  expect([logout.mock.calls.length, goOn.mock.calls.length]).toEqual([0, 0])
  expect(closesUnasked()).toBe(false)

  isAgreed = true
  await signOut(goOn)
  expect(logout).toHaveBeenCalledOnce()
  // The guard is still registered here, so true shows that goOn runs with asking switched off.
  expect(goOn).toHaveReturnedWith(true)
})

test('what was begun on another page is asked about, and doesn’t come back once its writer has given it up', async () => {
  vi.spyOn(UserContext, 'logout').mockResolvedValue()
  PageUser.id = 'maya'
  begin()
  const goOn = vi.fn()
  // The first answer keeps the draft and stops the sign-out; the second gives it up.
  vi.mocked(askToDiscard).mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  await signOut(goOn)
  expect([goOn.mock.calls.length, localStorage.length]).toEqual([0, 1])
  await signOut(goOn)
  expect([goOn.mock.calls.length, localStorage.length]).toEqual([1, 0])
})

test('what a form holds when its page goes with the sign-in doesn’t come back', async () => {
  vi.spyOn(UserContext, 'logout').mockResolvedValue()
  const reviews = new TabDrafts<string>('form')
  onTestFinished(reviews.hold('maya clouds'))
  reviews.set('maya clouds', 'My class loved them')
  await signOut(vi.fn())
  expect(sessionStorage).toHaveLength(0)
})

test('another child at the device isn’t asked about what the one before has begun, and leaves it to them', async () => {
  vi.spyOn(UserContext, 'logout').mockResolvedValue()
  // The test before has called this mock, and its calls would spoil the count of zero below.
  vi.mocked(askToDiscard).mockClear()
  begin()
  const goOn = vi.fn()
  // The empty list replaces the default listBegun(), so signOut neither asks about the draft nor
  // removes its key.
  await signOut(goOn, [])
  expect([goOn.mock.calls.length, vi.mocked(askToDiscard).mock.calls.length]).toEqual([1, 0])
  // Drafts are stored as JSON, hence the inner quotes.
  expect(Object.values(localStorage)).toContain('"Amara was ill today"')
})
