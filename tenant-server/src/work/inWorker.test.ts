import { performance } from 'node:perf_hooks'
import { expect, test } from 'vitest'
import { inWorker } from './inWorker.ts'

test('long work leaves this thread free, and a task that fails takes no other with it', async () => {
  await expect(inWorker('unpackRecord', ['AAAA'])).rejects.toThrow('header')
  await expect(inWorker('moveJournal', '/nowhere/school.sqlite')).rejects.toThrow('directory does not exist')
  const before = performance.eventLoopUtilization()
  const texts = Array.from({ length: 10 }, () => '<p onclick="a()">a</p>'.repeat(5000))
  const clean = await inWorker('cleanRichTexts', texts)
  expect(performance.eventLoopUtilization(before).utilization).toBeLessThan(0.5)
  expect(clean.join('')).toBe('<p>a</p>'.repeat(50_000))
}, 90_000)
