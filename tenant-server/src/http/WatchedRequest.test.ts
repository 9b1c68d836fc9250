import { connect } from 'node:net'
import { expect, test } from 'vitest'
import { startTestServer } from '../testServer.ts'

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
