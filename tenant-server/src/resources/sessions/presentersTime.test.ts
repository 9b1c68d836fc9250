/*
 * Checks the limits of takePresentersTime by counting accepted messages per name, with one bus
 * throughout, so that calls for the same session and minute add up.
 */
import { expect, test } from 'vitest'
import type { Bus } from '../../bus/Bus.ts'
import { workingFor } from '../../work/workingFor.ts'
import { takePresentersTime } from './presentersTime.ts'

test('scripts can’t keep the presenters of a class from its answers, and a whole class with large drawings is heard', () => {
  const bus = {} as Bus
  const countTaken = (name: string, tries: number, { length = 250_000, session = 'a', now = 0 } = {}) => {
    const send = () => takePresentersTime({ bus, now, params: { session } }, length)
    return workingFor.run({ name, isStaff: false }, () => Array.from({ length: tries }, send).filter(Boolean).length)
  }
  const sumTaken = (people: number, ...rest: [number, Parameters<typeof countTaken>[2]?]) =>
    Array.from({ length: people }, (_, index) => countTaken(`${index}`, ...rest)).reduce((a, b) => a + b)

  expect(sumTaken(120, 3)).toBe(3 * 120)
  // Each has 750,000 from the line before, and a tenth of the 10 million left is 1 million.
  expect(sumTaken(120, 1000)).toBeLessThan(50)
  // One character costs 10,000, so about 900 messages reach a tenth of what is left.
  expect(countTaken('script', 50_000, { length: 1, session: 'b' })).toBeLessThan(2000)
  expect(sumTaken(10, 1000, { session: 'c' })).toBeLessThan(400)
  expect(countTaken('Maya', 3, { session: 'c' })).toBe(3)
  sumTaken(100, 1000, { session: 'd', length: 1 })
  // Ten messages at the lowest cost come to exactly 100,000, which everybody may take.
  expect(countTaken('Maya', 10, { session: 'd', length: 1000 })).toBe(10)
  // The next minute starts session a from zero.
  expect(sumTaken(120, 3, { now: 60_000 })).toBe(3 * 120)
})
