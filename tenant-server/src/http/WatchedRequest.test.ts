/*
 * Writes raw HTTP to sockets, so that each test decides how a body is cut up and what is sent
 * together. The first goes through the whole test server, the others through a plain one that
 * makes each request a `WatchedRequest`. All wait until the client's socket has closed before they
 * look at the outcome.
 */
import { createServer } from 'node:http'
import { type AddressInfo, connect } from 'node:net'
import { expect, onTestFinished, test, vi } from 'vitest'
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
  // Without a listener, the reset of a cut connection would be thrown as an uncaught error.
  socket.on('error', () => {})
  socket.write(
    'POST /fundara/login/submit HTTP/1.1\r\nHost: a\r\nConnection: close\r\nTransfer-Encoding: chunked\r\n\r\n',
  )
  // Lifts the first thousand pieces above 32,000 bytes. In the next thousand, pieces of 40 bytes
  // bring 40,000 and pass, while single bytes bring 1000 and end the connection.
  write(100_000)
  write(size, 3000)
  socket.write('0\r\n\r\n')
  let text = ''
  socket.setEncoding('utf8').on('data', (piece) => (text += piece))
  await new Promise((resolve) => socket.on('close', resolve))
  expect(text).toMatch(answer)
})

/** Sends all at once to a server that takes upgrades too, and waits until it has ended the connection. */
async function sendUntilCut(text: string, answer: (request: WatchedRequest) => void) {
  const server = createServer({ IncomingMessage: WatchedRequest }, answer)
  // Node.js hands a request that counts as an upgrade to this listener, not to `answer`.
  server.on('upgrade', (_, socket) => socket.destroy())
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => void server.close())
  const socket = connect((server.address() as AddressInfo).port, '127.0.0.1')
  socket.on('error', () => {})
  socket.write(text)
  await new Promise((resolve) => socket.on('close', resolve))
}

test('of the requests in one packet none is made after their connection has ended', async () => {
  const asked: (string | undefined)[] = []
  const packet = ['/a', '/b', '/c', '/d'].map((url) => `GET ${url} HTTP/1.1\r\nHost: a\r\n\r\n`).join('')
  await sendUntilCut(packet, ({ url, socket }) => {
    asked.push(url)
    // From here on `upgrade` is true for whatever follows on this socket.
    if (asked.length === 2) socket.destroy()
  })
  expect(asked).toEqual(['/a', '/b'])
})

test('whoever reads a body hears that it has been cut off', async () => {
  const hear = vi.fn()
  const head = 'POST / HTTP/1.1\r\nHost: a\r\nTransfer-Encoding: chunked\r\n\r\n'
  // The thousandth piece makes only 1000 bytes in all, so `push` destroys the request with an
  // error.
  await sendUntilCut(head + '1\r\na\r\n'.repeat(3000), (request) => request.on('error', hear).resume())
  await vi.waitFor(() => expect(hear).toHaveBeenCalled())
})
