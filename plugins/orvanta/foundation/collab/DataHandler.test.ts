/*
 * Checks that a handler destroyed before its join has finished gives its channel back and reports
 * nothing.
 */
import { expect, test, vi } from 'vitest'
import type { Channel } from './Channel.ts'
import { DataHandler } from './DataHandler.ts'

test('a page that leaves while it is still joining hears nothing more', async () => {
  const channel = { unsubscribe: vi.fn() }
  const onChannelDidConnect = vi.fn()
  class LessonHandler extends DataHandler {
    override joinChannels = async () => channel as unknown as Channel
  }
  const [left, staying] = [new LessonHandler({ onChannelDidConnect }), new LessonHandler({ onChannelDidConnect })]
  // Runs before the queued join, so `channels` is still undefined and nothing is unsubscribed
  // here. The join does it later, when it finds the handler destroyed.
  left.destroy()
  await vi.waitFor(() => expect(channel.unsubscribe).toHaveBeenCalledOnce())
  expect(onChannelDidConnect).toHaveBeenCalledExactlyOnceWith(staying, channel)
  expect([left.channels, staying.channels]).toEqual([undefined, [channel]])
})
