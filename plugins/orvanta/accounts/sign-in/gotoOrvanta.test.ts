// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { readCookie, writeCookie } from '#foundation/utils/cookies.ts'
import { gotoOrvanta } from './gotoOrvanta.ts'

// Each row gives the cookie, the expected hash and perhaps a history state. `/product/itemId=p1`
// loses its leading slash and gets `#!/` put before it; with neither cookie nor state, the
// argument `class` is the route.
test.each([
  ['to their first page, in the language of the page', undefined, '#!/class'],
  [
    'where they had to sign in for',
    '#!/product/itemId=p1/checkoutSuccess=true',
    '#!/product/itemId=p1/checkoutSuccess=true',
  ],
  ['to a route without its start', '/product/itemId=p1', '#!/product/itemId=p1'],
  ['to the page whose link they had opened', undefined, '#!/planner/17', { from: { pathname: '/planner/17' } }],
])('whoever has signed in gets %s', (_, referrer, hash, state: object = {}) => {
  window.location.href = 'https://school.example/orvanta/?lang=fr#!/login'
  // Replaces the state at each row, so that a `from` can't leak into another.
  history.replaceState(state, '')
  const reload = vi.spyOn(window.location, 'reload').mockReturnValue()
  if (referrer) writeCookie('referrer', referrer, 1)
  gotoOrvanta('class')
  expect(window.location.href).toBe(`https://school.example/orvanta/?lang=fr${hash}`)
  // The cookie is used up, or it would steer a later sign-in as well.
  expect(readCookie('referrer') ?? '').toBe('')
  expect(reload).toHaveBeenCalled()
})
