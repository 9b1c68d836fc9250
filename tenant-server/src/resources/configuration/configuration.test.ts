import { expect, test } from 'vitest'
import { FEATURES } from '#foundation/constants/FEATURES.ts'
import { startTestServer } from '../../testServer.ts'

test('a visitor learns what the school is called and offers', async () => {
  const { url, visitor } = await startTestServer()
  const { data } = await visitor()('POST /config/findTenantFeatureDetails')
  expect(data).toMatchObject({
    id: expect.stringMatching(/^[0-9a-f]{12}4[0-9a-f]{3}[89ab][0-9a-f]{15}$/),
    displayName: 'Demo School',
    collabUrl: expect.stringContaining(url),
    features: expect.arrayContaining([expect.objectContaining({ id: FEATURES.CLOUD })]),
  })
  expect(await visitor()('GET /config/security')).toMatchObject({ data: { securityDetails: [] } })
})
