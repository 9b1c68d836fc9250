// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import { lateAnswers } from './lateAnswers.ts'
import type { PollRecord } from './PollRecord.ts'
import { PollRecords } from './PollRecords.ts'

// The poll needs an activityType, since follow takes an activity without one for no poll at all.
test('answers that come after the class has ended with its poll are read, as long as the view is open', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const stored: PollRecord = { id: 'poll', activityType: { id: QUESTION_TYPES.MULTIPLE_CHOICE.id }, responses: [] }
  // Each load hands out the same object, so a change to its responses is what the next reading
  // finds.
  const load = vi.fn(async () => [stored])
  const records = new PollRecords(load)
  const leave = records.keepUp()
  records.follow(stored)
  await records.require(['poll'])
  // The poll was asked for before, so its end marks it as awaited, fetches it at once and plans
  // readings after 2, 5, 15 and 65 seconds.
  records.follow(null)
  // After one second only the immediate fetch has run, and that one doesn't end the wait.
  await vi.advanceTimersByTimeAsync(1000)
  expect(records.pollDataById.get('poll')?.isAwaited).toBe(true)
  stored.responses = [{ id: 'heron', answer: 'A heron' }]
  // This brings the clock to 5 seconds. The reading at 2 seconds has found the answer and ended
  // the wait.
  await vi.advanceTimersByTimeAsync(4000)
  expect(records.pollDataById.get('poll')).toMatchObject({
    status: 'STOPPED',
    isAwaited: false,
    responses: [{ answer: 'A heron' }],
  })
  // Leaving drops the readings still due at 15 and 65 seconds, and the retry timer.
  leave()
  load.mockClear()
  await vi.advanceTimersByTimeAsync(100_000)
  expect(load).not.toHaveBeenCalled()
})

test('a page that is opened just after a poll’s end reads the answers that come later, too', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  // One second since the end is well within the 65 seconds in which a fetched poll gets its later
  // readings.
  const stored: PollRecord = { id: 'poll', status: 'STOPPED', stopTime: schoolNow() - 1000, responses: [] }
  const load = vi.fn(async () => [stored])
  const records = new PollRecords(load)
  onTestFinished(records.keepUp())
  await records.require(['poll'])
  stored.responses = [{ id: 'heron', answer: 'A heron' }]
  await vi.advanceTimersByTimeAsync(5000)
  expect(records.pollDataById.get('poll')).toMatchObject({ responses: [{ answer: 'A heron' }] })
  await vi.advanceTimersByTimeAsync(1_000_000)
  // One fetch by require and four later readings make 5. A reading that finds the poll freshly
  // ended plans no further round.
  expect(load).toHaveBeenCalledTimes(5)
})

test('a drawing that was read by itself stays when its poll is read again without it', async () => {
  const stored: PollRecord = { id: 'poll', responses: [{ id: 'pond' }, { id: 'frog' }] }
  const records = new PollRecords(async () => [stored])
  onTestFinished(records.keepUp())
  await records.require(['poll'])
  // The answer's time of 1 sorts it behind the pond, whose missing times count as 0.
  lateAnswers.publish({ id: 'frog', activityId: 'poll', responseTime: 1, jsonAnswer: { name: 'Frog' } })
  await records.refresh('poll')
  expect(records.pollDataById.get('poll')?.responses).toMatchObject([{ id: 'pond' }, { jsonAnswer: { name: 'Frog' } }])
})

test('a poll that couldn’t be fetched counts as failed until the school answers again', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  vi.spyOn(console, 'warn').mockReturnValue()
  const load = vi.fn(async (): Promise<PollRecord[]> => [{ id: 'poll' }])
  // The first two loads fail, and the third one gets the poll.
  load.mockRejectedValueOnce('NotConnected').mockRejectedValueOnce('NotConnected')
  const records = new PollRecords(load)
  onTestFinished(records.keepUp())
  await records.require(['poll'])
  const read = () => [[...records.failedIds], [...records.pollDataById.keys()]]
  // The first retry comes at 5 seconds and fails as well, so the next pause is 10 seconds.
  await vi.advanceTimersByTimeAsync(5000)
  expect(read()).toEqual([['poll'], []])
  // Another failure makes it ask less often.
  await vi.advanceTimersByTimeAsync(5000)
  expect(load).toHaveBeenCalledTimes(2)
  await vi.advanceTimersByTimeAsync(5000)
  // At 15 seconds the third load succeeds, which moves the poll from the failed ones to the held
  // ones.
  expect(read()).toEqual([[], ['poll']])
  await vi.advanceTimersByTimeAsync(60_000)
  expect(load).toHaveBeenCalledTimes(3)
})
