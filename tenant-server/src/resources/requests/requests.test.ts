/*
 * Checks two public routes through a test server: the one that hands out ids, and the one that
 * echoes request headers.
 */
import { expect, test } from 'vitest'
import { validateHouseId } from '#foundation/users/houseIds.ts'
import { startTestServer } from '../../testServer.ts'

test('gives ids in the form of the house, to guests of a class too', async () => {
  const ask = (await startTestServer()).visitor()
  const ids = (await ask('GET //uuid/generate?size=20')).data as string[]
  // A set drops duplicates, so a size of 20 proves the ids distinct.
  expect(new Set(ids).size).toBe(20)
  expect(ids.every((id) => validateHouseId(id))).toBe(true)
  // A huge size is cut to 1000 rather than refused.
  expect((await ask('GET /uuid/generate?size=1000000000')).data).toHaveLength(1000)
})

test('echoes the language and no credentials', async () => {
  const { signIn } = await startTestServer()
  const ask = await signIn('teacher')
  // The secret is really sent along, so its absence from the answer shows that the route filters.
  const { data } = await ask('GET /request/headers', undefined, { 'Accept-Language': 'de-CH', Authorization: 'secret' })
  expect(data).toMatchObject({ 'accept-language': 'de-CH' })
  // The whole answer is searched as text, which also covers the session cookie under any key.
  expect(JSON.stringify(data)).not.toMatch(/secret|orvanta-session/)
})
