/*
 * Checks what the public configuration routes tell somebody who hasn't signed in.
 */
import { expect, test } from 'vitest'
import { FEATURES } from '#foundation/constants/FEATURES.ts'
import { validateHouseId } from '#foundation/users/houseIds.ts'
import { startTestServer } from '../../testServer.ts'

test('a visitor learns what the school is called and offers', async () => {
  const { url, visitor } = await startTestServer()
  const { data } = await visitor()('POST /config/findTenantFeatureDetails')
  // Only the named parts are compared, so further features or fields don't break the test.
  expect(data).toMatchObject({
    id: expect.toSatisfy((id) => validateHouseId(id)),
    displayName: 'Demo School',
    collabUrl: expect.stringContaining(url),
    features: expect.arrayContaining([expect.objectContaining({ id: FEATURES.CLOUD })]),
  })
  // Without sign-in providers the list is still there, but empty.
  expect(await visitor()('GET /config/security')).toMatchObject({ data: { securityDetails: [] } })
})
