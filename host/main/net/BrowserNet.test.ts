import { readdir } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { BrowserNet } from './BrowserNet.ts'

test.each([
  ['before its first piece', 0],
  ['half-way', 1],
])('a download that the network swallows %s ends after a while, however slowly it came before', async (_, pieces) => {
  const folder = await FileSystemUtils.createTempDirectory()
  const arrived = vi.fn()
  let send = () => {}
  const server = createServer((_request, response) => {
    send = () => void response.write('piece')
    if (pieces) response.writeHead(200, { 'content-length': 100 }).flushHeaders()
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => {
    vi.useRealTimers()
    server.closeAllConnections()
    server.close()
  })
  const asked = new Promise((resolve) => server.once('request', resolve))
  const net = new BrowserNet({ header: async () => '', keep: async () => {} } as never, () => false)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/film`
  const ended = vi.fn()
  const download = net.download(url, join(folder, 'film'), arrived).catch(ended)
  await asked
  for (let piece = 1; piece <= pieces * 3; piece++) {
    send()
    await vi.waitUntil(() => arrived.mock.calls.length === piece)
    await vi.advanceTimersByTimeAsync(20_000)
  }
  expect(ended).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(30_000)
  await download
  expect(ended).toHaveBeenCalledOnce()
  expect(await readdir(folder)).toEqual([])
})
