/*
 * Replaces RestClient.handle to check what StandardsService sends and what it keeps. The first
 * test fills the module's store of sets, which then stays filled for the rest of the file.
 */
import { expect, test, vi } from 'vitest'
import { RestClient } from '../rest/RestClient.ts'
import { StandardsService } from './StandardsService.ts'

test('the sets are asked for until they have arrived once, and are then kept whatever is asked', async () => {
  const sets = [{ id: 's', name: 'Starter standards' }]
  const handle = vi.spyOn(RestClient, 'handle').mockRejectedValueOnce('offline').mockResolvedValue(sets)
  await expect(StandardsService.getJurisdictions()).rejects.toBe('offline')
  expect([await StandardsService.getJurisdictions(), await StandardsService.getJurisdictions(3, 20)]).toEqual([
    sets,
    sets,
  ])
  // Two bodies for three calls: the one that failed and the one that succeeded. The third call,
  // for page 3 with 20 a page, got the kept sets without a request.
  const body = '{"pageNumber":0,"pageSize":100,"sortDirection":"ASC","sortField":"name"}'
  expect(handle.mock.calls.map(([{ data }]) => data)).toEqual([body, body])
})

test.each([
  [undefined, 0],
  [0, 0],
  [1, 0],
  [2, 1],
])('page %s of a search is sent as %s', async (pageNumber, sent) => {
  const handle = vi.spyOn(RestClient, 'handle').mockResolvedValue({})
  const filter = { subjectId: '', learningStandardId: '', educationLevelIds: [], jurisdictionId: 's' }
  // Compared as a string below, so the order of the keys counts too.
  await StandardsService.getStandardsSearch(filter, undefined, { pageNumber })
  const body = { searchString: '', sortField: '', sortDirection: 'asc', pageNumber: sent, pageSize: 10, filter }
  expect(handle.mock.lastCall?.[0].data).toBe(JSON.stringify(body))
})
