// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { root } from '#strings/root.ts'
import { StorefrontService } from './StorefrontService.ts'
import type { StoreItem } from './StoreItemSchema.ts'

// Fills the shared `lang` object in place, so modules that have already imported it see the
// strings.
Object.assign(lang, root)

let page: Awaited<ReturnType<typeof openTestPage>>
// Both steps run before each test, in this order: the marketplace address is that of the test
// server, which is known only once the page is open.
beforeEach(async () => {
  page = await openTestPage()
  await AppConfig.init({ marketplaceUrl: page.server.url })
})

test('featured lessons come with covers that can be drawn', async () => {
  const { data = [], totalElements } = await StorefrontService.getFeaturedLessons(0, 2)
  // Four lessons are featured in all, though the page size of 2 lets only two through.
  expect(totalElements).toBe(4)
  // Comparing with an array of two matchers also checks that exactly two items came back.
  expect(data.map(({ coverCard }) => coverCard?.styles?.backgroundImage)).toEqual(
    Array(2).fill(expect.stringContaining(`${page.server.url}/fundara/resource/`)),
  )
  expect(data[0]).toMatchObject({ price: { amount: 0, currencyCode: 'USD' }, reviewsAverage: 5 })
  // Featured lists only get their covers decoded; `thumbnailResourceUrl` is added on the search
  // path alone.
  expect(data[0]?.thumbnailResourceUrl).toBeUndefined()
})

test('the filters offer what the school has, and a search goes by them', async () => {
  // Has to run before the search, because it fills `cachedObjectTypes`, which the search sends
  // when no type is chosen.
  const filters = await StorefrontService.initFilters()
  expect(filters.resourceTypes.data.map(({ title }) => title)).toEqual(
    expect.arrayContaining(['Assessment', 'Lesson', 'PDF']),
  )
  expect(filters.priceTypes.data.map(({ title }) => title)).toEqual(['Free', 'Paid', 'Subscription'])
  expect(filters.gradeLevels.data).toContainEqual(expect.objectContaining({ title: '5', filterType: 'gradeLevels' }))
  const maths = filters.subjects.data.find(({ title }) => title === 'Mathematics')?.id as string

  // The spy lets requests through to the test server and only records them.
  const send = vi.spyOn(window, 'fetch')
  const { data = [] } = await StorefrontService.searchStorefront([], 0, 12, 'check', [], [maths], [], [], [], [], [])
  expect(data).toMatchObject([{ name: 'Fractions: a quick check', objectType: 'ASSESSMENT' }])
  expect(data[0]?.thumbnailResourceUrl).toMatch(/resourceFileType=THUMBNAIL$/)
  // The empty list of types is replaced in the body by the types that the filter offers, in the
  // same order.
  expect(send.mock.lastCall?.[1]?.body).toContain(
    `"objectTypes":${JSON.stringify(filters.resourceTypes.data.map(({ id }) => id))}`,
  )
})

test('a teacher reads about a product and reviews it', async () => {
  await page.signIn()
  const { data: [item] = [] } = await StorefrontService.searchStorefront(['LESSON'], 0, 1, 'water')
  await StorefrontService.updateAddReview('LESSON', item?.objectId, 2, 'Too short.')
  const details = await StorefrontService.getItemDetails(item?.productId ?? '')
  // The review of 4 stars that was there and the 2 given here make an average of (4 + 2) / 2 = 3.
  expect(details).toMatchObject({ authorName: 'Tomas Okafor', viewCount: 1, totalReviews: 2, reviewsAverage: 3 })
  expect(details.thumbnailResourceUrl).not.toContain('THUMBNAIL')
  expect(await StorefrontService.getReviewsSummary(item?.productId ?? '')).toMatchObject({
    data: { reviewsAverage: 3, ratingsBreakdown: { one: 0, two: 1, three: 0, four: 1, five: 0 } },
  })
  const { data: reviews } = await StorefrontService.findReviews('PDF', item?.objectId ?? '')
  expect(reviews).toMatchObject([{ review: 'Too short.', rating: 2 }, { rating: 4 }])
  expect(await StorefrontService.getChildItemDetails(item?.objectId ?? '')).not.toHaveProperty('priceType')
})

// The third case has an amount of 0 and is still paid; the last has no price at all and counts as
// free.
test.each([
  [{ price: { amount: 0 }, priceType: 'FREE' }, false],
  [{ price: { amount: 2.5 }, priceType: 'PAID' }, true],
  [{ price: { amount: 0 }, priceType: 'SUBSCRIPTION' }, true],
  [{}, false],
])('%o has to be paid for: %s', (product, isPaid) => {
  expect(StorefrontService.isItemPaid(product as StoreItem)).toBe(isPaid)
})
