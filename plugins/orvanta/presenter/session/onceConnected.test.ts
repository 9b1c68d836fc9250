// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import { PageNotices } from '#foundation/rest/PageNotices.ts'
import { PageUser } from '#foundation/rest/PageUser.ts'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { TenantStore } from '#foundation/users/TenantStore.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { onceConnected } from './onceConnected.ts'

test('who has to sign in again isn’t told that the school can’t be reached, and then finds done what was pressed', async () => {
  const { server, client, signIn } = await openTestPage('#!/drive', { developmentControls: true })
  await signIn()
  await Promise.all([UserStore.initialize(), TenantStore.initialize()])
  await ConnectionManager.openConnection()
  // Once the test is over, an attempt to reconnect gets a promise that never settles, so it can't
  // disturb what runs next.
  onTestFinished(() => void vi.spyOn(ConnectionManager, 'openConnection').mockReturnValue(new Promise(() => {})))
  // Holds one object for each notice on show, so its size tells how many there are at any moment.
  const shown = new Set<object>()
  PageNotices.showTrying = () => {
    const notice = {}
    shown.add(notice)
    return () => void shown.delete(notice)
  }
  const seen: unknown[] = []
  PageUser.askToSignIn = async () => {
    // Noted at the moment of the question: by then the notice must be gone and the page must know
    // that it is signed out.
    seen.push(shown.size, ConnectionManager.isSignedOut)
    await signIn()
    return UserStore.renew()
  }

  await client.post('login/logout')
  const lost = vi.fn()
  ConnectionManager.addListener(ConnectionManager.EVENTS.LOST, lost)
  // The logout alone doesn't tell the page anything here; it is the dropped connection that makes
  // it try again and find out.
  await fetch(`${server.url}/__dev/drop-bus`, { method: 'POST' })
  await vi.waitFor(() => expect(lost).toHaveBeenCalled())
  const pressed = onceConnected(() => ConnectionManager.confirm())
  // The notice does appear at first, while the page knows only of a lost connection.
  await vi.waitFor(() => expect(shown.size).toBe(1))
  await pressed
  expect([...seen, shown.size, ConnectionManager.isSignedOut]).toEqual([0, true, 0, false])
})
