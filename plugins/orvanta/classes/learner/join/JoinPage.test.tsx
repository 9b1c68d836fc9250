// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { findButton, render } from '#builder/testing/render.ts'
import { lang } from '#foundation/locale/lang.ts'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { dataOf } from '#tenant-server/src/resources/classes/testClasses.ts'
import { LearnerSessionManager } from '../session/LearnerSessionManager.ts'
import JoinPage from './JoinPage.tsx'

// The path under test is the fallback in `lookUp`: joining with the own account is refused, the
// page turns to guest mode, and the class's names are offered.
test('a signed-in student takes a name where a teacher has typed the class’s list', async () => {
  const { server, signIn } = await openTestPage('#!/roster/READ5')
  await dataOf(await server.signIn('teacher'), 'POST /session/start', { sessionCode: 'READ5' })
  await signIn('student1')
  await UserStore.initialize()
  await render(<JoinPage params={['READ5']} />)
  // The page goes on by itself once the school has answered.
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', false)
  onTestFinished(() => void vi.unstubAllGlobals())
  // For someone signed in, the code in the address is filled in but not looked up, so the test has
  // to press the button.
  findButton(lang.learner.join.next)!.click()
  // Until the name is drawn, `findButton` gives nothing, the click throws, and `waitFor` tries
  // again.
  await vi.waitFor(() => findButton('Dana Haddad')!.click(), 5000)
  // The one member has to be student4 without an account id, which shows that student1's account
  // was not used.
  const sql = `SELECT login, account_id AS accountId FROM class_session_member JOIN account ON account.id = student_id`
  await vi.waitFor(() => expect(server.db.all(sql)).toEqual([{ login: 'student4', accountId: null }]), 5000)
  await vi.waitFor(() => expect(LearnerSessionManager.userName).toBe('Dana Haddad'))
})
