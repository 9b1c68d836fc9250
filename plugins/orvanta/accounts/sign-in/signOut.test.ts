// @vitest-environment jsdom
import { expect, onTestFinished, test, vi } from 'vitest'
import { guardLeaving } from '#foundation/routing/guardLeaving.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { signOut } from './signOut.ts'

test('who stays with unsaved work stays signed in, and once signed out nobody is asked any more', async () => {
  const logout = vi.spyOn(UserContext, 'logout').mockResolvedValue()
  let isAgreed = false
  onTestFinished(
    guardLeaving(
      () => true,
      async () => isAgreed,
    ),
  )
  const closesUnasked = () => window.dispatchEvent(new Event('beforeunload', { cancelable: true }))
  const goOn = vi.fn(closesUnasked)
  await signOut(goOn)
  expect([logout.mock.calls.length, goOn.mock.calls.length]).toEqual([0, 0])
  expect(closesUnasked()).toBe(false)

  isAgreed = true
  await signOut(goOn)
  expect(logout).toHaveBeenCalledOnce()
  expect(goOn).toHaveReturnedWith(true)
})
