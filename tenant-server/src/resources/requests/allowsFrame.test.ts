/*
 * Checks the rule for framing in two ways: directly, on pairs of headers and verdicts, and through
 * the route that fetches a page before it judges it. The second needs a real site, so a small
 * server on the loopback address plays it, and the school's server is told that this host is
 * allowed.
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { expect, onTestFinished, test } from 'vitest'
import { join, startClass } from '../../bus/testBus.ts'
import { startTestServer } from '../../testServer.ts'
import { allowsFrame } from './allowsFrame.ts'

// A lone default-src says nothing about framing. A frame-ancestors rule that admits the school
// wins over DENY, and of two policies joined by a comma both must admit it.
test.each([
  [{}, true],
  [{ 'x-frame-options': 'DENY' }, false],
  [{ 'x-frame-options': 'SameOrigin' }, false],
  [{ 'content-security-policy': "default-src 'self'" }, true],
  [{ 'content-security-policy': "img-src *; frame-ancestors 'self' https://other.example" }, false],
  [{ 'content-security-policy': 'frame-ancestors *.school.example', 'x-frame-options': 'DENY' }, true],
  [{ 'content-security-policy': "frame-ancestors https:, frame-ancestors 'none'" }, false],
])('%j', (headers, isAllowed) => {
  expect(allowsFrame({ url: 'https://site.example/page', headers }, 'https://www.school.example')).toBe(isAllowed)
})

test('the school asks the site for guests of a class too, but nothing in its own network that it wasn’t told of', async () => {
  const site = createServer(({ url }, response) => {
    // One path fails and one forbids framing; any other answers 200 without a header.
    response.writeHead(url === '/gone' ? 404 : 200, url === '/closed' ? { 'X-Frame-Options': 'DENY' } : {}).end()
  }).listen(0, '127.0.0.1')
  // Port 0 lets the system choose a free port, which is known only once the server listens.
  await once(site, 'listening')
  onTestFinished(() => void site.close())
  const { port } = site.address() as AddressInfo
  const server = await startTestServer({ privateHosts: ['127.0.0.1'] })
  await startClass(server)
  const guest = server.visitor()
  const check = async (url: string) =>
    (await guest(`GET /request/url/header/embeddable?url=${encodeURIComponent(url)}`)).status
  // Before joining a class the visitor is a stranger and is refused, though the page itself could
  // be framed.
  expect(await check(`http://127.0.0.1:${port}/open`)).toBe(401)
  await join(guest, { userName: 'Maya' })

  const urls = [
    ...['open', 'closed', 'gone'].map((path) => `http://127.0.0.1:${port}/${path}`),
    `http://localhost:${port}/open`,
  ]
  expect(await Promise.all(urls.map(check))).toEqual([200, 400, 400, 400])
})
