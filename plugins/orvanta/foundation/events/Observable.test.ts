/*
 * Subscribes handlers to a hub and checks what its ways of calling them give back. `publish`,
 * `trigger` and `broadcast` collect the results of all handlers, while `pipe` hands one value from
 * handler to handler. A handler without a topic is kept under undefined, which is a topic like the
 * others.
 */
import { expect, test, vi } from 'vitest'
import { Observable } from './Observable.ts'

test('calls the handlers of a topic in order, each as often as it subscribed', () => {
  const hub = new Observable()
  const handler = vi.fn((data: number) => data)
  hub.subscribe('score', handler)
  hub.bind('score', handler)
  expect(hub.trigger('score', 3)).toEqual([3, 3])
  expect(handler).toHaveBeenLastCalledWith(3, 'score')
  // Only one of the two equal subscriptions goes, so the next publish has a single result.
  hub.unbind('score', handler)
  expect(hub.publish(4, 'score')).toEqual([4])
})

test('there is always a result to wait for', async () => {
  const results = new Observable().publish('data', 'nobody')
  expect(results).toEqual([expect.any(Promise)])
  await expect(results[0]).resolves.toBeUndefined()
})

test('a handler without a topic hears what names none, and every broadcast', () => {
  const hub = new Observable()
  const handler = vi.fn((data: string) => data)
  hub.subscribe(handler)
  hub.subscribe('named', () => 'other')
  hub.publish('a', 'named')
  expect(handler).not.toHaveBeenCalled()
  hub.publish('b')
  // The map follows the order of first subscription, with the handler without a topic under
  // undefined.
  expect(hub.broadcast('c')).toEqual(
    new Map<unknown, unknown>([
      [undefined, ['c']],
      ['named', ['other']],
    ]),
  )
  expect(handler.mock.calls).toEqual([
    ['b', undefined],
    ['c', undefined],
  ])
})

test('pipes a value through the handlers until one fails', async () => {
  const hub = new Observable()
  const addOne = async (value: number) => value + 1
  for (let count = 0; count < 3; count++) hub.subscribe('sum', addOne)
  // Three handlers add one each to 1, which gives 4 only if each awaits the one before.
  await expect(hub.pipe(1, 'sum')).resolves.toBe(4)
  const last = vi.fn()
  hub.subscribe('sum', () => Promise.reject(new Error('lost')))
  hub.subscribe('sum', last)
  await expect(hub.pipe(1, 'sum')).rejects.toThrow('lost')
  expect(last).not.toHaveBeenCalled()
})

test('a handler may leave while it is called', () => {
  const hub = new Observable()
  // Leaving shortens the list during the call. Without a copy, `next` would move to the place just
  // visited and be skipped.
  const once = () => hub.unsubscribe('topic', once)
  const next = vi.fn()
  hub.subscribe('topic', once)
  hub.subscribe('topic', next)
  hub.publish(1, 'topic')
  expect(next).toHaveBeenCalledOnce()
})
