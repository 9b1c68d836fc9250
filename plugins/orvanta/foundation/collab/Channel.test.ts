/*
 * Drives a channel over a bus made of mocks, with the clock and the unpacking under the tests'
 * control. The function the channel registers at the bus is caught and called directly, as if a
 * message had arrived. What then reaches the handler, and when, shows how messages are confirmed,
 * unpacked, kept in order and dropped.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { LzmaWorkerClient } from '../compression/LzmaWorkerClient.ts'
import { Channel, type Connection } from './Channel.ts'
import type { BusHandler, EventBus } from './EventBus.ts'

beforeEach(() => {
  vi.useFakeTimers()
  // Unpacking gives each piece back as it is, so the pieces can be written as readable text. The
  // piece "broken" comes out empty, which stands for data that can't be unpacked.
  LzmaWorkerClient.useCustom({
    compress: (_text, _level, done) => done(''),
    decompress: (piece, done) => done(piece === 'broken' ? '' : piece),
  })
})
afterEach(() => void vi.useRealTimers())

function openChannel() {
  const receivers: BusHandler[] = []
  const bus = {
    send: vi.fn(),
    publish: vi.fn(),
    registerHandler: (_: string, receiver: BusHandler) => void receivers.push(receiver),
    unregisterHandler: vi.fn(),
  }
  // The channel keeps this very object and reads it again later, so a test that changes it changes
  // the channel's connection.
  const connection: Connection = { connection: bus as unknown as EventBus }
  const handler = vi.fn()
  const cancel = vi.fn()
  const channel = new Channel(connection, 'S1', 'u1', handler, cancel)
  return { bus, connection, handler, cancel, channel, receivers, receive: receivers[0]! }
}

test('a send is confirmed after half a second, unless the connection was lost', async () => {
  const { bus, connection, channel } = openChannel()
  const sent = channel.send({ type: 'a' })
  const published = channel.send({ type: 'b' }, true)
  // Both have left before the first wait, so the bus shows the calls at once.
  expect([bus.send.mock.calls, bus.publish.mock.calls]).toEqual([[['S1', { type: 'a' }]], [['S1', { type: 'b' }]]])
  // Matches the channel's delay for confirming. A shorter step would leave both promises open.
  await vi.advanceTimersByTimeAsync(500)
  await expect(Promise.all([sent, published])).resolves.toBeDefined()

  // The expectation is attached before the connection goes, so the later rejection finds somebody
  // listening.
  const lost = expect(channel.send({})).rejects.toBe('NotConnected')
  Object.assign(connection, { connection: undefined, lastSent: undefined })
  // With no bus the send fails at once, while the one already on its way fails only when its half
  // second is over.
  await expect(channel.send({})).rejects.toBe('Connection Lost')
  await vi.advanceTimersByTimeAsync(500)
  await lost
})

test('a message that asks for it is confirmed before its data are unpacked', async () => {
  const { handler, receive } = openChannel()
  const reply = vi.fn()
  receive({ type: 'showCard', msgId: 'm1', data: ['{"id":', '5}'] }, reply, 'frame')
  expect(reply).toHaveBeenCalledExactlyOnceWith({ msgId: 'm1', from: 'u1' })
  // Unpacking takes at least one turn of the promise queue, so only the confirmation can have
  // happened by now.
  expect(handler).not.toHaveBeenCalled()
  await vi.waitFor(() =>
    expect(handler).toHaveBeenCalledWith({ type: 'showCard', msgId: 'm1', data: { id: 5 } }, reply, 'frame'),
  )
})

// The mark "uncompressed" keeps a list from being taken for pieces. The pieces a and b make the
// text ab, which isn't JSON, so the list is handed on unchanged.
test.each([
  ['plain lists stay lists', { uncompressed: true, data: ['a'] }, { uncompressed: true, data: ['a'] }],
  ['pieces of something else than JSON stay as they came', { data: ['a', 'b'] }, { data: ['a', 'b'] }],
  ['what can’t be unpacked is dropped', { data: ['broken'] }, undefined],
])('%s', async (_, body, expected) => {
  const { handler, receive } = openChannel()
  receive(body, undefined, '')
  // Moves no time, but lets the waiting promises finish.
  await vi.advanceTimersByTimeAsync(0)
  expect(handler.mock.calls[0]?.[0]).toEqual(expected)
})

test('a plain message waits for the packed one before it', async () => {
  const { handler, receive } = openChannel()
  // The second body is dropped without blocking the third, so three messages lead to two calls.
  for (const body of [{ data: ['"a"'] }, { data: ['broken'] }, { data: 'b' }]) receive(body, undefined, '')
  await vi.waitFor(() => expect(handler).toHaveBeenCalledTimes(2))
  // Nothing is being unpacked any more, so c is handed on directly and the next line can expect it
  // without waiting.
  receive({ data: 'c' }, undefined, '')
  expect(handler.mock.calls.map(([{ data }]) => data)).toEqual(['a', 'b', 'c'])
})

test('handlers stand once in the list, and go with the channel only while there is a connection', () => {
  const { bus, cancel, channel, connection, handler, receive } = openChannel()
  channel.addMessageHandler(handler)
  // A body that is no object is handed on as it is. One call shows that adding the handler again
  // changed nothing.
  receive(1, undefined, '')
  expect(handler).toHaveBeenCalledOnce()
  const { connection: open } = connection
  connection.connection = undefined
  channel.unsubscribe()
  expect(channel.messageHandlers).toEqual([handler])
  // The channel is given up even without a connection, so it isn't restored with the next one,
  // though its handlers stay for now.
  expect(cancel).toHaveBeenCalledExactlyOnceWith('S1')
  connection.connection = open
  channel.unsubscribe()
  expect(channel.messageHandlers).toEqual([])
  // It must be the same function that was registered, or the bus couldn't tell which one to
  // remove.
  expect(bus.unregisterHandler).toHaveBeenCalledWith('S1', receive)
})
