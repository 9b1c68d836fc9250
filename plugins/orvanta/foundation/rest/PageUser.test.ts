// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { ConnectionManager } from '../collab/ConnectionManager.ts'
import { TenantStore } from '../users/TenantStore.ts'
import { UserController } from '../users/UserController.ts'
import { UserStore } from '../users/UserStore.ts'
import { PageUser } from './PageUser.ts'
import { openTestPage } from './testPage.ts'

test('whoever has signed in again meanwhile isn’t asked once more for a connection that was refused before', async () => {
  const { server, client, signIn } = await openTestPage('#!/drive', { developmentControls: true })
  await signIn()
  await Promise.all([UserStore.initialize(), TenantStore.initialize()])
  await ConnectionManager.openConnection()
  // Once the test is over, a further attempt to connect gets a promise that never settles, so it
  // can't disturb what runs next.
  onTestFinished(() => void vi.spyOn(ConnectionManager, 'openConnection').mockReturnValue(new Promise(() => {})))
  const reconnected = vi.fn()
  ConnectionManager.addListener(ConnectionManager.EVENTS.RECONNECTED, reconnected)
  // Answering true makes `PageUser` raise `returns` from 0 to 1. Whoever then passes the older
  // count to `signInAgain` gets true at once, without a question.
  PageUser.askToSignIn = vi.fn(async () => {
    await signIn()
    return true
  })
  // Only the first call signs in and then still fails, like a refusal that arrives after the user
  // is back.
  vi.spyOn(UserController, 'getLoggedInUser').mockImplementationOnce(async () => {
    await PageUser.signInAgain()
    throw new Error('Nobody was signed in')
  })
  await client.post('login/logout')
  await fetch(`${server.url}/__dev/drop-bus`, { method: 'POST' })
  await vi.waitFor(() => expect(reconnected).toHaveBeenCalled())
  expect(PageUser.askToSignIn).toHaveBeenCalledOnce()
})
