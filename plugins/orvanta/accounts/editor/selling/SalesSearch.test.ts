// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { ProfileService } from '#marketplace/publishing/ProfileService.ts'
import { SalesSearch } from './SalesSearch.ts'

type Answer = Awaited<ReturnType<typeof ProfileService.getSalesAndEarnings>>

/**
 * Gives no `totalPages`, so the search must work it out: 61 sales at 30 a page make 3 pages.
 */
const pageOf = (orderCode: string) => ({ data: { items: [{ orderCode }] }, totalElements: 61 }) as Answer
/**
 * Month 4 is May.
 */
const may = (day: number, hour = 0) => new Date(2016, 4, day, hour).getTime()

test('a search covers whole days, never backwards, and its further pages keep to them', async () => {
  const ask = vi.spyOn(ProfileService, 'getSalesAndEarnings').mockResolvedValue(pageOf('a'))
  const search = new SalesSearch()
  // The start is still today, so this must pull it back to 1 May as well.
  search.setEndDate(may(1, 15))
  await search.search()
  search.setStartDate(may(9))
  expect(search.endDate).toBe(may(9))
  // Eight calls, but only pages 1 and 2 may be asked for: the second of each pair finds the first
  // loading, and after page 2 none is left.
  for (let scroll = 0; scroll < 4; scroll++) await Promise.all([search.fetchNextPage(), search.fetchNextPage()])
  // The range of the search, not the 9 May that was set after it.
  const dateRange = { startDate: new Date(may(1)).toISOString(), endDate: new Date(may(2) - 1).toISOString() }
  expect(ask.mock.calls.flat()).toMatchObject([0, 1, 2].map((pageNumber) => ({ pageNumber, dateRange })))
})

test('a late page joins no newer search', async () => {
  const late = withResolvers<Answer>()
  vi.spyOn(ProfileService, 'getSalesAndEarnings')
    .mockResolvedValueOnce(pageOf('old'))
    .mockReturnValueOnce(late.promise)
    .mockResolvedValueOnce(pageOf('new'))
  const search = new SalesSearch()
  await search.search()
  // Not awaited, so that the new search starts while this page is still open.
  const paging = search.fetchNextPage()
  await search.search()
  late.resolve(pageOf('late'))
  await paging
  expect(search.results?.items).toEqual([{ orderCode: 'new' }])
})
