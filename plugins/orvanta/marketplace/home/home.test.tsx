// @vitest-environment happy-dom
import { act, type ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { afterEach, expect, test, vi } from 'vitest'
import { ResourceProviderService } from '#drive/services/ResourceProviderService.ts'
import { orVantaAppQuery } from '#foundation/hosts/orVantaAppQuery.ts'
import { LocaleStore } from '#foundation/locale/LocaleStore.ts'
import { lang } from '#foundation/locale/lang.ts'
import { UserSchema } from '#foundation/records/UserSchema.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { root as texts } from '#strings/root.ts'
import { StorefrontService } from '../storefront/StorefrontService.ts'
import { toStars } from './HalfStarRating.tsx'
import { Homepage } from './Homepage.tsx'
import { toSearchRoute } from './HomepageMarketplaceComponent.tsx'
import { MarketplaceTopPicks } from './MarketplaceTopPicks.tsx'
import { PromoAd } from './PromoAd.tsx'
import { toTileSize } from './quick-links/QuickLinkBar.tsx'
import { SiteFooter } from './SiteFooter.tsx'

// Tells React that `act` is in use here; without the flag it warns about it.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
// Fills the shared object in place, so the components that imported it see the texts too.
Object.assign(lang, texts)

/**
 * Does nothing until `draw` replaces it, so the hook below also works after tests that draw
 * nothing.
 */
let unmount = () => {}
afterEach(() => unmount())

/**
 * Draws into a fresh element of the document and returns it. The awaited `act` lets effects and
 * the mocked services' settled promises finish, so a test can look at the loaded state at once.
 */
async function draw(node: ReactNode): Promise<HTMLElement> {
  const holder = document.body.appendChild(document.createElement('div'))
  const root = createRoot(holder)
  await act(async () => root.render(node))
  unmount = () => {
    act(() => root.unmount())
    holder.remove()
  }
  return holder
}

/**
 * Ids count from 0, so the first lesson is p0.
 */
const lessons = (count: number) =>
  Array.from({ length: count }, (_, index) => ({
    productId: `p${index}`,
    objectType: 'LESSON',
    name: `Lesson ${index}`,
  }))

// A fifth of the row less 50, kept between 120 and 160. 1000 gives 150; 1280 would give 206 and is
// cut to 160; 800 would give 110 and is raised to 120. A width of 0 counts as 1280.
test.each([
  [1280, 160],
  [1000, 150],
  [900, 130],
  [800, 120],
  [0, 160],
])('in a row of %i pixels a quick link has %i', (width, size) => {
  expect(toTileSize(width)).toBe(size)
})

// The rows fit rounding to the nearest half: 3.25 and 3.3 become 3.5, while 3.8 becomes 4. A
// rating that isn't a number shows no stars.
test.each([
  [3.3, 'full full full half empty'],
  [3.25, 'full full full half empty'],
  [3.8, 'full full full full empty'],
  [0, 'empty empty empty empty empty'],
  [5, 'full full full full full'],
  [Number.NaN, 'empty empty empty empty empty'],
])('a rating of %d', (value, stars) => {
  expect(toStars(value, 5).join(' ')).toBe(stars)
})

// The search may come as text or as an object. Its slash is escaped, since a bare one would look
// like a part of the route.
test.each([
  ['fractions', '{"searchString":"fractions"}'],
  [{ searchText: '3/4 = ?' }, '{"searchString":"3%2F4%20%3D%20%3F"}'],
  [undefined, '{"searchString":""}'],
])('a search for %o goes on in the storefront', (search, filter) => {
  expect(toSearchRoute(search)).toBe(`/marketplace/filter=${filter}`)
})

// The answer of six is cut to four. The fourth card counts only if the test's window satisfies the
// query for large ones, which that card asks for.
test.each([
  [6, 4],
  [2, 2],
])('of %i featured lessons it shows %i', async (count, shown) => {
  vi.spyOn(StorefrontService, 'getFeaturedLessons').mockResolvedValue({ data: lessons(count) })
  const page = await draw(<MarketplaceTopPicks />)
  expect(page.querySelectorAll('.marketplace-item')).toHaveLength(shown)
  expect(page.querySelector('a')?.getAttribute('href')).toBe('#!/product/itemId=p0')
})

test('without an answer it says that there are no featured lessons', async () => {
  // The failure is intended, so whatever is logged about it stays out of the test's output.
  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(StorefrontService, 'getFeaturedLessons').mockRejectedValue(new Error('offline'))
  expect((await draw(<MarketplaceTopPicks />)).textContent).toBe('No Top Picks for Marketplace Available')
})

// Compares the sign-in that the add-in reports with the one here. A session that only this side
// has is ended before the reload; with nobody signed in the reload comes alone; if the add-in is
// signed in too, nothing happens.
test.each([
  ['signed out there, signed in here', { isLoggedIn: false }, true, ['logout', 'reload']],
  ['signed out on both sides', {}, false, ['reload']],
  ['signed in there', { isLoggedIn: true }, true, []],
])('inside the presentation add-in: %s', async (_, settings, isSignedIn, done) => {
  const steps: string[] = []
  vi.spyOn(StorefrontService, 'getFeaturedLessons').mockResolvedValue({ data: [] })
  vi.spyOn(ResourceProviderService, 'getDriveMenu').mockResolvedValue({ data: [] })
  UserStore.user = isSignedIn ? UserSchema({ id: 'teacher' }) : null
  // `push` returns the new length; `void` drops it, so the mock resolves to nothing as its type
  // asks.
  vi.spyOn(UserContext, 'logout').mockImplementation(async () => void steps.push('logout'))
  vi.spyOn(orVantaAppQuery, 'isPptPlugin').mockReturnValue(true)
  // The host hands over its settings as JSON text, not as an object. These two are plain
  // assignments, which restoring the mocks wouldn't undo.
  orVantaAppQuery.getLoginSettings = () => JSON.stringify(settings)
  orVantaAppQuery.reload = () => void steps.push('reload')
  await draw(<Homepage />)
  // The steps may come after the drawing, so this polls until they match. Their order counts:
  // 'logout' has to stand before 'reload'.
  await vi.waitFor(() => expect(steps).toEqual(done))
})

// The region doesn't matter: 'de-AT' starts with 'de' and adds the imprint to the three common
// pages.
test.each([
  ['de-AT', 4],
  ['en-GB', 3],
])('the footer for %s has %i legal pages', async (locale, count) => {
  // Only `Date` is faked, so timers that the drawing may need keep running. A day in the middle of
  // the year gives the same year in any time zone.
  vi.useFakeTimers({ now: new Date(2025, 5, 1), toFake: ['Date'] })
  LocaleStore.locale = locale
  const page = await draw(<SiteFooter />)
  expect(page.querySelectorAll('.legal a')).toHaveLength(count)
  expect(page.querySelector('.social p')?.textContent).toBe('©2025 Orvanta. All rights reserved.')
})

test('an advertisement tells which of its buttons was pressed', async () => {
  const handleClick = vi.fn()
  // The second button carries a class in `props` that must lose against the component's own, and a
  // label that must get through.
  const items = [
    { name: 'LEARN_MORE', text: 'Learn more' },
    { name: 'GET', text: 'Get it', data: 7, props: { className: 'lost', 'aria-label': 'Get the app' } },
  ]
  const page = await draw(<PromoAd ctaItems={items} onCTAClick={handleClick} />)
  expect(page.querySelector('.ov-ad-title')).toBeNull()
  const button = page.querySelector<HTMLElement>('[aria-label="Get the app"]')
  button?.click()
  expect(button?.className).toBe('ov-ad-cta')
  expect(handleClick).toHaveBeenCalledWith('GET', 7)
  // Without buttons even their container is left out.
  expect((await draw(<PromoAd title="New" />)).querySelector('.ov-ad-actions')).toBeNull()
})
