import { expect, onTestFinished, test, vi } from 'vitest'
import { heapInUse } from '../../work/heapInUse.ts'
import { keepLatest } from './keepLatest.ts'

vi.mock('../../work/heapInUse.ts', { spy: true })

test('the latest stay in memory, and only the very last while it runs short', () => {
  onTestFinished(() => void vi.restoreAllMocks())
  vi.mocked(heapInUse).mockReturnValue(0.1)
  const kept = new Map<number, string>()
  for (let key = 0; key < 45; key++) keepLatest(kept, key, 'a lesson')
  keepLatest(kept, 5, 'used again')
  keepLatest(kept, 45, 'a lesson')
  expect([kept.size, kept.has(5), kept.has(6)]).toEqual([40, true, false])

  vi.mocked(heapInUse).mockReturnValue(0.7)
  keepLatest(kept, 46, 'a lesson')
  expect([...kept.keys()]).toEqual([46])
})
