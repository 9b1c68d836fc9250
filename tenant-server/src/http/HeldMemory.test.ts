/*
 * Checks how held memory is given up, first through a running server and then on the account
 * alone. The server cases open many raw connections that stall while sending or reading, then look
 * at which ones were ended. The other two hand plain holder objects to the account, report growth
 * so that a look is scheduled, and yield with setImmediate so that it has run before they compare
 * who went.
 */
import { connect } from 'node:net'
import { setImmediate } from 'node:timers/promises'
import { expect, onTestFinished, test, vi } from 'vitest'
import { BROWSER_COOKIE } from '../auth/browsers.ts'
import { startTestServer } from '../testServer.ts'
import { heapInUse } from '../work/heapInUse.ts'
import { FileAnswer } from './FileAnswer.ts'
import { HeldMemory } from './HeldMemory.ts'
import { resource } from './resource.ts'
import type { Sender } from './Sender.ts'

// With spy the real function still runs, until a test sets a return value for single calls.
vi.mock('../work/heapInUse.ts', { spy: true })

const MB = 1024 ** 2
const LONG = 'a'.repeat(8 * MB)

const rows = resource({
  'POST /test/text': { access: 'public', limit: 4 * MB, answer: ({ text }) => text.length },
  'POST /test/upload': { access: 'public', upload: {}, answer: () => true },
  'GET /test/text': { access: 'public', answer: () => LONG },
  'GET /test/file': { access: 'public', answer: () => new FileAnswer('text/plain', Buffer.from(LONG)) },
})

/**
 * Repeated 31 times it makes just under 1 MB of the 3 MB announced, and no closing boundary
 * follows, so the form stays unfinished.
 */
const field = `--b\r\nContent-Disposition: form-data; name="a"\r\n\r\n${'a'.repeat(32_000)}\r\n`

test.each([
  ['texts that never end', `POST /fundara/test/text`, `Content-Length: ${3 * MB}\r\n\r\n${'a'.repeat(2 * MB)}`],
  [
    'forms that never end',
    'POST /fundara/test/upload',
    `Content-Type: multipart/form-data; boundary=b\r\nContent-Length: ${3 * MB}\r\n\r\n${field.repeat(31)}`,
  ],
  ['answers that nobody reads', 'GET /fundara/test/text', '\r\n'],
  ['files that nobody reads', 'GET /fundara/test/file', '\r\n'],
])('%s end for new requests once they fill the memory, the oldest first', async (_, request, rest) => {
  const { url, visitor } = await startTestServer({ memoryRoom: 20 * MB, moreResources: [rows] })
  const sockets = Array.from({ length: 30 }, () =>
    connect(Number(new URL(url).port), '127.0.0.1').on('error', () => {}),
  )
  onTestFinished(() => sockets.forEach((socket) => void socket.destroy()))
  for (const [index, socket] of sockets.entries()) {
    // Paused, the socket takes no answer in, so what the server sends piles up there.
    socket.pause().write(`${request} HTTP/1.1\r\nHost: school\r\nCookie: ${BROWSER_COOKIE}=${index}\r\n${rest}`)
    await setImmediate()
  }
  const isOpen = (socket = sockets[0]!) => {
    // Who doesn't read hears only by writing that a connection has ended.
    socket.write('\r\n')
    return !socket.destroyed
  }
  await expect.poll(() => isOpen(), { timeout: 30_000 }).toBe(false)
  expect(isOpen(sockets.at(-1))).toBe(true)
  // On a busy machine, some of the others may have come later. A page sends it again.
  const send = () => visitor()('POST /test/text', 'a'.repeat(3 * MB)).catch(() => undefined)
  // A failed try gives undefined, which doesn't match, so the poll sends again until the room
  // suffices.
  await expect.poll(send, { timeout: 30_000 }).toMatchObject({ status: 200, data: 3 * MB })
})

test('guests go before students and staff, but nobody keeps the room for ever', async () => {
  let now = 0
  vi.spyOn(performance, 'now').mockImplementation(() => now)
  const memory = new HeldMemory(30_000)
  onTestFinished(() => memory.close())
  const gone: string[] = []
  const hold = async (kind: Sender['kind'], name: string = kind) => {
    // push returns the new length, so letGo notes the name and always reports true.
    const holder = { kind, held: 10_000, letGo: () => gone.push(name) > 0 }
    memory.add(holder)
    memory.grow(holder.held)
    await setImmediate()
    now += 1000
  }
  for (const kind of ['staff', 'student', 'guest', 'stranger'] as const) await hold(kind)
  // At the fourth look 40,000 bytes exceed the room. The guest's age is 1000, the stranger's 0,
  // the student's 2000 - 60,000, so one guest is enough.
  expect(gone).toEqual(['guest'])
  now += 120_000
  await hold('guest', 'later guest')
  expect(gone).toEqual(['guest', 'stranger'])
  await hold('guest', 'latest guest')
  // By now the student's age is 124,000 - 60,000 = 64,000, ahead of the later guest's 1000.
  expect(gone).toEqual(['guest', 'stranger', 'student'])
})

test('while all memory runs short the oldest go one by one, however little is counted of them', async () => {
  const memory = new HeldMemory(10 * MB)
  onTestFinished(() => memory.close())
  const gone: number[] = []
  for (const index of [0, 1, 2]) memory.add({ kind: 'guest', held: 5000, letGo: () => gone.push(index) > 0 })
  const look = async () => {
    // Far above a sixteenth of the room, so each call schedules a look; the holders' own 15,000
    // bytes never fill it.
    memory.grow(10 * MB)
    await setImmediate()
  }
  await look()
  expect(gone).toEqual([])
  vi.mocked(heapInUse).mockReturnValueOnce(0.9).mockReturnValueOnce(0.9)
  await look()
  await look()
  await look()
  // Each reading of 0.9 costs one holder, and the third look reads the real heap again.
  expect(gone).toEqual([0, 1])
})
