/*
 * Checks the recording clock against a time that the test sets by hand.
 */
import { expect, test } from 'vitest'
import { RecordingClock } from './RecordingClock.ts'

test('pauses are not counted', () => {
  let now = 0
  const clock = new RecordingClock(() => now)
  clock.run()
  now = 2500
  clock.pause()
  now = 9000
  expect(clock.milliseconds).toBe(2500)
  clock.run()
  now = 9600
  // The 2500 from before the pause and 9600 - 9000 = 600 since.
  expect(clock.milliseconds).toBe(3100)
})
