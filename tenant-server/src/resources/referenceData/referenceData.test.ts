/*
 * Asks a running test server for the reference lists over the public routes, without signing in.
 * It checks that the lists are filled, that ids do not repeat within a list, and that an id from
 * one answer leads on to the next list.
 */
import { expect, test } from 'vitest'
import { DEFAULT_COUNTRY_ID, REFERENCE_TYPES, TAXONOMIES } from '#foundation/constants/REFERENCE_TYPES.ts'
import { startTestServer } from '../../testServer.ts'

interface Entry {
  id: string
  name: string
}

const findCodes = 'POST /referenceType/findReferenceCodesByTypeId'

test('every reference type has its list, and every entry an id of its own', async () => {
  const ask = (await startTestServer()).visitor()
  for (const [type, referenceTypeId] of Object.entries(REFERENCE_TYPES)) {
    const codes = (await ask(findCodes, { referenceTypeId })).data as Entry[]
    expect(codes.length, type).toBeGreaterThan(1)
    expect(new Set(codes.map(({ id }) => id)).size, type).toBe(codes.length)
  }
  // An unknown type is refused, whereas an unknown country below just has no states.
  expect(await ask(findCodes, { referenceTypeId: 'unheard of' })).toMatchObject({ status: 400 })
})

test('a country leads to its states, and a taxonomy to its categories and theirs', async () => {
  const ask = (await startTestServer()).visitor()
  const states = await ask(`GET /state/country/${DEFAULT_COUNTRY_ID}/list`)
  expect(states.data).toContainEqual({ id: expect.any(String), name: 'Vermont' })
  expect((await ask('GET /state/country/elsewhere/list')).data).toEqual([])

  const categories = await ask('POST /taxonomyCategory/findByTaxonomyId', { id: TAXONOMIES.BLOOMS })
  const [remember] = categories.data as Entry[]
  // The sub-categories are asked for with the id just received, which proves that both lists
  // derive it alike.
  const parts = await ask('POST /taxonomySubCategory/findByTaxonomyCategoryId', { id: remember?.id })
  expect(parts.data).toContainEqual({ id: expect.any(String), name: 'Recall' })
})
