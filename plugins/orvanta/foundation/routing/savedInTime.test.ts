/*
 * Runs savedInTime on fake time with a save that doesn't settle, while a 409 answer holds a
 * question open through LaterSaves. A minute without an answer uses up no patience.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { agreedReplacement, LaterSaves } from '../rest/laterSaves.ts'
import { savedInTime } from './savedInTime.ts'

test('a save that asks its user whose version to keep has time until the answer, and then as long as any other', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  let answer = (_isMine: boolean) => {}
  LaterSaves.askToReplace = () => new Promise((resolve) => (answer = resolve))
  const text = JSON.stringify({ messages: [MESSAGE_KEYS.savedMeanwhile], data: { lastUpdatedOn: 1 } })
  const replacing = agreedReplacement({ status: 409, text })
  const handleEnd = vi.fn()
  void savedInTime(new Promise(() => {})).then(handleEnd)
  await vi.advanceTimersByTimeAsync(60_000)
  answer(true)
  await replacing
  await vi.advanceTimersByTimeAsync(2000)
  expect(handleEnd).not.toHaveBeenCalled()
  // The last check before the answer set the patience back to 3000 ms, so it ends between 2000 and
  // 4000 ms after it.
  await vi.advanceTimersByTimeAsync(2000)
  expect(handleEnd).toHaveBeenCalledWith(false)
})
