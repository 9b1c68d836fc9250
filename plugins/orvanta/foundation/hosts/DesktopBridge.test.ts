// @vitest-environment happy-dom
import { describe, expect, test } from 'vitest'
import { createDesktopBridge } from './DesktopBridge.ts'

const TENANT = 'https://school.example'
/**
 * A login service with this function is what makes a window count as the desktop app.
 */
const loginService = { isAuthenticated: () => true }
const tenantService = { isCloudEnabled: () => true }

test('an ordinary browser gets answers that need no shell', async () => {
  const bridge = createDesktopBridge({})
  expect([bridge.isEmbeddedInsideDesktop(), bridge.isDesktopApp(), bridge.isUploadAvailable()]).toEqual([
    false,
    false,
    false,
  ])
  expect([bridge.isAuthenticated?.(), bridge.isWheelAuthenticated()]).toEqual([false, true])
  await expect(bridge.exitBuilder?.('lesson')).resolves.toBe('lesson')
})

test("in the shell the bridge is the shell's own object", () => {
  const desktop = { loginService, deviceId: 'board-7' }
  const bridge = createDesktopBridge({ desktop })
  // Identity matters, not likeness: the questions are added to the shell's own object, so its
  // members, such as deviceId, stay reachable through the bridge.
  expect(bridge).toBe(desktop)
  expect(bridge.isDesktopApp()).toBe(true)
})

// The online window has a desktop object but no login service. It is therefore embedded without
// being an app, and its wheel passes as in a browser.
test.each([
  ['the online window', { onlineOV: true }, { app: false, wheel: true }],
  ['a signed-out wheel', { loginService: { isAuthenticated: () => false } }, { app: true, wheel: false }],
])('%s', (_, desktop, { app, wheel }) => {
  const bridge = createDesktopBridge({ desktop })
  expect([bridge.isEmbeddedInsideDesktop(), bridge.isDesktopApp(), bridge.isWheelAuthenticated()]).toEqual([
    true,
    app,
    wheel,
  ])
})

// A missing tenant service gives undefined, which is not true, so uploading is off rather than
// failing.
test.each([
  ['signed in, with the cloud', { loginService, tenantService }, true],
  ['without a tenant service', { loginService }, false],
  ['signed out', { loginService: { isAuthenticated: () => false }, tenantService }, false],
])('uploads %s', (_, desktop, available) => {
  expect(createDesktopBridge({ desktop }).isUploadAvailable()).toBe(available)
})

// The tenant is the text between the flag and the next tilde. The second case has a tilde but no
// flag, the third a flag but no tilde, and the last is cut out correctly but refused for its
// scheme.
describe('the tenant in the page address', () => {
  test.each([
    ['is read up to its closing mark', `file:///app/index.html?ovDesktopTenantUrl=${TENANT}~#!/drive`, TENANT],
    ['is empty without the flag', 'file:///app/index.html#!/drive~', ''],
    ['is empty without the closing mark', `file:///app/index.html?ovDesktopTenantUrl=${TENANT}#!/drive`, ''],
    ['must be a web address', 'file:///app/index.html?ovDesktopTenantUrl=javascript:alert(1)~', ''],
  ])('%s', (_, href, tenant) => {
    // An empty desktop object is enough, since this question asks whether the page has one and not
    // for a login service.
    expect(createDesktopBridge({ desktop: {}, location: { href } }).getDesktopTenant()).toBe(tenant)
  })

  test('cannot send an ordinary browser to a foreign server', () => {
    const href = `https://school.example/orvanta/?ovDesktopTenantUrl=https://other.example~`
    // Flag, tilde and scheme are all in order here, so the empty text comes from the missing
    // desktop object alone.
    expect(createDesktopBridge({ location: { href } }).getDesktopTenant()).toBe('')
  })
})
