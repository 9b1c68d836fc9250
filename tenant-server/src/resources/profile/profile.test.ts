import { expect, test } from 'vitest'
import { startTestServer } from '../../testServer.ts'

test("users read their own profile, with or without its id, and nobody else's", async () => {
  const { signIn } = await startTestServer()
  const [teacher, student] = [await signIn('teacher'), await signIn('student1')]
  const { data } = await teacher('GET /profile/')
  expect(data).toMatchObject({ firstName: 'Maya', editable: true })
  const { globalId } = data as { globalId: string }
  expect((await teacher(`GET /profile/${globalId}`)).data).toEqual(data)
  expect(await student(`GET /profile/${globalId}`)).toMatchObject({ errorMsgKeys: ['error.access.denied'] })
})
