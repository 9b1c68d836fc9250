/*
 * Checks the limit of a hundred, the order in which lessons are dropped, and both ways of emptying
 * the map, with memory use set by hand.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { Store } from '../../store/Store.ts'
import { heapInUse } from '../../work/heapInUse.ts'
import { forgetKept, keepLatest } from './keepLatest.ts'

vi.mock('../../work/heapInUse.ts', { spy: true })

test('the latest stay in memory, only the very last while it runs short, and none once all of it is needed', () => {
  onTestFinished(() => void vi.restoreAllMocks())
  vi.mocked(heapInUse).mockReturnValue(0.1)
  const db = new Store()
  onTestFinished(() => db.close())
  const kept = new Map<number, string>()
  for (let key = 0; key < 105; key++) keepLatest(db, kept, key, 'a lesson')
  // Keys 0 to 4 are gone by now. Using 5 again moves it to the end, so 105 pushes out 6 instead.
  keepLatest(db, kept, 5, 'used again')
  keepLatest(db, kept, 105, 'a lesson')
  expect([kept.size, kept.has(5), kept.has(6)]).toEqual([100, true, false])

  vi.mocked(heapInUse).mockReturnValue(0.7)
  keepLatest(db, kept, 106, 'a lesson')
  expect([...kept.keys()]).toEqual([106])
  forgetKept(db)
  expect(kept.size).toBe(0)
})
