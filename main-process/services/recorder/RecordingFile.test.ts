/*
 * Writes a recording to a real file and reads it back before it is closed, as it would be found
 * after a crash.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { RecordingFile } from './RecordingFile.ts'

/** An "Info" of four bytes, and what follows it. */
const beginning = Buffer.concat([Buffer.from([0x15, 0x49, 0xa9, 0x66, 0x84, 1, 2, 3, 4]), Buffer.alloc(300, 'a')])

test('a recording that nobody can end any more tells its length all the same', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'recording-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  // The clock reads performance.now(), so the test decides how much time passes.
  vi.useFakeTimers({ toFake: ['Date', 'performance'] })
  const file = new RecordingFile(join(folder, 'lesson.webm'))
  file.clock.run()
  vi.advanceTimersByTime(5000)
  // With 309 bytes the beginning is complete, and this slice is written at once.
  await file.append(beginning)
  vi.advanceTimersByTime(5000)
  await file.append(Buffer.from('the next slice'))

  const written = readFileSync(file.path)
  // The number starts right after the three bytes searched for. It is 5000 + 5000, the clock's
  // time at the second slice.
  expect(written.readDoubleBE(written.indexOf(Buffer.from([0x44, 0x89, 0x88])) + 3)).toBe(10_000)
  // The length is overwritten in its reserved place, so the 14 bytes of the last slice still end
  // the file.
  expect(written.subarray(-14).toString()).toBe('the next slice')
  await file.close()
})
