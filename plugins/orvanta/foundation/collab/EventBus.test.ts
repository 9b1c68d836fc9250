/*
 * Drives `EventBus` over a fake socket and under fake time. `openBus` creates a bus, waits until
 * it has loaded its transport, opens the socket, and hands out helpers to read what was sent and
 * to feed in frames. The tests then follow registration, delivery, replies, signs of life and
 * closing through the frames and callbacks.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type BusOptions, EventBus } from './EventBus.ts'

/**
 * `vi.mock` is moved above the imports, so the class that its factory hands out has to be hoisted
 * as well.
 */
const TestSocket = vi.hoisted(() => {
  class TestSocket {
    /**
     * The bus makes its socket itself and keeps it private; this is how a test gets hold of it.
     */
    static last: TestSocket
    transport = 'websocket'
    sent: string[] = []
    onopen = () => {}
    onmessage = (_: { data: string }) => {}
    onclose = (_: object) => {}
    readonly options: object
    beat = () => {}

    constructor(_url: string, _reserved: undefined, options: object) {
      this.options = options
      TestSocket.last = this
    }

    send(text: string) {
      this.sent.push(text)
    }

    /**
     * Reports the closing within the call, so a bus is already CLOSED when its own `close`
     * returns.
     */
    close() {
      this.onclose({ code: 1000 })
    }

    addEventListener(type: string, listener: () => void) {
      if (type === 'heartbeat') this.beat = listener
    }
  }
  return TestSocket
})
vi.mock('sockjs-client', () => ({ default: TestSocket }))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

async function openBus(options?: BusOptions) {
  const bus = new EventBus('http://localhost/eventbus', {}, options)
  // The socket exists only after the bus's dynamic import; before that, `last` would be missing or
  // belong to an earlier test.
  await vi.dynamicImportSettled()
  const socket = TestSocket.last
  socket.onopen()
  // Takes out what it returns, so each call gives only the frames sent since the one before. The
  // first call also gets the opening ping.
  const frames = () => socket.sent.splice(0).map((text) => JSON.parse(text))
  const receive = (frame: object | string) =>
    socket.onmessage({ data: typeof frame === 'string' ? frame : JSON.stringify(frame) })
  return { bus, socket, frames, receive }
}

test('says at once and every three seconds that the page is there', async () => {
  const transport = { transports: ['websocket'] }
  const bus = new EventBus('http://localhost/eventbus', transport)
  await vi.dynamicImportSettled()
  const socket = TestSocket.last
  expect(bus.readyState()).toBe(EventBus.CONNECTING)
  expect(socket.options).toEqual({ transports: ['websocket'], rtt: 1000, timeout: 5000 })
  // The expectation runs inside the callback, which proves that the first ping leaves before
  // `onopen` is called.
  bus.onopen = vi.fn(() => expect(socket.sent).toEqual(['{"type":"ping"}']))
  socket.onopen()
  expect(bus.onopen).toHaveBeenCalledWith('websocket')
  // With the default interval of 3000, 6000 ms bring two pings; with the opening one that makes
  // three.
  vi.advanceTimersByTime(6000)
  expect(socket.sent).toHaveLength(3)

  bus.onclose = vi.fn()
  bus.close()
  vi.advanceTimersByTime(6000)
  expect(socket.sent).toHaveLength(3)
  expect(bus.readyState()).toBe(EventBus.CLOSED)
  expect(bus.onclose).toHaveBeenCalledWith({ code: 1000 })
  expect(() => bus.send('a', {})).toThrow('INVALID_STATE_ERR')
})

test('registers an address once for all its handlers', async () => {
  const { bus, frames } = await openBus()
  const [first, second] = [vi.fn(), vi.fn()]
  frames()
  bus.registerHandler('S1', first)
  bus.registerHandler('S1', second)
  // A function that was never registered is passed over and sends nothing.
  bus.unregisterHandler('S1', vi.fn())
  bus.unregisterHandler('S1', first)
  expect(frames()).toEqual([{ type: 'register', address: 'S1' }])
  bus.unregisterHandler('S1', second)
  // The address is already gone, so a second 'unregister' must not follow.
  bus.unregisterHandler('S1', second)
  expect(frames()).toEqual([{ type: 'unregister', address: 'S1' }])
})

// A body that is a string is parsed as JSON once more. Only 'rejected' is handed on as it is,
// since parsing it would fail and lose the frame.
test.each([
  ['an object', { type: 'pause' }, { type: 'pause' }],
  ['a number', 7, 7],
  ['a JSON text', '{"a":[1]}', { a: [1] }],
  ['a refusal', 'rejected', 'rejected'],
])('hands on %s', async (_, body, expected) => {
  const { bus, receive } = await openBus()
  const handler = vi.fn()
  bus.registerHandler('S1', handler)
  // In turn: a frame that can't be parsed, one that parses to null, one whose body is no JSON, and
  // one for an address without a handler.
  for (const broken of ['no JSON', 'null', { address: 'S1', body: 'plain' }, { address: 'S2', body }]) receive(broken)
  expect(handler).not.toHaveBeenCalled()
  receive({ address: 'S1', body })
  expect(handler).toHaveBeenCalledExactlyOnceWith(expected, undefined, JSON.stringify({ address: 'S1', body }))
})

test('a handler that leaves while it is called keeps no other from being called', async () => {
  const { bus, receive } = await openBus()
  const second = vi.fn()
  // Leaving shortens the list of handlers during delivery. The bus goes through a copy; otherwise
  // `second` would move into the place just visited and miss the first message.
  const first = vi.fn(() => bus.unregisterHandler('S1', first))
  bus.registerHandler('S1', first)
  bus.registerHandler('S1', second)
  receive({ address: 'S1', body: 1 })
  receive({ address: 'S1', body: 2 })
  expect([first.mock.calls.length, second.mock.calls.length]).toEqual([1, 2])
})

test('nobody waits for the word of a server whose connection has closed', async () => {
  const { bus } = await openBus()
  const confirmed = bus.confirm()
  bus.close()
  await expect(confirmed).rejects.toBe('NotConnected')
})

test('a connection that has gone silent is given up, and one that shows life stays', async () => {
  const { bus, socket, receive } = await openBus({ longestSilence: 15_000 })
  bus.onclose = vi.fn()
  // Silence grows by 3000 with each ping and counts as too long only above 15000. The heartbeat
  // comes at 14 s and the frame at 28 s, and each sets it back to 0.
  for (const show of [socket.beat, () => receive({ address: 'S1', body: 1 })]) {
    vi.advanceTimersByTime(14_000)
    show()
  }
  // The pings from 30 s to 42 s add up to exactly 15000, which is still allowed. The next one, at
  // 45 s, makes it 18000 and closes the bus.
  vi.advanceTimersByTime(14_000)
  expect(bus.onclose).not.toHaveBeenCalled()
  vi.advanceTimersByTime(6000)
  expect(bus.onclose).toHaveBeenCalledOnce()
})

test('questions and answers find each other, once', async () => {
  const { bus, frames, receive } = await openBus()
  const answered = vi.fn()
  frames()
  bus.send('S1', { question: 1 }, answered, { collaborationToken: 'a:b' })
  // The reply address is random, so it is split off and only its form is checked, that of a
  // version 4 UUID.
  const [{ replyAddress, ...frame }] = frames()
  expect(frame).toEqual({
    type: 'send',
    address: 'S1',
    body: { question: 1 },
    headers: { collaborationToken: 'a:b' },
  })
  expect(replyAddress).toMatch(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/)
  receive({ address: replyAddress, body: { answer: 1 }, replyAddress: 'R2' })
  // The reply handler was removed when the first answer came, so this one finds nobody.
  receive({ address: replyAddress, body: { answer: 2 } })
  expect(answered).toHaveBeenCalledOnce()
  const [body, reply] = answered.mock.calls[0]!
  expect(body).toEqual({ answer: 1 })
  reply({ thanks: true })
  // The answer goes to the reply address of the answer itself. No handler was given with it, so
  // its frame asks for no further reply, and the undefined headers vanish in the JSON.
  expect(frames()).toEqual([{ type: 'send', address: 'R2', body: { thanks: true } }])
})

test.each<[string, (bus: EventBus) => void]>([
  ['Parameter address must be specified', (bus) => bus.send('', {})],
  ['Parameter address must be of type string', (bus) => bus.publish(5 as never, {})],
  ['Parameter handler must be specified', (bus) => bus.registerHandler('a', undefined as never)],
  ['Parameter handler must be of type function', (bus) => bus.unregisterHandler('a', 'b' as never)],
  ['Parameter replyHandler must be of type function', (bus) => bus.send('a', {}, 'b' as never)],
  ['INVALID_STATE_ERR', (bus) => bus.registerHandler('a', () => {})],
  ['INVALID_STATE_ERR', (bus) => bus.close()],
])('fails before it is open: %s', (message, use) => {
  // The bus is still CONNECTING here. Arguments are checked before the state, so wrong ones give
  // their own message, and only valid calls get as far as INVALID_STATE_ERR.
  expect(() => use(new EventBus('http://localhost/eventbus'))).toThrow(new Error(message))
})
