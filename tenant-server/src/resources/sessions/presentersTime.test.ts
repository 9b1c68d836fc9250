import { expect, test } from 'vitest'
import type { Bus } from '../../bus/Bus.ts'
import { takePresentersTime } from './presentersTime.ts'

test('a script can’t keep the presenters of a class from its answers, and a whole class with large drawings is heard', () => {
  const bus = {} as Bus
  const countTaken = (length: number, session: string, now: number) => {
    const send = () => takePresentersTime({ bus, now, params: { session } }, length)
    return Array.from({ length: 50_000 }, send).filter(Boolean).length
  }
  const large = countTaken(250_000, 'a', 0)
  expect(large).toBeGreaterThan(3 * 120)
  expect(large).toBeLessThan(500)
  expect(countTaken(1, 'a', 59_000)).toBe(0)
  expect(countTaken(1, 'b', 59_000)).toBeLessThan(20_000)
  expect(countTaken(250_000, 'a', 60_000)).toBe(large)
})
