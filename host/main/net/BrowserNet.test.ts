/*
 * Runs BrowserNet against small HTTP servers on this computer. The first test moves a faked clock
 * to see when a silent download is given up; the second plays a server or a proxy that demands a
 * password and counts how often the user is asked. Cookies are left out of both by an object that
 * has none and keeps none.
 */
import { readdir } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { SignIns } from '../windows/SignIns.ts'
import { BrowserNet } from './BrowserNet.ts'

// With 0 the server doesn't even send headers. With 1 it promises 100 bytes and sends three pieces
// of 5, then nothing more.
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
  // Set up before the download begins, so that the request can't arrive unnoticed.
  const asked = new Promise((resolve) => server.once('request', resolve))
  const net = new BrowserNet({ header: async () => '', keep: async () => {} } as never, () => false, {
    find: () => undefined,
    askFor: async () => false,
  })
  // Only the timeouts are faked, since the sockets must go on working in real time.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/film`
  const ended = vi.fn()
  // The catch is attached at once, so the rejection is handled even though it comes while the
  // clock is being moved.
  const download = net.download(url, join(folder, 'film'), arrived).catch(ended)
  await asked
  for (let piece = 1; piece <= pieces * 3; piece++) {
    send()
    await vi.waitUntil(() => arrived.mock.calls.length === piece)
    // Three gaps of 20 seconds make 60, twice the allowed silence, yet none of them alone reaches
    // 30. This shows that each piece starts the count anew.
    await vi.advanceTimersByTimeAsync(20_000)
  }
  expect(ended).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(30_000)
  await download
  expect(ended).toHaveBeenCalledOnce()
  // Nothing may be left behind, neither the film nor a part of it.
  expect(await readdir(folder)).toEqual([])
})

test.each([
  { source: 'proxy', status: 407, header: 'proxy-authorization' },
  { source: 'server', status: 401, header: 'authorization' },
])('the user is asked for the password of a $source until it is right, and once for all', async (asking) => {
  const right = `Basic ${Buffer.from('ines:right').toString('base64')}`
  const server = createServer(({ headers }, response) => {
    const isRight = headers[asking.header] === right
    response.writeHead(isRight ? 200 : asking.status, { 'www-authenticate': 'Basic realm="School"' })
    response.end(isRight ? 'here' : 'who?')
  })
  // An https address is reached through a proxy by CONNECT, which this one refuses whatever
  // password comes along.
  server.on('connect', (_, socket) => socket.end('HTTP/1.1 407 Who\r\n\r\n'))
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => void server.close())
  const own = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  const isProxy = asking.source === 'proxy'
  vi.stubEnv('http_proxy', isProxy ? own : '')
  vi.stubEnv('https_proxy', isProxy ? own : '')
  // The way out is looked up once.
  vi.resetModules()
  // Imported afresh after the variables are stubbed, so that it finds the proxy of this case.
  const { BrowserNet } = await import('./BrowserNet.ts')

  const signIns = new SignIns({} as never)
  // The first answer is refused and leads to a second question. A third would find the list empty
  // and cancel.
  const answers = ['wrong', 'right']
  const asked = vi.fn(({ id }: { id: string }) => {
    const password = answers.shift()
    if (password) signIns.answer(id, 'ines', password)
    else signIns.cancel(id)
  })
  signIns.on(asked)
  const net = new BrowserNet({ header: async () => '', keep: async () => {} } as never, () => false, signIns)
  const url = isProxy ? 'http://school.invalid/' : own
  const ask = () => net.request({ url, asksUser: true })
  // Two requests at once share the questions, so two are asked and not four. The request after
  // them may not ask at all and succeeds with the sign-in that was kept.
  for (const { body } of await Promise.all([ask(), ask()])) expect(body).toBe('here')
  expect((await net.request({ url })).body).toBe('here')
  expect(asked).toHaveBeenCalledTimes(2)
  expect(asked).toHaveBeenCalledWith(expect.objectContaining({ source: asking.source, origin: own }))

  if (isProxy) await expect(net.request({ url: 'https://school.invalid/', asksUser: true })).rejects.toThrow('sign-in')
})
