/*
 * Checks how the log holds back floods and words failed sign-ins. The flood runs on a faked clock
 * and is read from the `write` callback; the sign-in cases read `lines`, which carry no time and
 * so need no fixed clock.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { Log } from './Log.ts'

test('a flood is counted, not written, and hides no fault', () => {
  // Comes before `Date.now` is handed to the log, which keeps that very function.
  vi.useFakeTimers({ now: Date.UTC(2026, 8, 1, 8) })
  onTestFinished(() => void vi.useRealTimers())
  const written: string[] = []
  const log = new Log((text) => written.push(text), Date.now)
  for (let count = 0; count < 100_000; count++) {
    log.add({ kind: 'refused', text: 'a frame' })
    log.add({ kind: 'unknown-path', text: `GET /${count}` })
  }
  // Lines are limited per kind, so the used-up 100 of `unknown-path` don't swallow this one.
  log.add({ kind: 'fault', text: 'the disk is full' })
  vi.advanceTimersByTime(60_000)
  log.add({ kind: 'refused', text: 'a frame' })
  // The filter drops the paths 0 to 99, written singly; the other 99,900 were only counted, until
  // the timer flushed them at 08:01.
  expect(written.filter((line) => !/GET \/\d\d?$/.test(line))).toEqual([
    '2026-09-01T08:00:00.000Z refused: a frame',
    '2026-09-01T08:00:00.000Z fault: the disk is full',
    '2026-09-01T08:01:00.000Z refused, 99999 more: a frame',
    '2026-09-01T08:01:00.000Z unknown-path, 99900 more: others like these',
    '2026-09-01T08:01:00.000Z refused: a frame',
  ])
})

test.each([
  [
    'neither address of a provider answers',
    new AggregateError([new Error('connect ECONNREFUSED ::1:443'), new Error('connect ECONNREFUSED 127.0.0.1:443')]),
    'connect ECONNREFUSED ::1:443, connect ECONNREFUSED 127.0.0.1:443',
  ],
  [
    'a stranger’s answer would clear the screen and write lines of its own',
    new Error('No\n2026-09-01T08:00:00.000Z fault: x\u001B[2J\u0085\u202Ey'),
    'No 2026-09-01T08:00:00.000Z fault: x [2J y',
  ],
])('a failed sign-in is told on one line: %s', (_, cause, words) => {
  const log = new Log(() => {}, Date.now)
  log.addSignInFailure('Google', cause)
  log.flush()
  expect(log.lines).toEqual([{ kind: 'refused', text: `sign-in at Google: ${words}` }])
})
