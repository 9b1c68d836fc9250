import { expect, test } from 'vitest'
import { startTestServer } from '../../testServer.ts'

test('everybody who is signed in has one drive of their own, and keeps it', async () => {
  const { signIn, visitor } = await startTestServer()
  const rootOf = async (ask: Awaited<ReturnType<typeof signIn>>) => {
    const { data } = await ask('POST /drive/menu', {})
    return (data as [{ orvantaDrives: [{ id: string }] }])[0].orvantaDrives[0].id
  }
  const [teacher, student] = [await signIn('teacher'), await signIn('student1')]
  const root = await rootOf(teacher)
  expect(root).toMatch(/^[0-9a-f]{32}$/)
  expect(await rootOf(teacher)).toBe(root)
  expect(await rootOf(student)).not.toBe(root)
  expect(await visitor()('POST /drive/menu')).toMatchObject({ status: 401, errorMsgKeys: ['NOT_LOGGED_IN'] })
})
