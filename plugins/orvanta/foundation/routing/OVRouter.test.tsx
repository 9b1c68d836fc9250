// @vitest-environment jsdom
import { runInAction } from 'mobx'
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { afterEach, expect, test, vi } from 'vitest'
import { root as texts } from '#strings/root.ts'
import { lang } from '../locale/lang.ts'
import type { User } from '../records/UserSchema.ts'
import { UserStore } from '../users/UserStore.ts'
import { AppRouter } from './AppRouter.ts'
import { AppRoutes, type RouteEntry, type RouteProps } from './AppRoutes.tsx'
import { OVRouter } from './OVRouter.tsx'
import { Referrer } from './Referrer.ts'

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
// Has to come before a visitor is refused, as AuthRoute takes the text of its notice from lang.
Object.assign(lang, texts)

/**
 * Makes a page that prints what it was given, with the config last if there is one: /presenter/17
 * gives 'presenter ["17",{"useCards":true}]'.
 */
const page =
  (name: string) =>
  ({ params, config }: RouteProps) =>
    `${name} ${JSON.stringify([...params, ...(config ? [config] : [])])}`

/**
 * Of the three entries for /assessment-builder the first is disabled and leaves the path free, the
 * second counts, and the third is dropped as a duplicate.
 */
const ROUTES: RouteEntry[] = [
  ['/', [page('home'), true, { exact: true }]],
  ['/presenter/instantwhiteboard', [page('whiteboard')]],
  ['/presenter', [page('presenter'), true, { config: { useCards: true } }]],
  ['/assessment-builder', [page('disabled'), false]],
  ['/assessment-builder', [page('builder'), true, { auth: true, documentTitle: 'Builder' }]],
  ['/assessment-builder', [page('second')]],
]

const holder = document.body.appendChild(document.createElement('div'))
const root = createRoot(holder)
// All tests share this one mounted router, so the route and the user carry over from one to the
// next; only Referrer.redirecting is reset after each.
await act(async () => root.render(<OVRouter>{AppRoutes(ROUTES)}</OVRouter>))

/**
 * Setting the hash is only the beginning: the browser's events, and a redirect that may follow,
 * come in later turns, which have to pass inside act.
 */
async function open(route: string): Promise<string> {
  await act(async () => {
    AppRouter.navigate(route)
    // Counted in turns, as a busy machine may spend any time on one.
    for (let turn = 0; turn < 20; turn++) await new Promise((resolve) => setTimeout(resolve))
  })
  return holder.textContent
}

afterEach(() => {
  Referrer.redirecting = false
})

// Parameters are counted from the path's first segment, not from the end of the route's own path,
// which is why "instantwhiteboard" is among them. They come decoded, without the query or a
// trailing slash. A route matches whole segments, so /presenters isn't /presenter.
test.each([
  ['/presenter/instantwhiteboard', 'whiteboard ["instantwhiteboard"]'],
  ['/presenter/17/section/7b/', 'presenter ["17","section","7b",{"useCards":true}]'],
  ['/presenter/caf%C3%A9%20?lang=fr', 'presenter ["café ",{"useCards":true}]'],
  ['/nowhere/at-all', 'home []'],
  ['/presenters', 'home []'],
])('%s shows %s', async (route, shown) => {
  expect(await open(route)).toBe(shown)
})

test('a page for users sends a visitor home, tells why, and from where', async () => {
  expect(await open('/assessment-builder/17')).toBe('home []')
  expect(document.querySelector('.ov-notice')?.textContent).toBe(texts.core.errors.signInFirst)
  await vi.waitFor(() => expect(history.state?.from).toEqual({ pathname: '/assessment-builder/17' }))
  expect(Referrer.refused).toBe('/assessment-builder/17')
  // Whoever goes on elsewhere doesn't want it any more.
  await open('/presenter/17')
  expect(Referrer.refused).toBeUndefined()

  runInAction(() => {
    UserStore.user = { id: '7' } as User
  })
  expect(await open('/assessment-builder/17')).toBe('builder ["17"]')
  expect(document.title).toBe('Orvanta - Builder')
  // The builder page is still open here, so this covers the redirect of somebody who was allowed
  // at first.
  await act(async () =>
    runInAction(() => {
      UserStore.user = null
    }),
  )
  expect(location.hash).toBe('#!/')
  await vi.waitFor(() => expect(document.title).toBe('Orvanta'))
})

test('while somebody is signed in on the way, only pages for users are shown', async () => {
  Referrer.redirecting = true
  // A public page draws nothing meanwhile.
  expect(await open('/presenter/17')).toBe('')
  // The test before has set the user to null again, so it is Referrer.redirecting alone that lets
  // this page through.
  expect(await open('/assessment-builder/17')).toBe('builder ["17"]')
})
