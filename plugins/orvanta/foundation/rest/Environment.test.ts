/*
 * Tests how addresses are mapped, marked as external and visited, on pages made from plain objects
 * instead of the browser's own. `pageAt` makes such a page and `environmentAt` puts an environment
 * with fixed servers and patterns around it, so the cases don't depend on the deployment's
 * settings.
 */
import { describe, expect, test, vi } from 'vitest'
import { mapRequestObjects, PageEnvironment } from './Environment.ts'

const TENANT = 'https://school.example'

/**
 * `assign` is a mock, so a test can see where the page would have gone. `more` adds members beside
 * `location`, such as `navigator` or `_forcePrefix`.
 */
function pageAt(address: string, more: object = {}) {
  const { hostname, origin, pathname, search, hash } = new URL(address)
  return { location: { hostname, origin, pathname, search, hash, assign: vi.fn() }, ...more }
}

/**
 * The addresses can be set afterwards because the mapping reads them at each call. The kind of
 * device is settled in the constructor, so `navigator` has to come in through `more`.
 */
function environmentAt(address: string, url = '', more: object = {}) {
  const environment = new PageEnvironment(pageAt(address, more))
  environment.url = url
  environment.deviceManagementServerUrl = 'https://devices.example'
  environment.externalServicesPatterns = ['^http://geo\\.example']
  return environment
}

const onTenant = 'https://school.example/orvanta/'
const onLocalhost = 'http://localhost:8080/orvanta/'
/**
 * Only the name `localhost` counts as being away from the back-end; on this address a gateway path
 * stays without the base.
 */
const onLoopback = 'http://127.0.0.1:8080/orvanta/'
/**
 * A file's address has an empty host name, which also counts as away from the back-end.
 */
const inShell = 'file:///app/orvanta/index.html'

describe('an address is mapped', () => {
  test.each([
    ['a path, on the tenant', onTenant, '', '/profile/1', '/fundara/profile/1'],
    ['a gateway path, on the tenant', onTenant, '', '/fundara/profile/1', '/fundara/profile/1'],
    ['a relative path', onTenant, '', 'profile/1', `${TENANT}/orvanta/profile/1`],
    ['a relative path, beside a file', `${onTenant}index.html`, '', 'a.mp3', `${TENANT}/orvanta/a.mp3`],
    ['a path, on localhost', onLocalhost, TENANT, '/profile/1', `${TENANT}/fundara/profile/1`],
    ['a gateway path, on localhost', onLocalhost, TENANT, '/fundara/x', `${TENANT}/fundara/x`],
    ['a gateway path, on 127.0.0.1', onLoopback, TENANT, '/fundara/x', '/fundara/x'],
    ['a path, in the shell', inShell, TENANT, '/profile/1', `${TENANT}/fundara/profile/1`],
    ['a gateway path, in the shell', inShell, TENANT, '/fundara/x', `${TENANT}/fundara/x`],
    ['an address of the tenant', inShell, TENANT, `${TENANT}/x`, `${TENANT}/x`],
    [
      'a device path',
      onTenant,
      TENANT,
      '/devicemanagement/device/7',
      'https://devices.example/devicemanagement/device/7',
    ],
    ['a picture in the address', onTenant, TENANT, 'data:image/png;base64,AA', 'data:image/png;base64,AA'],
    ['a file in the memory', onTenant, TENANT, 'blob:https://school.example/7', 'blob:https://school.example/7'],
    ['a file', inShell, TENANT, 'file:///tmp/x.png', 'file:///tmp/x.png'],
    ['an outside service', inShell, TENANT, 'http://geo.example/?ip=1', 'http://geo.example/?ip=1'],
  ])('%s', (_, page, url, address, expected) => {
    const environment = environmentAt(page, url)
    const mapped = environment.normalizeUrl(address)
    expect(mapped).toBe(expected)
    // Mapping twice must change nothing, since the request objects map again what a caller may
    // have mapped already.
    expect(environment.normalizeUrl(mapped)).toBe(expected)
  })

  test('below a base that is itself a path', () => {
    // The gateway goes after the base, not before it: "/west" + "/fundara" + "/x".
    expect(environmentAt(onTenant, '/west').normalizeUrl('/west/x')).toBe('/west/fundara/x')
  })

  test('on a mobile device, whose page can come from anywhere', () => {
    const environment = environmentAt(onTenant, TENANT, { navigator: { userAgent: 'Mozilla/5.0 (iPad)' } })
    expect(environment.normalizeUrl('/fundara/x')).toBe(`${TENANT}/fundara/x`)
  })
})

test('an outside service is marked, and an empty list of patterns marks nothing', () => {
  const environment = environmentAt(onTenant)
  const request = { url: 'HTTP://geo.example/' }
  environment.mapUrl(request)
  expect(request).toEqual({ url: 'HTTP://geo.example/', externalService: true })

  // Joined, no patterns would make an empty expression, which matches every address; the mapping
  // therefore checks the length of the list first.
  environment.externalServicesPatterns = []
  const own = { url: '/x' }
  environment.mapUrl(own)
  expect(own).toEqual({ url: '/fundara/x' })
})

test('request objects ask for mapped addresses, whoever uses them', () => {
  const open = vi.fn()
  const request = { open, withoutGateway: false }
  mapRequestObjects(environmentAt(onTenant), request)
  request.open('GET', '/x')
  request.open('PUT', new URL('https://other.example/y'), true)
  // The flag is read from the request at each `open`, so setting it after the mapping was
  // installed still works.
  request.withoutGateway = true
  request.open('POST', '/z')
  expect(open.mock.calls).toEqual([
    ['GET', '/fundara/x'],
    ['PUT', 'https://other.example/y', true],
    ['POST', '/z'],
  ])
})

test('the gateway can be left out, and a hosting page can put a prefix in front', () => {
  expect(environmentAt(onTenant).normalizeUrl('/x', true)).toBe('/x')
  expect(environmentAt(onTenant, '', { _forcePrefix: '/proxy' }).normalizeUrl('/x')).toBe('/proxy/fundara/x')
})

test.each([
  [
    'with a base',
    `<img src="/fundara/a.png"> <b style='/fundara/b'>`,
    TENANT,
    `<img src="${TENANT}/fundara/a.png"> <b style='${TENANT}/fundara/b'>`,
  ],
  ['by the mapping', `"/fundara/a" /fundara/b "/other"`, undefined, `"/fundara/a" /fundara/b "/other"`],
])('quoted addresses in a text are rewritten %s', (_, text, base, expected) => {
  // Only paths that follow a quote and start with the gateway are touched. Without a base each
  // goes through the normal mapping, which leaves a gateway path alone on the tenant's own page.
  expect(environmentAt(onTenant).regexMapUrls(text, base)).toBe(expected)
})

test.each([
  ['a page on the tenant goes home', onTenant, '/', ['/']],
  ['in the language that its address asks for', `${onTenant}?a=1&lang=fr#!/class`, '/', ['/?lang=fr']],
  ['a page from a file stays', inShell, '/', []],
  ['unless its home is elsewhere', inShell, TENANT, [TENANT]],
])('%s', (_, address, home, visited) => {
  const page = pageAt(address)
  const environment = new PageEnvironment(page)
  environment.homePageUrl = home
  environment.navigateToHomePage()
  // `calls` holds one list of arguments per visit; flattened, it is the addresses in order, and
  // empty if the page stayed.
  expect(page.location.assign.mock.calls.flat()).toEqual(visited)
})

test('keeps the language when asked to forget it', () => {
  const environment = environmentAt(onTenant)
  environment.language('fr')
  expect(environment.language('')).toBe('fr')
})

test('loads where there is no page', () => {
  const environment = new PageEnvironment({})
  expect([environment.mobile, environment.isRTL(), environment.getStudentUrl(true)]).toEqual([false, false, '/student'])
})
