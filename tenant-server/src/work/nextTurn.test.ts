/*
 * Checks that long work doesn't keep out many new connections. The test plays the long work itself
 * and counts its pieces until each of 200 sockets has had its first data.
 */
import { once } from 'node:events'
import { connect } from 'node:net'
import { expect, onTestFinished, test } from 'vitest'
import { start } from '../server.ts'
import { letOthersPass } from './letOthersPass.ts'

test('a class whose phones all come at once is let in after a few pieces of long work', async () => {
  const server = await start()
  onTestFinished(() => server.close())
  const port = Number(new URL(server.url).port)
  let waiting = 200
  for (let phone = 0; phone < 200; phone++) {
    const socket = connect(port, '127.0.0.1')
    socket.write('OPTIONS /fundara/login/user HTTP/1.1\r\nHost: localhost\r\nConnection: close\r\n\r\n')
    void once(socket, 'data').then(() => (waiting -= 1))
  }
  let pieces = 0
  while (waiting > 0) {
    await letOthersPass()
    pieces += 1
  }
  // One connection for each piece would take about 200 pieces; up to 16 at once need some 13.
  expect(pieces).toBeLessThan(50)
})
