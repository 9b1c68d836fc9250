/*
 * Checks which of main's messages the mirror takes while a write of the page is unanswered.
 */
import { expect, test } from 'vitest'
import { Mirror } from './Mirror.ts'

test("a page's own write stands until main has seen it, then main's word counts", () => {
  const mirror = new Mirror({ place: 'old' })
  const first = mirror.write('place', 'first')
  const second = mirror.write('place', 'second')
  // The writes got the numbers 1 and 2, and the mirror waits for 2. This update without a number
  // and the next one confirming 1 are both dropped.
  mirror.receive({ key: 'place', value: 'from another page' })
  mirror.receive({ key: 'place', value: 'first', confirms: first })
  expect(mirror.get('place')).toBe('second')
  mirror.receive({ key: 'place', value: 'refused', confirms: second })
  expect(mirror.get('place')).toBe('refused')
  mirror.receive({ key: 'place', value: 'from another page' })
  expect(mirror.get('place')).toBe('from another page')
})

test('a refresh brings all values but keeps the unanswered write', () => {
  const mirror = new Mirror({ gone: 1, own: 1 })
  mirror.write('own', 2)
  mirror.refresh({ own: 1, added: 1 })
  // `gone` is missing from main's values and disappears; `own` stays 2, since its write was never
  // confirmed.
  expect(mirror.keys().map((key) => [key, mirror.get(key)])).toEqual([
    ['own', 2],
    ['added', 1],
  ])
})
