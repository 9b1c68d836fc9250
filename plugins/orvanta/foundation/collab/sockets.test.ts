/*
 * Opens a connection against a local server that refuses the upgrade to a socket and never answers
 * the streaming request, so that only polling is left. The client's timeouts run on a fake clock,
 * while the network takes real time.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterEach, expect, test, vi } from 'vitest'
import { SockJS } from './sockets.ts'

/**
 * Kept before the clock is faked, as the server's delay and the waiting below need real time.
 */
const { setTimeout: sleep } = globalThis

afterEach(() => void vi.useRealTimers())

test('a network that refuses sockets and holds streams back leaves plain requests', async () => {
  const asked: string[] = []
  const server = createServer((request, response) => {
    const kind = request.url!.split('/').at(-1)!.split('?')[0]!
    asked.push(kind)
    if (kind === 'info') response.end('{"websocket":true}')
    if (kind === 'xhr') sleep(() => response.end('o\n'), 50)
  })
  server.on('upgrade', (_, socket) => socket.end('HTTP/1.1 403 Forbidden\r\n\r\n'))
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const until = async (isReached: () => boolean) => {
    while (!isReached()) {
      vi.advanceTimersByTime(1)
      await new Promise((resolve) => sleep(resolve, 5))
    }
  }

  const ways = ['websocket', 'xhr-streaming', 'xhr-polling']
  const { port } = server.address() as AddressInfo
  const socket = new SockJS(`http://127.0.0.1:${port}/bus`, undefined, { transports: ways, timeout: 5000 })
  const ended = vi.fn()
  socket.onopen = socket.onclose = ended
  await until(() => asked.includes('xhr_streaming'))
  // Runs out the clock of streaming. Were the socket's clock still running, both would end in this
  // step, and the second would give up polling unanswered.
  vi.advanceTimersByTime(5000)
  await until(() => ended.mock.calls.length > 0)
  expect(socket.readyState).toBe(SockJS.OPEN)
  socket.close()
  server.closeAllConnections()
  server.close()
})
