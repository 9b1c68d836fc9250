// @vitest-environment happy-dom
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { WheelNav, type WheelNavProps } from './WheelNav.tsx'

/**
 * Static markup runs no effects and attaches no handlers, so these tests see only the first
 * render.
 */
function render(props: WheelNavProps): HTMLElement {
  document.body.innerHTML = renderToStaticMarkup(<WheelNav {...props} />)
  return document.body
}

const running = { sessionCode: '482917' }

// Being signed out outweighs a running session, as the first row shows. In the last row isOnline
// keeps its default of true, and the session's own state alone turns the light to "no-wifi".
test.each<[string, WheelNavProps]>([
  ['offline', { sessionState: running }],
  ['offline', { isOnline: false }],
  ['no-students', { isLoggedIn: true }],
  ['online', { isLoggedIn: true, sessionState: running }],
  ['no-wifi', { isLoggedIn: true, isOnline: false, sessionState: running }],
  ['no-wifi', { isLoggedIn: true, sessionState: { ...running, isReconnecting: true } }],
])('the sign-in light shows %s for %j', (light, props) => {
  expect(render(props).querySelector('.login-status')!.className).toBe(`login-status ${light}`)
})

// A panel turns the hub into a cross without opening the ring, which depends on isCollapsed alone.
test.each<[string, WheelNavProps, boolean, boolean]>([
  ['the hub alone', {}, false, false],
  ['the ring', { isCollapsed: false }, true, true],
  ['a panel', { hasPanel: true }, true, false],
])('with %s, the hub’s cross and the ring are there when they should be', (_, props, hasCross, hasRing) => {
  const hub = render(props)
  expect([hub.querySelector('.close') !== null, hub.querySelector('.wheel-menu') !== null]).toEqual([hasCross, hasRing])
})
