/*
 * Runs followNews on a fake clock with joinNewsChannel replaced, so that a test plays the school:
 * it calls the listener that was handed to the join and compares the ids that come out.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { Channel } from './Channel.ts'
import { ChannelFactory } from './ChannelFactory.ts'
import { followNews } from './followNews.ts'

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('what changes again and again is told at once, and then no more than once a second, but its end isn’t missed', () => {
  vi.useFakeTimers()
  const join = vi.spyOn(ChannelFactory, 'joinNewsChannel').mockReturnValue(new Promise(() => {}))
  const told: unknown[] = []
  const stop = followNews('feed', (id) => told.push(id))
  const hear = (...ids: string[]) => {
    for (const id of ids) join.mock.lastCall?.[0]({ type: 'feed', id }, undefined, '')
  }
  hear('a', 'a', 'b', 'a')
  expect(told).toEqual(['a', 'b'])
  vi.advanceTimersByTime(1000)
  // The first pause of a heard it twice more, which makes one repeat at its end; b came once and
  // has none.
  expect(told).toEqual(['a', 'b', 'a'])
  vi.advanceTimersByTime(1000)
  hear('a', 'a')
  expect(told).toEqual(['a', 'b', 'a', 'a'])
  // The last a still waits in a running pause, whose timer must go, or a fifth entry would follow.
  stop()
  vi.advanceTimersByTime(1000)
  expect(told).toHaveLength(4)
})

test('a page that finds no connection when it is opened hears the news once there is one, and what it has missed', async () => {
  vi.useFakeTimers()
  const join = vi.spyOn(ChannelFactory, 'joinNewsChannel')
  join.mockRejectedValueOnce('NotConnected').mockResolvedValue({ unsubscribe: () => {} } as Channel)
  const told: unknown[] = []
  const stop = followNews('feed', (id) => told.push(id))
  await vi.advanceTimersByTimeAsync(10_000)
  join.mock.lastCall?.[0]({ type: 'feed', id: 'a' }, undefined, '')
  // The second try succeeds and tells once without an id, before the news of a.
  expect(told).toEqual([undefined, 'a'])
  stop()
})
