import { createServer } from 'node:http'
import { type AddressInfo, connect } from 'node:net'
import { expect, onTestFinished, test } from 'vitest'
import { startTestServer } from '../testServer.ts'
import { WatchedRequest } from './WatchedRequest.ts'

test.each([
  ['small packets is answered', 40, /^HTTP\/1\.1 400/],
  ['single bytes after a long piece ends its connection', 1, /^$/],
])('a body that comes in %s', async (_, size, answer) => {
  const { url } = await startTestServer()
  const socket = connect(Number(new URL(url).port), '127.0.0.1')
  const write = (bytes: number, times = 1) =>
    socket.write(`${bytes.toString(16)}\r\n${' '.repeat(bytes)}\r\n`.repeat(times))
  socket.on('error', () => {})
  socket.write(
    'POST /fundara/login/submit HTTP/1.1\r\nHost: a\r\nConnection: close\r\nTransfer-Encoding: chunked\r\n\r\n',
  )
  write(100_000)
  write(size, 3000)
  socket.write('0\r\n\r\n')
  let text = ''
  socket.setEncoding('utf8').on('data', (piece) => (text += piece))
  await new Promise((resolve) => socket.on('close', resolve))
  expect(text).toMatch(answer)
})

test('of the requests in one packet none is made after their connection has ended', async () => {
  const asked: (string | undefined)[] = []
  const server = createServer({ IncomingMessage: WatchedRequest }, ({ url, socket }) => {
    asked.push(url)
    if (asked.length === 2) socket.destroy()
  })
  server.on('upgrade', (_, socket) => socket.destroy())
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => void server.close())
  const socket = connect((server.address() as AddressInfo).port, '127.0.0.1')
  socket.on('error', () => {})
  socket.write(['/a', '/b', '/c', '/d'].map((url) => `GET ${url} HTTP/1.1\r\nHost: a\r\n\r\n`).join(''))
  await new Promise((resolve) => socket.on('close', resolve))
  expect(asked).toEqual(['/a', '/b'])
})
