/*
 * Checks as an admin that deselecting one subset takes its items out of the search but leaves them
 * open to look-up by id.
 */
import { expect, test } from 'vitest'
import type { AdminJurisdiction, AdminStandard } from '../../../contract/setup.ts'
import { startTestServer } from '../../testServer.ts'

test('a deselected standard leaves the pickers, while its items can still be looked up', async () => {
  const admin = await (await startTestServer()).signIn('admin')
  const sets = async () => (await admin('POST /tenantstandard/admin/jurisdiction/findAll')).data as AdminJurisdiction[]
  const [{ id: jurisdictionId, totalStandards, selectedStandards }] = (await sets()) as [AdminJurisdiction]
  expect(selectedStandards).toBe(totalStandards)
  const listed = await admin(`GET /tenantstandard/admin/jurisdiction/standard/findAll/${jurisdictionId}`)
  // The first subset listed is the one to drop; the others are sent as the new choice.
  const [dropped, ...standardIds] = (listed.data as AdminStandard[]).map(({ id }) => id)
  const search = async () =>
    (await admin('POST /tenantstandard/jurisdiction/standard/item/search', { filter: { learningStandardId: dropped } }))
      .data as object[]
  // Fetched before the change, since the same search must find nothing afterwards. The item later
  // serves as the body of the look-up.
  const [item] = await search()

  await admin('POST /tenantstandard/admin/selected', { jurisdictionId, standardIds })
  expect(await sets()).toMatchObject([{ selectedStandards: totalStandards - 1 }])
  expect(await search()).toEqual([])
  expect((await admin('POST /standards/jurisdiction/standard/item/findById', item)).status).toBe(200)
})
