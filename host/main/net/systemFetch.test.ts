/*
 * Sends requests through systemFetch to small servers on 127.0.0.1. By http_proxy the same server
 * also stands in as the proxy, so one handler sees both ways. The route that systemFetch remembers
 * outlives a single call, and a changed variable counts only after a failed request has cleared
 * it.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { expect, onTestFinished, test, vi } from 'vitest'
import { lookUpWhileBusy } from '#common/testLookup.ts'
import { systemFetch } from './systemFetch.ts'

test('a school that only the proxy can reach is asked by way of it, and directly where there is none', async () => {
  const server = createServer((request, answer) => answer.end(`asked for ${request.url}`))
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => {
    server.closeAllConnections()
    server.close()
  })
  const read = async (url: string) => (await systemFetch(url, {})).text()
  const own = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  vi.stubEnv('http_proxy', own)
  // A proxied request over plain http names the whole address in its request line, a direct one
  // only the path. So the echoed text tells the way it took.
  expect(await read('http://school.invalid/fundara')).toBe('asked for http://school.invalid/fundara')
  // 127.* never goes by a proxy, though http_proxy is still set.
  expect(await read(`${own}/fundara`)).toBe('asked for /fundara')

  // The failure that follows also makes systemFetch forget its route; without it the emptied
  // variable below would not be read.
  server.close()
  server.closeAllConnections()
  await expect(read('http://school.invalid/fundara')).rejects.toThrow()
  vi.stubEnv('http_proxy', '')
  await expect(read('http://school.invalid/fundara')).rejects.toMatchObject({ cause: { code: 'ENOTFOUND' } })
})

test('a request reaches the school after a sleep in which that or the proxy has given the last connection up', async () => {
  let wakes = false
  const server = createServer((request, answer) => {
    // It answers nobody who comes by a connection from before.
    if (wakes && !fresh.has(request.socket)) request.socket.resetAndDestroy()
    else answer.end('here')
  })
  // Holds the connections opened after the wake; a request on one from before is reset.
  const fresh = new Set<unknown>()
  server.on('connection', (socket) => wakes && fresh.add(socket))
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => void server.close())
  const own = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  vi.stubEnv('http_proxy', own)
  // The first goes directly, the second by the proxy, as the two use different dispatchers.
  const ways = [own, 'http://school.invalid']
  for (const url of ways) await (await systemFetch(url, {})).text()
  // A turn later it is free for the next request.
  await new Promise((resolve) => setTimeout(resolve))
  wakes = true
  for (const url of ways) {
    const response = await systemFetch(url, { method: 'POST', body: '{}' })
    expect(await response.text()).toBe('here')
  }
})

test('a computer that is busy while it connects finds a school whose name has a second address, too', async () => {
  const server = createServer((_, answer) => answer.end('here'))
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => void server.close())
  lookUpWhileBusy()
  const response = await systemFetch(`http://localhost:${(server.address() as AddressInfo).port}`, {})
  expect(await response.text()).toBe('here')
})
