import { expect, test } from 'vitest'
import { startTestServer } from '../../testServer.ts'

test('a jurisdiction leads to its standards, a page at a time', async () => {
  const ask = await (await startTestServer()).signIn('teacher')
  const [jurisdiction] = (await ask('POST /tenantstandard/jurisdiction/findAll')).data as { id: string }[]
  const second = await ask('POST /tenantstandard/jurisdiction/standard/findAll', {
    jurisdictionId: jurisdiction?.id,
    pageNumber: 1,
    pageSize: 3,
  })
  expect(second).toMatchObject({ data: [{ title: 'Social studies' }], totalElements: 4, lastPage: true })
})
