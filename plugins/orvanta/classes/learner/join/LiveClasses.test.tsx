// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { findButton, render } from '#builder/testing/render.ts'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { TenantStore } from '#foundation/users/TenantStore.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { newsAddress } from '#tenant-server/contract/news.ts'
import { dataOf } from '#tenant-server/src/resources/classes/testClasses.ts'
import { findRunningByCode } from '#tenant-server/src/resources/sessions/records.ts'
import { stopSession } from '#tenant-server/src/resources/sessions/stopSession.ts'
import JoinPage from './JoinPage.tsx'

// Follows one button through its life: it appears for a running session, leads straight to the
// class, and goes when the session stops, without a reload of the page.
test('a signed-in student gets into the own class that is live with one press for as long as it is live, and home', async () => {
  const { server, signIn } = await openTestPage('#!/roster')
  await dataOf(await server.signIn('teacher'), 'POST /session/start', { sessionCode: 'MATH5' })
  await signIn('student1')
  await Promise.all([UserStore.initialize(), TenantStore.initialize()])
  await render(<JoinPage params={[]} />)
  // Replaced so that the press is recorded but the page stays, as the later steps still need it.
  const navigate = vi.spyOn(AppRouter, 'navigate').mockReturnValue()
  // The button comes by itself once the school has answered.
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', false)
  onTestFinished(() => void vi.unstubAllGlobals())
  await vi.waitFor(() => findButton('Join session: Maths 5B')!.click(), 5000)
  expect(navigate).toHaveBeenCalledWith('/learner-class/MATH5')
  // The session may stop only once the page is listening for the student's news. Stopped earlier,
  // its news could pass unheard and the button would remain.
  await vi.waitFor(() => expect(server.bus.isHeard(newsAddress(`${UserStore.userId()}`))).toBe(true), 5000)
  const call = { ...server, now: server.now() }
  // Stops the session on the server directly, so the page can learn of it only through the news.
  stopSession(call, findRunningByCode(server.db, 'MATH5', call.now)!)
  await vi.waitFor(() => expect(findButton('Join session: Maths 5B')).toBeUndefined(), 5000)
  // The first link on the page leads home, because the student is signed in.
  expect(document.querySelector('a')!.hash).toBe('#!/')
})
