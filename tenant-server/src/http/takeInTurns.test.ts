/*
 * Checks that long bodies share the program's loop. Two tests look once per turn of the loop at
 * how much has come in, keep the largest step and hold it against a limit; the third looks at the
 * order in which waiting callers are let go on.
 */
import { once } from 'node:events'
import { createServer, type IncomingMessage } from 'node:http'
import { type AddressInfo, connect } from 'node:net'
import { Readable } from 'node:stream'
import { setImmediate } from 'node:timers/promises'
import { expect, onTestFinished, test } from 'vitest'
import { awaitTurn, inTurns, takeRestInTurns } from './takeInTurns.ts'

const MB = 1024 * 1024

test('what is still to come after a refusal comes in a few pieces at a time, and the connection takes the next request', async () => {
  const requests: IncomingMessage[] = []
  const server = createServer((request, response) => {
    requests.push(request)
    takeRestInTurns(request, response)
    response.end(request.url)
  })
  onTestFinished(() => void server.close().closeAllConnections())
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const answers = Array.from({ length: 50 }, async () => {
    const socket = connect((server.address() as AddressInfo).port, '127.0.0.1')
    socket.write(`POST /long HTTP/1.1\r\nHost: a\r\nContent-Length: ${4 * MB}\r\n\r\n`)
    socket.write(Buffer.alloc(4 * MB))
    // Follows the body on the same socket, so it is answered only once the whole body has been
    // taken in. Its "Connection: close" ends the socket, without which `toArray` would wait on.
    socket.write('GET /next HTTP/1.1\r\nHost: a\r\nConnection: close\r\n\r\n')
    return (await socket.setEncoding('utf8').toArray()).join('')
  })
  let isDone = false
  const all = Promise.all(answers).finally(() => (isDone = true))
  // Both requests of a connection share one socket; counting only /long keeps its bytes from being
  // added twice.
  const countBytes = () => requests.reduce((sum, { socket, url }) => sum + (url === '/long' ? socket.bytesRead : 0), 0)
  let [before, most] = [0, 0]
  while (!isDone) {
    await setImmediate()
    const bytes = countBytes()
    most = Math.max(most, bytes - before)
    before = bytes
  }
  for (const answer of await all) expect(answer).toMatch(/\/long.*\/next/s)
  // 32 pieces of 64 KB make 2 MB a turn, out of 200 MB in all.
  expect(most).toBeLessThan(4 * MB)
}, 30_000)

// A crumb of 33 bytes counts as 1024, so 64 of them fill the 64 KB of one turn, as a single packet
// does.
test.each([
  ['packets', 64 * 1024, 1],
  ['crumbs', 33, 64],
])('long files of many learners pass a few at a time, and whole, also in %s', async (_, length, together) => {
  const piece = Buffer.alloc(length, 'a')
  let came = 0
  const files = Array.from({ length: 200 }, async () => {
    let size = 0
    for await (const part of Readable.from(Array(5 * together).fill(piece)).pipe(inTurns())) {
      came += part.length / length
      size += part.length
    }
    return size
  })
  let [before, most] = [0, 0]
  while (came < 1000 * together) {
    await setImmediate()
    most = Math.max(most, came - before)
    before = came
  }
  expect(most).toBeLessThan(300 * together)
  expect(new Set(await Promise.all(files))).toEqual(new Set([5 * together * length]))
})

test('somebody with one long body waits for no other’s hundreds', async () => {
  const senders = [...Array<string>(300).fill('script'), 'Maya']
  const order: string[] = []
  await Promise.all(senders.map((one) => new Promise<void>((go) => awaitTurn(go, one)).then(() => order.push(one))))
  // After the first script's turn, the other 299 move behind Maya, so she comes second.
  expect(order.indexOf('Maya')).toBe(1)
})
