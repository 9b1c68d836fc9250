/*
 * Runs the relay connection against a fake WebSocket and a fake event bus on a fake clock, so that
 * minutes of retries pass at once. Both fakes note each opening in shared lists, which the tests
 * read to see what was tried and in which order; the lists are emptied before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { RelayConnection } from './RelayConnection.ts'

const buses: string[] = []
vi.mock('../collab/EventBus.ts', () => ({
  EventBus: class {
    onclose = () => {}
    constructor(url: string) {
      buses.push(url)
      // The connection sets its own `onclose` only after the constructor returns. Called at once,
      // the empty default would run and the line would never end.
      setTimeout(() => this.onclose())
    }
  },
}))

/** The sockets that were opened: whether the relay takes them is up to the test. */
let sockets: FakeSocket[]
let isRelayThere: boolean

class FakeSocket {
  onopen = () => {}
  onclose = () => {}
  readonly sent: string[] = []
  readonly protocol: string | undefined
  constructor(_url: string, protocol?: string) {
    this.protocol = protocol
    sockets.push(this)
    // The flag is read when the timer fires, so a test can switch the relay on or off between
    // attempts.
    setTimeout(() => (isRelayThere ? this.onopen() : this.onclose()))
  }
  send(text: string) {
    this.sent.push(text)
  }
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('WebSocket', FakeSocket)
  sockets = []
  buses.length = 0
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)
const noEvents = { onUp() {}, onDown() {}, onMessage() {} }

test('a computer without a board is asked once in each way', async () => {
  isRelayThere = false
  const connection = new RelayConnection(noEvents)
  void connection.connect()
  await pass(60_000)
  expect(sockets.map(({ protocol }) => protocol)).toEqual([undefined, 'relay-protocol'])
  expect(buses).toHaveLength(1)
  expect(connection.isUp()).toBe(false)
})

test('a lost relay is asked every second until it answers', async () => {
  isRelayThere = true
  const connection = new RelayConnection(noEvents)
  void connection.connect()
  void connection.connect()
  await pass(10)
  connection.send('board,touchAndPenCount')
  expect(sockets.map(({ sent }) => sent)).toEqual([['{"address":"brannsystem.api","body":"board,touchAndPenCount"}']])

  isRelayThere = false
  sockets[0]!.onclose()
  await pass(990)
  expect([sockets.length, connection.isUp()]).toEqual([1, false])
  // Attempts fall about 1000, 2000 and 3000 ms after the loss; 990 + 2100 = 3090 ms covers those
  // three, and the fourth finds the relay back.
  await pass(2100)
  expect(sockets.slice(1).map(({ protocol }) => protocol)).toEqual(Array(3).fill('relay-protocol'))
  isRelayThere = true
  await pass(1100)
  expect([sockets.length, connection.isUp(), buses.length]).toEqual([5, true, 0])
})
