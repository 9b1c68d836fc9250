/*
 * Checks on a running test server that a collaboration token works for the session it was given to
 * and for no other signed-in user's.
 */
import { expect, test } from 'vitest'
import { startTestServer } from '../../testServer.ts'

test('only the token of the own session opens the way to working together', async () => {
  const { signIn } = await startTestServer()
  const [teacher, student] = [await signIn('teacher'), await signIn('student1')]
  const { collaborationToken } = (await teacher('POST /login/user')).data as { collaborationToken: string }
  const login = { collabToken: collaborationToken }
  expect(await teacher('POST /collaboration/loginHandler', login)).toMatchObject({ status: 200 })
  // The same token that the teacher has just used with success.
  expect(await student('POST /collaboration/loginHandler', login)).toMatchObject({ status: 403 })
})
