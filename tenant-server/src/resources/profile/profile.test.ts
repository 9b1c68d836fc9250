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

test('users set and remove their own picture, which must be one', async () => {
  const { signIn } = await startTestServer()
  const ask = await signIn('teacher')
  const picture = 'data:image/jpeg;base64,/9j/4AAQ'
  const avatarPath = async () => ((await ask('GET /profile/')).data as { avatarPath: string }).avatarPath
  expect((await ask('PUT /profile/avatar/custom/', picture)).status).toBe(200)
  expect(await avatarPath()).toBe(picture)
  expect((await ask('PUT /profile/avatar/custom/', 'data:image/svg+xml;base64,PHN2Zz4=')).status).toBe(400)
  expect((await ask('PUT /profile/avatar/custom/somebody', picture)).status).toBe(403)
  await ask('DELETE /profile/avatar/')
  expect(await avatarPath()).toBe('')
})
