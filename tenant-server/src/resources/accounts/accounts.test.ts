import { expect, test } from 'vitest'
import { PASSWORD, startTestServer } from '../../testServer.ts'

test('a teacher signs in, is known, and signs out', async () => {
  const { visitor } = await startTestServer()
  const ask = visitor()
  const signIn = await ask('POST /login/submit', { userId: 'Teacher', password: PASSWORD, role: 'STAFF' })
  expect(signIn).toMatchObject({ status: 200, data: { userLoginId: 'teacher' } })
  const { data } = await ask('POST /login/user')
  expect(data).toMatchObject({
    userType: 'STAFF',
    userLoginId: 'teacher',
    permissions: expect.arrayContaining(['CLASS_MANAGE']),
  })
  await ask('POST /login/logout')
  expect(await ask('POST /login/user')).toMatchObject({ status: 401, errorMsgKeys: ['NOT_LOGGED_IN'] })
})
